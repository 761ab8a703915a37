using static VelkGame.EMBuildingType;
using static VelkGame.EMResourcesType;

namespace VelkGame.Content;

/// <summary>What the camps train, and what the skald's stage gives. Each camp has a unit of every element.</summary>
static class CityCampTables
{
    private const int StageOutputs = 400;

    /// <summary>The camp levels that open the elements.</summary>
    private static readonly int[] OpensAt = [1, 2, 4, 6, 9];

    public static void Write(TableSet t)
    {
        for (int element = 1; element <= Elements.Count; element++)
        {
            WriteHeroCall(t, element);
            WriteSoldier(t, element);
        }
        for (int level = 1; level <= CityTables.TopLevel; level++) WriteStage(t, level);
    }

    /// <summary>The output of the skald's stage at a level.</summary>
    public static int StageOutput(int level) => StageOutputs + level;

    /// <summary>The skald's food and ore grow with the harvests, of which they are a small part.</summary>
    private static void WriteStage(TableSet t, int level)
    {
        int harvest = CityLevelTables.Harvest(Farmland, level);
        (int least, int most) = (Cell.Neat(2000 + harvest / 10), Cell.Neat(6000 + harvest / 3));
        WriteOutput(t, StageOutput(level),
            (Cell.Range((int)Coin, 2000, 5000), 40), (Cell.Range((int)Foodstuff, least, most), 30),
            (Cell.Range((int)Mineral, least, most), 30), (Cell.Range((int)Diamond, 5, 20), 10));
    }

    /// <summary>A call brings fragments of one hero of the element; the mighty ones come seldom.</summary>
    private static void WriteHeroCall(TableSet t, int element)
    {
        int output = 100 * (int)HeroTrainingCamp + element;
        AddUnit(t, HeroTrainingCamp, element, element, $"HeroCall{element}Name", "HeroCallDescribe",
            $"tech-mastery-{Elements.Sign(element)}", output, 7200,
            Cell.List(Cell.Pair((int)Foodstuff, 8000), Cell.Pair((int)Population, 16)));
        WriteOutput(t, output, [.. HeroTables.Heroes.Where(hero => hero.Element == element)
            .Select(hero => (Cell.Range(hero.Fragment, 1, 3), 60 / (hero.Rating * hero.Rating)))]);
    }

    /// <summary>Most recruits are plain soldiers, some turn out to be better ones.</summary>
    private static void WriteSoldier(TableSet t, int element)
    {
        int soldier = SoldierTables.Id(element, 1);
        int output = 100 * (int)SoldierTrainingCamp + element;
        AddUnit(t, SoldierTrainingCamp, element, soldier, Item.NameOf(soldier), $"{soldier:D9}ItemDescribe", $"soldier-{soldier}",
            output, 900, Cell.List(Cell.Pair((int)Foodstuff, 800), Cell.Pair((int)Population, 2)));
        WriteOutput(t, output, (Cell.Range(soldier, 1, 1), 85), (Cell.Range(SoldierTables.Id(element, 2), 1, 1), 15));
    }

    private static void AddUnit(TableSet t, EMBuildingType camp, int element, int unit, string name, string describe, string icon,
        int output, int seconds, string cost) =>
        t.Add(new CityBuildingTrainingCampConfig
        {
            Type = (int)camp,
            TrainingItem = unit,
            TrainingName = name,
            TrainingDescribe = describe,
            Icon = icon,
            Element = element,
            UnlockLv = OpensAt[element - 1],
            TrainConsume = cost,
            TrainTime = seconds,
            MomentTrainConsume = CityLevelTables.FinishPrice(seconds),
            OutputID = output,
        }, output);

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
