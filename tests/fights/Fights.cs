using System.Runtime.CompilerServices;

namespace VelkGame.Tests;

/// <summary>Creates fights for tests, with the game's own tables, simple fighters, and boards drawn as text.</summary>
internal static class Fights
{
    public static readonly ConfigDataMgr Config = new();
    public static readonly FightTables Tables = Config.FightTables;

    private const int DrawnBoard = 1;
    private const string Weights = "9000;7000;5000;3000;2000;1000";

    /// <summary>Seconds of a fight after which it should be over. None of the game's fights take this long.</summary>
    private const double MaxSeconds = 1200;

    /// <summary>One hero of each element against two waves of three monsters.</summary>
    public static FightEnterData CreateData(int board = 101, int maxBout = 30, float monsterLife = 900) => new()
    {
        mapid = board,
        maxBout = maxBout,
        ModPro_1 = Weights,
        ModPro_2 = Weights,
        heroList = [.. Enumerable.Range(1, 5).Select(Hero)],
        tempMonsterList = [.. Enumerable.Range(0, 6).Select(i => Monster(wave: 1 + i / 3, place: i % 3, monsterLife))],
    };

    public static FighterData Hero(int element) => new()
    {
        Uid = element,
        RoleId = 2000 + element,
        Element = element,
        Properties = Properties(attack: 100, defense: 40, life: 1500),
        NormalAttack = 20011,
        ActiveSkill = 20002 + element * 10,
        Stance = element,
        Row = element / 4,
        Column = element,
    };

    /// <summary>Returns a monster that soldiers from three columns can hit.</summary>
    /// <param name="place">0 to 2, from left to right.</param>
    public static FighterData Monster(int wave = 1, int place = 0, float life = 900) => new()
    {
        Uid = 100 * wave + place,
        RoleId = 20011,
        Element = place + 1,
        Properties = Properties(attack: 110, defense: 20, life),
        NormalAttack = 200111,
        ActiveSkill = 200112,
        Grade = 1,
        Wave = wave,
        Row = 0,
        Column = place * 3 + 1,
        StrikeColumns = [place * 3, place * 3 + 1, place * 3 + 2],
        ReadyTurns = [2],
    };

    /// <summary>Returns properties with all bonuses at 100%, and without critical hits or blocks.</summary>
    public static float[] Properties(float attack, float defense, float life)
    {
        float[] values = new float[FighterData.PropertyCount];
        Array.Fill(values, 10000, (int)FightPropertyType.ToAllHarmStrength, 22);
        values[(int)FightPropertyType.Attack] = attack;
        values[(int)FightPropertyType.Defense] = defense;
        values[(int)FightPropertyType.Life] = life;
        values[(int)FightPropertyType.NormalEnergyGatherStrength] = 100;
        values[(int)FightPropertyType.MissrEnergyGatherStrength] = 10000;
        return values;
    }

    public static FightModelBase Create(EmOperation mode, FightTables? tables = null) =>
        mode == EmOperation.Click ? new FightModel(tables ?? Tables) : new FightModel2(tables ?? Tables);

    /// <summary>Lets auto-battle play a whole fight.</summary>
    public static FightModelBase PlayAuto(EmOperation mode, FightEnterData data, int seed)
    {
        FightModelBase fight = Create(mode);
        fight.Enter(data, seed);
        fight.SetAutoBattleMode(EmAutoFightWay.All);
        Run(fight, MaxSeconds);
        return fight;
    }

    /// <summary>
    /// Creates a fight on a drawn board, with strong monsters, and waits for the first wave. Rows are listed from top to bottom.
    /// Squares are separated by spaces and contain IDs of the element table, -2 for a hole or 0 for a random item. Missing rows
    /// at the top are holes. Refills, obstacles and energy are written as in the board table. The buffs are added to the game's
    /// own.
    /// </summary>
    public static FightModelBase StartOnBoard(
        EmOperation mode, string[] rows, IFightView? view = null, FightEnterData? data = null, string refills = "0",
        string obstacles = "0;0;0;0;0", string energy = "0", params NewBuffListConfig[] buffs)
    {
        FightTables tables = CreateTables(DrawBoard(rows, refills, obstacles, energy), buffs);
        FightModelBase fight = Create(mode, tables);
        fight.Enter((data ?? CreateData(monsterLife: 100000)) with { mapid = DrawnBoard }, seed: 1, view);
        fight.TickUntil(() => fight.gridType == EMGridType.Select);
        return fight;
    }

    /// <summary>Runs a fight for a number of seconds, or until its result is decided.</summary>
    public static void Run(FightModelBase fight, double seconds)
    {
        double end = fight.Clock.Now + seconds;
        while (fight.gridType != EMGridType.ClearIng && fight.Clock.Now < end) fight.Tick();
    }

    public static void Tick(this FightModelBase fight, int ticks)
    {
        for (int i = 0; i < ticks; i++) fight.Tick();
    }

    /// <summary>Runs a fight until a condition is met. Fails if that takes too long.</summary>
    /// <param name="beforeTick">Called before each tick.</param>
    /// <param name="expected">The condition as text, for the message.</param>
    public static void TickUntil(
        this FightModelBase fight, Func<bool> condition, Action? beforeTick = null,
        [CallerArgumentExpression(nameof(condition))] string expected = "")
    {
        double end = fight.Clock.Now + MaxSeconds;
        while (!condition())
        {
            if (fight.Clock.Now >= end) Assert.Fail($"The fight takes too long to reach this state: {expected}");
            beforeTick?.Invoke();
            fight.Tick();
        }
    }

    /// <summary>Runs a fight until the current round is over.</summary>
    public static void FinishRound(this FightModelBase fight)
    {
        int round = fight.currBout;
        fight.TickUntil(() => fight.currBout != round);
    }

    /// <summary>Taps the first item that clears something. Only for tap mode.</summary>
    /// <param name="isAllowed">Which items may be tapped; null for all.</param>
    public static void TapAnyItem(this FightModelBase fight, Func<ItemCellData, bool>? isAllowed = null)
    {
        ItemCellData item = fight.Board.Items.First(item =>
            ((FightModel)fight).IsEliminate(item) && (isAllowed == null || isAllowed(item)));
        fight.ItemClick(item.key);
    }

    public static ItemCellData At(this FightModelBase fight, string key) => fight.Board.Find(key)!;

    private static SceneDungeonChessboardConfig DrawBoard(string[] rows, string refills, string obstacles, string energy)
    {
        // Fill short and missing rows with holes.
        string[] holes = [.. Enumerable.Repeat("-2", FightBoard.Columns)];
        string emptyRow = string.Join(';', holes);
        IEnumerable<string> drawnRows = rows.Reverse().Select(DrawRow);
        IEnumerable<string> allRows = drawnRows.Concat(Enumerable.Repeat(emptyRow, FightBoard.Rows)).Take(FightBoard.Rows);
        return new()
        {
            ID = DrawnBoard,
            Content = string.Join('|', allRows),
            Replenishment = obstacles,
            ReplenishChess = refills,
            ReplenishSpecial = energy,
        };

        string DrawRow(string row) => string.Join(';', row.Split(' ').Concat(holes).Take(FightBoard.Columns));
    }

    /// <summary>Returns the game's tables with a single board and additional buffs.</summary>
    private static FightTables CreateTables(SceneDungeonChessboardConfig board, NewBuffListConfig[] buffs) => new(
        Config.ElementListConfigs.Value!.Values,
        Config.ElementRestrainConfigs.Value!.Values.SelectMany(rows => rows.Values),
        [board],
        Config.RoleSkillListConfigs.Value!.Values,
        Config.NewBuffListConfigs.Value!.Values.Concat(buffs));
}
