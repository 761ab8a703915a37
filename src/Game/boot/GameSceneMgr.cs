namespace VelkGame;

/// <summary>
/// Knows whether the player is in the city or on a map, or on the way there, and moves the clouds that hide the change.
/// </summary>
public static class GameSceneMgr
{
    /// <summary>Where the player was before the change that runs, or ran last, began.</summary>
    public static GameSceneState PreState => Place.Instance.Before;

    public static GameSceneState CurState => Place.Instance.Now;

    /// <summary>Whether the clouds are covering the screen or closing.</summary>
    public static bool AreCloudsClosed => Clouds is { IsShow: true, IsOpening: false };

    private static SwitchCloudUITask? Clouds =>
        UIManager.Instance.GetTaskBaseByName(ComDef.SwitchCloudUITask) as SwitchCloudUITask;

    /// <summary>Sets out for the city. False if the player is there or already on the way.</summary>
    public static bool BeginGoMain() => Begin(GameSceneState.GoMain, GameSceneState.AtMain);

    public static bool BeginGoPve() => Begin(GameSceneState.GoPve, GameSceneState.AtPve);

    public static bool BeginGoDailyCopy() => Begin(GameSceneState.GoDailyCopy, GameSceneState.AtDailyCopy);

    public static void OnAtMain() => Arrive(GameSceneState.AtMain);

    public static void OnAtPve() => Arrive(GameSceneState.AtPve);

    public static void OnAtDailyCopy() => Arrive(GameSceneState.AtDailyCopy);

    /// <summary>Makes the clouds ready, so that they can come without delay.</summary>
    public static void CloudPrePare() => UIManager.Instance.Prepare(ComDef.SwitchCloudUITask);

    /// <summary>Closes the clouds, then goes on.</summary>
    public static void CloudIn(Action? cb) => Start("").CloudPlay(cb);

    /// <summary>Shows closed clouds at once.</summary>
    public static void CloudHold() => Start("Hold");

    /// <summary>Opens the clouds, then goes on; at once if there are none.</summary>
    public static void CloudOut(Action? cb)
    {
        if (Clouds is { IsShow: true } clouds) clouds.CloudPlayReverse(cb);
        else cb?.Invoke();
    }

    private static bool Begin(GameSceneState going, GameSceneState there)
    {
        Place place = Place.Instance;
        if (place.Now == going || place.Now == there) return false;
        if (!place.Switching) place.Before = place.Now;
        place.Switching = true;
        Enter(going);
        return true;
    }

    private static void Arrive(GameSceneState state)
    {
        Place.Instance.Switching = false;
        Enter(state);
    }

    private static void Enter(GameSceneState state)
    {
        Place.Instance.Now = state;
        EventManager.Brocast("EvnGameScene" + state);
    }

    private static SwitchCloudUITask Start(string mode) =>
        (SwitchCloudUITask)UIManager.Instance.Open(ComDef.SwitchCloudUITask, push: false, mode)!;

    /// <summary>Begins anew with each run of the game.</summary>
    private sealed class Place : Singleton<Place>
    {
        public GameSceneState Before = GameSceneState.AtMain, Now = GameSceneState.AtMain;
        public bool Switching;
    }
}
