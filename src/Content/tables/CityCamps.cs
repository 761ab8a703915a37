using static VelkGame.EMBuildingType;
using static VelkGame.EMResourcesType;

namespace VelkGame.Content;

/// <summary>
/// Units that can be trained in the camps, and rewards from the skald's stage. Each camp has a plain unit for each element, and
/// later a large one that has several times the cost and the yield.
/// </summary>
static class CityCampTables
{
    private const int StageOutputs = 400;

    /// <summary>
    /// Camp levels that unlock the units: first a plain one for each element, then the large ones. The maximum level can't unlock
    /// any, because it isn't announced.
    /// </summary>
    private static readonly int[] OpensAt = [1, 2, 4, 6, 9, 11, 13, 15, 17, 19];

    public static void Write(TableSet t)
    {
        for (int place = 1; place <= OpensAt.Length; place++)
        {
            WriteHeroCall(t, place);
            WriteSoldier(t, place);
        }
        for (int level = 1; level <= CityTables.TopLevel; level++) WriteStage(t, level);
    }

    /// <summary>Returns the ID of the rewards from the skald's stage at a level.</summary>
    public static int StageOutput(int level) => StageOutputs + level;

    /// <summary>
    /// Writes the rewards from the skald's stage. The food and ore are a small part of a harvest at this level.
    /// </summary>
    private static void WriteStage(TableSet t, int level)
    {
        int harvest = CityLevelTables.Harvest(Farmland, level);
        (int least, int most) = (Cell.Neat(2000 + harvest / 10), Cell.Neat(6000 + harvest / 3));
        WriteOutput(t, StageOutput(level),
            (Cell.Range((int)Coin, 2000, 5000), 40), (Cell.Range((int)Foodstuff, least, most), 30),
            (Cell.Range((int)Mineral, least, most), 30), (Cell.Range((int)Diamond, 5, 20), 10));
    }

    private static int Element(int place) => (place - 1) % Elements.Count + 1;

    /// <summary>Returns how many plain units a unit stands for, both in cost and in yield.</summary>
    private static int Times(int place) => place > Elements.Count ? 3 : 1;

    /// <summary>
    /// Writes a hero call, which brings fragments of a random hero of the element. Those with a high rating are rare.
    /// </summary>
    private static void WriteHeroCall(TableSet t, int place)
    {
        (int element, int times) = (Element(place), Times(place));
        int output = AddUnit(t, HeroTrainingCamp, place, place, $"HeroCall{place}Name",
            times == 1 ? "HeroCallDescribe" : "GreatHeroCallDescribe", $"tech-mastery-{Elements.Sign(element)}",
            seconds: 7200, food: 8000, people: 16);
        WriteOutput(t, output, [.. HeroTables.Heroes.Where(hero => hero.Element == element)
            .Select(hero => (Cell.Range(hero.Fragment, times, 3 * times), 60 / (hero.Rating * hero.Rating)))]);
    }

    /// <summary>Writes a unit of soldiers. Some of the recruits have a higher rating.</summary>
    private static void WriteSoldier(TableSet t, int place)
    {
        (int element, int times) = (Element(place), Times(place));
        (int soldier, int better) = (SoldierTables.Id(element, 1), SoldierTables.Id(element, 2));
        (int unit, string name, string describe) = times == 1
            ? (soldier, Item.NameOf(soldier), $"{soldier:D9}ItemDescribe") : (place, $"Troop{element}Name", "TroopDescribe");
        int output = AddUnit(t, SoldierTrainingCamp, place, unit, name, describe, $"soldier-{soldier}",
            seconds: 900, food: 800, people: 2);
        WriteOutput(t, output, (Cell.Range(soldier, times, times), 85), (Cell.Range(better, times, times), 15));
    }

    /// <returns>The ID of the unit's yield.</returns>
    private static int AddUnit(TableSet t, EMBuildingType camp, int place, int unit, string name, string describe, string icon,
        int seconds, int food, int people)
    {
        (int output, int times) = (100 * (int)camp + place, Times(place));
        t.Add(new CityBuildingTrainingCampConfig
        {
            Type = (int)camp,
            TrainingItem = unit,
            TrainingName = name,
            TrainingDescribe = describe,
            Icon = icon,
            Element = Element(place),
            UnlockLv = OpensAt[place - 1],
            TrainConsume = Cell.List(Cell.Pair((int)Foodstuff, food * times), Cell.Pair((int)Population, people * times)),
            TrainTime = seconds * times,
            MomentTrainConsume = CityLevelTables.FinishPrice(seconds) * times,
            OutputID = output,
        }, output);
        return output;
    }

    private static void WriteOutput(TableSet t, int output, params (string Item, int Weight)[] rows)
    {
        for (int i = 0; i < rows.Length; i++)
        {
            t.Add(new CommonItemOutputConfig
            {
                ItemOutputID = output, Sort = i + 1, ItemNumber = rows[i].Item, Weight = rows[i].Weight, IsMain = 1,
            }, output, i + 1);
        }
    }
}
