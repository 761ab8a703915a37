using static VelkGame.EMBuildingType;
using static VelkGame.EMResourcesType;

namespace VelkGame.Content;

/// <summary>
/// Units that can be trained in the camps, and rewards from the skald's stage. Each camp has a plain unit for each element, and
/// later a large one that has several times the cost and the yield.
/// </summary>
static class CityCampTables
{
    private const int FirstStageRewards = 400;

    /// <summary>
    /// Camp levels that unlock the units: first a plain one for each element, then the large ones. The maximum level can't unlock
    /// any, because it isn't announced.
    /// </summary>
    private static readonly int[] UnlockLevels = [1, 2, 4, 6, 9, 11, 13, 15, 17, 19];

    public static void Write(TableSet tables)
    {
        for (int place = 1; place <= UnlockLevels.Length; place++)
        {
            WriteHeroCall(tables, place);
            WriteSoldier(tables, place);
        }
        for (int level = 1; level <= CityTables.MaxLevel; level++) WriteStageRewards(tables, level);
    }

    /// <summary>Returns the ID of the rewards from the skald's stage at a level.</summary>
    public static int GetStageRewards(int level) => FirstStageRewards + level;

    /// <summary>
    /// Writes the rewards from the skald's stage. The food and ore are a small part of a harvest at this level.
    /// </summary>
    private static void WriteStageRewards(TableSet tables, int level)
    {
        int harvest = CityLevelTables.GetHarvest(Farmland, level);
        (int least, int most) = (Cell.Round(2000 + harvest / 10), Cell.Round(6000 + harvest / 3));
        WriteOutput(tables, GetStageRewards(level),
            (Cell.Range((int)Coin, 2000, 5000), 40), (Cell.Range((int)Foodstuff, least, most), 30),
            (Cell.Range((int)Mineral, least, most), 30), (Cell.Range((int)Diamond, 5, 20), 10));
    }

    private static int GetElement(int place) => (place - 1) % Elements.Count + 1;

    /// <summary>Returns how many plain units a unit stands for, both in cost and in yield.</summary>
    private static int GetMultiplier(int place) => place > Elements.Count ? 3 : 1;

    /// <summary>
    /// Writes a hero call, which brings fragments of a random hero of the element. Those with a high rating are rare.
    /// </summary>
    private static void WriteHeroCall(TableSet tables, int place)
    {
        (int element, int times) = (GetElement(place), GetMultiplier(place));
        int output = AddUnit(tables, HeroTrainingCamp, place, place, $"HeroCall{place}Name",
            times == 1 ? "HeroCallDescribe" : "GreatHeroCallDescribe", $"tech-mastery-{Elements.GetName(element)}",
            seconds: 7200, food: 8000, people: 16);
        WriteOutput(tables, output, [.. HeroTables.Heroes.Where(hero => hero.Element == element)
            .Select(hero => (Cell.Range(hero.Fragment, times, 3 * times), 60 / (hero.Rating * hero.Rating)))]);
    }

    /// <summary>Writes a unit of soldiers. Some of the recruits have a higher rating.</summary>
    private static void WriteSoldier(TableSet tables, int place)
    {
        (int element, int times) = (GetElement(place), GetMultiplier(place));
        (int soldier, int better) = (SoldierTables.GetId(element, 1), SoldierTables.GetId(element, 2));
        (int unit, string name, string describe) = times == 1
            ? (soldier, Item.GetNameKey(soldier), $"{soldier:D9}ItemDescribe") : (place, $"Troop{element}Name", "TroopDescribe");
        int output = AddUnit(tables, SoldierTrainingCamp, place, unit, name, describe, $"soldier-{soldier}",
            seconds: 900, food: 800, people: 2);
        WriteOutput(tables, output, (Cell.Range(soldier, times, times), 85), (Cell.Range(better, times, times), 15));
    }

    /// <returns>The ID of the unit's yield.</returns>
    private static int AddUnit(TableSet tables, EMBuildingType camp, int place, int unit, string name, string describe, string icon,
        int seconds, int food, int people)
    {
        (int output, int times) = (100 * (int)camp + place, GetMultiplier(place));
        tables.Add(new CityBuildingTrainingCampConfig
        {
            Type = (int)camp,
            TrainingItem = unit,
            TrainingName = name,
            TrainingDescribe = describe,
            Icon = icon,
            Element = GetElement(place),
            UnlockLv = UnlockLevels[place - 1],
            TrainConsume = Cell.List(Cell.Pair((int)Foodstuff, food * times), Cell.Pair((int)Population, people * times)),
            TrainTime = seconds * times,
            MomentTrainConsume = CityLevelTables.GetFinishPrice(seconds) * times,
            OutputID = output,
        }, output);
        return output;
    }

    private static void WriteOutput(TableSet tables, int output, params (string Item, int Weight)[] rows)
    {
        for (int i = 0; i < rows.Length; i++)
        {
            tables.Add(new CommonItemOutputConfig
            {
                ItemOutputID = output, Sort = i + 1, ItemNumber = rows[i].Item, Weight = rows[i].Weight, IsMain = 1,
            }, output, i + 1);
        }
    }
}
