namespace VelkGame;

/// <summary>
/// The player's way through fights: where the next one is, the engine that runs, and what its result screens tell.
/// </summary>
public sealed class FightSession
{
    private FightControllerBase? _controller;

    public bool isInFight { get; internal set; }

    /// <summary>The fight that runs, was the last one, or is to come.</summary>
    public FightSetup Target { get; set; } = new(EMFightSource.WorldMap);

    public EMFightSource currFightSource => Target.Source;

    /// <summary>Difficulty and seed that the server chose for the next fight; a seed of 0 leaves it to chance.</summary>
    public int serverDifficulty { get; set; }
    public int Seed { get; set; }

    /// <summary>The stars of the last fight, as the server granted them.</summary>
    public int fightStart { get; set; }

    /// <summary>The player's level and experience before the last fight or sweep.</summary>
    public int playLevel { get; set; }
    public int playExp { get; set; }

    /// <summary>Hints that the player has already seen since the game was started.</summary>
    internal HashSet<string> ShownHints { get; } = [];

    /// <summary>The engine of the fight that runs or was the last one. Its mode was fixed when it was entered.</summary>
    public FightModelBase Model => Controller.Model;

    internal FightControllerBase Controller => _controller ??= NewController();

    internal void Begin(FightSetup target)
    {
        isInFight = true;
        Target = target;
        playLevel = PlayerContext.UserBase.Level;
        playExp = PlayerContext.UserBase.Exp;
        fightStart = 0;
        // A level that the fight brings is told by its result.
        PlayerContext.UserBase.CanShowLvChange = false;
        _controller = NewController();
    }

    /// <summary>The fight is left, or didn't come about.</summary>
    public void End()
    {
        Model.Clear();
        isInFight = false;
        PlayerContext.UserBase.CanShowLvChange = true;
        serverDifficulty = Seed = 0;
    }

    private FightControllerBase NewController()
    {
        FightTables tables = ConfigDataMgr.Instance.FightTables;
        return PlayerContext.UserBase.fightOperation == EmOperation.Click
            ? new FightController(Target, new FightModel(tables))
            : new FightController2(Target, new FightModel2(tables));
    }
}
