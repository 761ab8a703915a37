namespace VelkGame;

/// <summary>The player's fights: the setup and simulation of the current one, and the data for its result screen.</summary>
public sealed class FightSession
{
    private FightControllerBase? _controller;

    public bool isInFight { get; internal set; }

    /// <summary>Describes the current fight or, between fights, the last or next one.</summary>
    public FightSetup Setup { get; set; } = new(EMFightSource.WorldMap);

    public EMFightSource currFightSource => Setup.Source;

    /// <summary>Difficulty that the server chose for the next fight.</summary>
    public int serverDifficulty { get; set; }

    /// <summary>Random seed for the next fight, so that tests can repeat it; 0 for a different fight each time.</summary>
    public int Seed { get; set; }

    /// <summary>Number of stars that the server granted for the last fight.</summary>
    public int fightStart { get; set; }

    /// <summary>The player's level and experience before the last fight or sweep.</summary>
    public int playLevel { get; set; }
    public int playExp { get; set; }

    /// <summary>Hints that the player has seen since the game was started.</summary>
    internal HashSet<string> ShownHints { get; } = [];

    /// <summary>The simulation of the current or last fight. Its mode doesn't change during the fight.</summary>
    public FightModelBase Model => Controller.Model;

    internal FightControllerBase Controller => _controller ??= CreateController();

    /// <summary>Prepares a fight, and remembers the player's level and experience for its result screen.</summary>
    internal void StartFight(FightSetup setup)
    {
        isInFight = true;
        Setup = setup;
        playLevel = PlayerContext.UserBase.Level;
        playExp = PlayerContext.UserBase.Exp;
        // Discard the stars of the last fight. The server grants new ones after this one.
        fightStart = 0;
        // Don't announce level-ups during the fight. The result screen shows them.
        PlayerContext.UserBase.CanShowLvChange = false;
        _controller = CreateController();
    }

    /// <summary>Cleans up after a fight, even if it couldn't start.</summary>
    public void End()
    {
        Model.Clear();
        isInFight = false;
        PlayerContext.UserBase.CanShowLvChange = true;
        serverDifficulty = 0;
        Seed = 0;
    }

    private FightControllerBase CreateController()
    {
        FightTables tables = ConfigDataMgr.Instance.FightTables;
        return PlayerContext.UserBase.fightOperation == EmOperation.Click
            ? new FightController(Setup, new FightModel(tables))
            : new FightController2(Setup, new FightModel2(tables));
    }
}
