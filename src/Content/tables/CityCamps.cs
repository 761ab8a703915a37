using static VelkGame.EMBuildingType;
using static VelkGame.EMResourcesType;

namespace VelkGame.Content;

/// <summary>
/// Units that players can train in the camps, and rewards for the skald's songs. Each camp has a plain unit for each element, and
/// later also a large one with three times the cost and a little more than three times the yield.
/// </summary>
static class CityCampTables
{
    private const int FirstStageRewards = 400;

    /// <summary>
    /// Camp levels that unlock the units: first a plain one for each element, then the large ones. Don't use the maximum level,
    /// because the game doesn't announce what's unlocked there.
    /// </summary>
    private static readonly int[] UnlockLevels = [1, 2, 4, 6, 9, 11, 13, 15, 17, 19];

    public static void Write(TableSet tables)
    {
        for (int place = 1; place <= UnlockLevels.Length; place++)
        {
            WriteHeroCall(tables, place);
            WriteSoldierUnit(tables, place);
        }
        for (int level = 1; level <= CityTables.MaxLevel; level++) WriteStageRewards(tables, level);
    }

    /// <summary>Returns the ID of the rewards that the skald's stage gives at this level.</summary>
    public static int GetStageRewardsId(int level) => FirstStageRewards + level;

    /// <summary>
    /// Writes the rewards that the skald's stage gives at this level. The amounts of food and ore depend on what a farm of the
    /// same level can hold. At level 10, for example, a farm holds 83,000, and a song gives between 10,000 and 34,000.
    /// </summary>
    private static void WriteStageRewards(TableSet tables, int level)
    {
        int capacity = CityLevelTables.GetCapacity(Farmland, level);
        int min = Cell.Round(2000 + capacity / 10);
        int max = Cell.Round(6000 + capacity / 3);
        WriteOutput(
            tables, GetStageRewardsId(level),
            (Cell.Range((int)Coin, min: 2000, max: 5000), Weight: 40),
            (Cell.Range((int)Foodstuff, min, max), Weight: 30),
            (Cell.Range((int)Mineral, min, max), Weight: 30),
            (Cell.Range((int)Diamond, min: 5, max: 20), Weight: 10));
    }

    private static int GetElement(int place) => (place - 1) % Elements.Count + 1;

    /// <summary>
    /// Returns the multiplier for a unit's cost and training time: 1 for plain units, which come first, and 3 for large ones.
    /// </summary>
    private static int GetMultiplier(int place) => place > Elements.Count ? 3 : 1;

    /// <summary>
    /// Writes a hero call, which gives fragments of a random hero of one element. Higher-rated heroes are less likely.
    /// </summary>
    private static void WriteHeroCall(TableSet tables, int place)
    {
        int element = GetElement(place);
        int multiplier = GetMultiplier(place);
        int output = AddUnit(
            tables, HeroTrainingCamp, place,
            unit: place,
            name: $"HeroCall{place}Name",
            description: multiplier == 1 ? "HeroCallDescribe" : "GreatHeroCallDescribe",
            icon: $"tech-mastery-{Elements.GetName(element)}",
            seconds: 7200, food: 8000, people: 16);

        IEnumerable<HeroTables.Hero> heroes = HeroTables.Heroes.Where(hero => hero.Element == element);
        WriteOutput(tables, output, [.. heroes.Select(GetFragments)]);

        (string Item, int Weight) GetFragments(HeroTables.Hero hero)
        {
            // Great calls give at least 4 instead of 3, so that there's a reason to unlock them.
            int min = multiplier == 1 ? 1 : 4;
            string fragments = Cell.Range(hero.Fragment, min, max: 3 * multiplier);
            // 60 for the lowest rating, then 15, 6 and 3.
            int weight = 60 / (hero.Rating * hero.Rating);
            return (fragments, weight);
        }
    }

    /// <summary>
    /// Writes a unit that the soldiers' camp can train: a single soldier or a troop. Training sometimes gives soldiers with a
    /// higher rating.
    /// </summary>
    private static void WriteSoldierUnit(TableSet tables, int place)
    {
        int element = GetElement(place);
        int count = GetMultiplier(place);
        int soldier = SoldierTables.GetId(element, rating: 1);
        int betterSoldier = SoldierTables.GetId(element, rating: 2);
        bool isSingle = count == 1;
        // A single soldier has the ID, name and description of the soldier item. Troops have their own.
        int output = AddUnit(
            tables, SoldierTrainingCamp, place,
            unit: isSingle ? soldier : place,
            name: isSingle ? Item.GetNameKey(soldier) : $"Troop{element}Name",
            description: isSingle ? $"{soldier:D9}ItemDescribe" : "TroopDescribe",
            icon: $"soldier-{soldier}",
            seconds: 900, food: 800, people: 2);

        string soldiers = Cell.Range(soldier, min: count, max: count);
        string betterSoldiers = Cell.Range(betterSoldier, min: count, max: count);
        int betterPercentage = isSingle ? 15 : 30;
        WriteOutput(tables, output, (soldiers, Weight: 100 - betterPercentage), (betterSoldiers, Weight: betterPercentage));
    }

    /// <summary>Adds a unit to a training camp. Large units cost more and take longer to train.</summary>
    /// <returns>The ID that <see cref="WriteOutput"/> needs to write the unit's yield.</returns>
    private static int AddUnit(
        TableSet tables, EMBuildingType camp, int place, int unit, string name, string description, string icon,
        int seconds, int food, int people)
    {
        // The ID begins with the type of the camp. For example, 703 is the third unit of the heroes' camp.
        int output = 100 * (int)camp + place;
        int multiplier = GetMultiplier(place);
        tables.Add(new CityBuildingTrainingCampConfig
        {
            Type = (int)camp,
            TrainingItem = unit,
            TrainingName = name,
            TrainingDescribe = description,
            Icon = icon,
            Element = GetElement(place),
            UnlockLv = UnlockLevels[place - 1],
            TrainConsume = Cell.List(
                Cell.Pair((int)Foodstuff, food * multiplier), Cell.Pair((int)Population, people * multiplier)),
            TrainTime = seconds * multiplier,
            MomentTrainConsume = CityLevelTables.GetFinishPrice(seconds) * multiplier,
            OutputID = output,
        }, output);
        return output;
    }

    /// <summary>
    /// Writes the possible yields of a training unit, or the possible rewards for a song. The game picks one at random.
    /// </summary>
    private static void WriteOutput(TableSet tables, int output, params (string Item, int Weight)[] rows)
    {
        for (int i = 0; i < rows.Length; i++)
        {
            tables.Add(new CommonItemOutputConfig
            {
                ItemOutputID = output,
                Sort = i + 1,
                ItemNumber = rows[i].Item,
                Weight = rows[i].Weight,
                IsMain = 1,
            }, output, i + 1);
        }
    }
}
