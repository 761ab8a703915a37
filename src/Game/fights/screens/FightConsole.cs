using System.Globalization;
using Common;

namespace VelkGame;

/// <summary>
/// Runs commands that developers type during a fight, if the setting "FightConsole" is 1.
/// Squares: "3_4=6_2" places an item, "3_4=1;ice" one with a cover, and "text=1" labels the squares.
/// Fighters: "1" kills the monsters, "2" leaves the heroes little life, "3" and "4" fill the energy of heroes and monsters, "5"
/// and "6" add and remove buffs, and "prop=1" shows properties.
/// Fight: "map=101" changes the board and "mod=2" the difficulty. "log=0" starts logging taps, swaps and hits, and "log=1" stops
/// it.
/// Other: "x=1101" shows how an item is won. "go=9" simulates fights at 9 times the normal speed until "go=0" writes their
/// statistics.
/// </summary>
internal sealed class FightConsole(FightControllerBase controller)
{
    private const string StatisticsFile = "GM消除统计.xlsx";
    /// <summary>Value of "mod" that only logs the current difficulty.</summary>
    private const int LogDifficulty = 99;

    // Commands without a value.
    private const string KillMonsters = "1", WeakenHeroes = "2";
    private const string FillEnergyOfHeroes = "3", FillEnergyOfMonsters = "4";
    private const string AddBuffs = "5", RemoveBuffs = "6";

    private static readonly int[] testBuffs = [400430001, 400430002, 400160001, 400470001];

    private FightSimulation? _simulation;
    private bool _isLogging;

    public static bool IsOn => App.Current.Store.GetInt(PlayerPrefsKey.FightConsole) != 0;

    private FightModelBase Fight => controller.Model;

    /// <summary>Advances the simulated fights. Returns false if there are none.</summary>
    public bool TryAdvanceSimulation(double seconds)
    {
        _simulation?.Advance(seconds);
        return _simulation != null;
    }

    /// <summary>Logs a fight event if logging is on.</summary>
    public void Log(string message)
    {
        if (_isLogging) Debug.Log(message);
    }

    public void Run(string text)
    {
        string[] parts = text.Split('=');
        if (parts is [var key, var value]) SetValue(key.Trim(), value.Trim());
        else RunCommand(parts[0].Trim());
    }

    /// <summary>Runs a command with a value, such as "3_4=6_2" for a square or "text=1" for a setting.</summary>
    private void SetValue(string key, string value)
    {
        bool isSquare = Fight.Board.Find(key) != null;
        if (isSquare)
        {
            string[] kinds = value.Split(';');
            Fight.PlaceItem(key, kinds[0], kinds.ElementAtOrDefault(1) ?? "");
            return;
        }

        switch (key)
        {
            case "text":
                controller.View?.GM_ShowText(value == "1");
                break;
            case "prop":
                controller.View?.ShowPropTips(value == "1");
                break;
            case "log":
                // "log=0" turns logging on, and "log=1" turns it off.
                _isLogging = value != "1";
                break;
            default:
                if (int.TryParse(value, CultureInfo.InvariantCulture, out int number)) RunNumberCommand(key, number);
                else Debug.LogWarning($"The fight's console doesn't know {key}={value}");
                break;
        }
    }

    /// <summary>
    /// Runs a command with a number. "go" sets the speed at which fights are simulated; 0 ends the simulation. "mod" sets the
    /// difficulty, "map" sets the board, and "x" shows how the item with this ID is won.
    /// </summary>
    private void RunNumberCommand(string key, int number)
    {
        switch (key)
        {
            case "go" when number == 0:
                FinishSimulation();
                break;
            case "go":
                _simulation ??= new FightSimulation(Fight.enterData!, isTapMode: Fight is FightModel);
                _simulation.Speed = number;
                break;
            case "mod":
                SetDifficulty(number);
                break;
            case "map":
                Fight.ChangeBoard(Fight.enterData! with { mapid = number });
                break;
            case "x":
                TipsUtil.OpenLuckyObatinTips(LuckyTurnData.Create(new Item { configId = number, count = 1 }));
                break;
        }
    }

    private void RunCommand(string command)
    {
        List<HeroData> heroes = Fight.Roles.heros;
        List<MonsterData> monsters = Fight.Roles.monsters;
        switch (command)
        {
            case KillMonsters:
                Fight.KillMonsters();
                break;
            case WeakenHeroes:
                ChangeFighters(heroes, hero => hero.currHp = 10);
                break;
            case FillEnergyOfHeroes:
                ChangeFighters(heroes, hero => hero.currMp = Role.maxMp);
                break;
            case FillEnergyOfMonsters:
                ChangeFighters(monsters, monster => monster.currMp = Role.maxMp);
                break;
            case AddBuffs:
                ChangeFighters<Role>([heroes[0], monsters[0]], AddTestBuffs);
                break;
            case RemoveBuffs:
                ChangeFighters<Role>([heroes[0], monsters[0]], role => role.EndBuffs(_ => true));
                break;
        }
    }

    private void AddTestBuffs(Role role)
    {
        foreach (BuffKind buff in testBuffs.Select(Fight.Tables.FindBuff).OfType<BuffKind>())
            role.TryAttachAndStartBuff(BuffBase.Create(Fight, buff, role, [role]));
    }

    private void ChangeFighters<T>(List<T> roles, Action<T> change) where T : Role
    {
        foreach (T role in roles)
        {
            change(role);
            Fight.View?.UpdateRole(role);
        }
    }

    private void SetDifficulty(int serverDifficulty)
    {
        FightEnterData data = Fight.enterData!;
        // This special value only logs the current difficulty.
        if (serverDifficulty == LogDifficulty)
        {
            Debug.Log($"当前服务器难度:{FightUtil.serverDifficulty} 当期难度:{data.Difficulty}");
            return;
        }

        FightUtil.serverDifficulty = serverDifficulty;
        int difficulty = Math.Clamp(serverDifficulty, -FightEntry.MaxDifficulty, FightEntry.MaxDifficulty);
        SceneDifficultyLevelConfig? level = ConfigDataMgr.Instance.GetSceneDifficultyLevelConfig4ID(difficulty);
        Fight.ChangeBoard(data with
        {
            Difficulty = difficulty,
            ModPro_1 = level?.ModPro_1 ?? "0",
            ModPro_2 = level?.ModPro_2 ?? "0",
        });
    }

    /// <summary>Ends the simulation and writes its statistics to the desktop, or to the data folder if there's none.</summary>
    private void FinishSimulation()
    {
        if (_simulation == null) return;

        string desktop = Environment.GetFolderPath(Environment.SpecialFolder.DesktopDirectory);
        string folder = Directory.Exists(desktop) ? desktop : App.Current.Host.DataFolder;
        string file = Path.Combine(folder, StatisticsFile);
        RoundStatistics.Write(file, _simulation.Fights, FightUtil.serverDifficulty);
        Debug.Log($"停止统计 {file}");
        _simulation = null;
    }
}

/// <summary>Simulates fights with the same data as the one on the screen, one after another and without showing them.</summary>
internal sealed class FightSimulation(FightEnterData data, bool isTapMode)
{
    private const int MaxSpeed = 9;

    public List<FightModelBase> Fights { get; } = [];

    /// <summary>Speed of the simulation, relative to normal time.</summary>
    public int Speed { get; set => field = Math.Clamp(value, 1, MaxSpeed); } = 1;

    public void Advance(double seconds)
    {
        bool isNewFightNeeded = Fights.Count == 0 || Fights[^1].gridType == EMGridType.ClearIng;
        if (isNewFightNeeded) StartSimulatedFight();
        Fights[^1].Advance(seconds * Speed);
    }

    private void StartSimulatedFight()
    {
        FightTables tables = ConfigDataMgr.Instance.FightTables;
        FightModelBase fight = isTapMode ? new FightModel(tables) : new FightModel2(tables);
        Fights.Add(fight);
        fight.Enter(data, Random.Shared.Next());
        fight.SetAutoBattleMode(EmAutoFightWay.All);
    }
}
