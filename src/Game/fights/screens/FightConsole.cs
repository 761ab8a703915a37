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
    private const int LogDifficulty = 99;

    private static readonly int[] testBuffs = [400430001, 400430002, 400160001, 400470001];

    private FightSimulation? _simulation;
    private bool _isLogging;

    public static bool IsOn => App.Current.Store.GetInt(PlayerPrefsKey.FightConsole) != 0;

    private FightModelBase Fight => controller.Model;

    /// <summary>Advances the simulated fights. Returns false if there are none.</summary>
    public bool Advance(double seconds)
    {
        _simulation?.Advance(seconds);
        return _simulation != null;
    }

    /// <summary>Logs an event of the fight if logging is on.</summary>
    public void Log(string message)
    {
        if (_isLogging) Debug.Log(message);
    }

    public void Run(string text)
    {
        string[] words = text.Split('=');
        if (words is [var key, var value]) SetValue(key.Trim(), value.Trim());
        else RunCommand(words[0].Trim());
    }

    private void SetValue(string key, string value)
    {
        bool isNumber = int.TryParse(value, CultureInfo.InvariantCulture, out int number);
        if (Fight.Board.Find(key) != null)
        {
            string[] kinds = value.Split(';');
            Fight.PlaceItem(key, kinds[0], kinds.ElementAtOrDefault(1) ?? "");
        }
        else if (key == "text") controller.View?.GM_ShowText(value == "1");
        else if (key == "prop") controller.View?.ShowPropTips(value == "1");
        else if (key == "log") _isLogging = value != "1";
        else if (!isNumber) Debug.LogWarning($"The fight's console doesn't know {key}={value}");
        else if (key == "go") SetSimulationSpeed(number);
        else if (key == "mod") SetDifficulty(number);
        else if (key == "map") Fight.ChangeBoard(Fight.enterData! with { mapid = number });
        else if (key == "x") TipsUtil.OpenLuckyObatinTips(LuckyTurnData.Create(new Item { configId = number, count = 1 }));
    }

    private void RunCommand(string command)
    {
        List<HeroData> heroes = Fight.Roles.heros;
        List<MonsterData> monsters = Fight.Roles.monsters;
        switch (command)
        {
            case "1":
                Fight.KillMonsters();
                break;
            case "2":
                ChangeFighters(heroes, hero => hero.currHp = 10);
                break;
            case "3":
                ChangeFighters(heroes, hero => hero.currMp = Role.maxMp);
                break;
            case "4":
                ChangeFighters(monsters, monster => monster.currMp = Role.maxMp);
                break;
            case "5":
                ChangeFighters<Role>([heroes[0], monsters[0]], role =>
                {
                    foreach (BuffKind buff in testBuffs.Select(Fight.Tables.FindBuff).OfType<BuffKind>())
                        role.TryAttachAndStartBuff(BuffBase.Create(Fight, buff, role, [role]));
                });
                break;
            case "6":
                ChangeFighters<Role>([heroes[0], monsters[0]], role => role.EndBuffs(_ => true));
                break;
        }
    }

    private void ChangeFighters<T>(List<T> roles, Action<T> change) where T : Role
    {
        foreach (T role in roles)
        {
            change(role);
            Fight.View?.UpdateRole(role);
        }
    }

    private void SetDifficulty(int level)
    {
        FightEnterData data = Fight.enterData!;
        if (level == LogDifficulty)
        {
            Debug.Log($"当前服务器难度:{FightUtil.serverDifficulty} 当期难度:{data.Difficulty}");
            return;
        }
        FightUtil.serverDifficulty = level;
        level = Math.Clamp(level, -FightEntry.MaxDifficulty, FightEntry.MaxDifficulty);
        SceneDifficultyLevelConfig? row = ConfigDataMgr.Instance.GetSceneDifficultyLevelConfig4ID(level);
        Fight.ChangeBoard(data with { Difficulty = level, ModPro_1 = row?.ModPro_1 ?? "0", ModPro_2 = row?.ModPro_2 ?? "0" });
    }

    private void SetSimulationSpeed(int speed)
    {
        if (speed != 0)
        {
            _simulation ??= new FightSimulation(Fight.enterData!, isTapMode: Fight is FightModel);
            _simulation.Speed = speed;
            return;
        }
        if (_simulation == null) return;
        string folder = Environment.GetFolderPath(Environment.SpecialFolder.DesktopDirectory);
        string file = Path.Combine(Directory.Exists(folder) ? folder : App.Current.Host.DataFolder, StatisticsFile);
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
        if (Fights.Count == 0 || Fights[^1].gridType == EMGridType.ClearIng) StartFight();
        Fights[^1].Advance(seconds * Speed);
    }

    private void StartFight()
    {
        FightTables tables = ConfigDataMgr.Instance.FightTables;
        FightModelBase fight = isTapMode ? new FightModel(tables) : new FightModel2(tables);
        Fights.Add(fight);
        fight.Enter(data, Random.Shared.Next());
        fight.SetFightWay(EmAutoFightWay.All);
    }
}
