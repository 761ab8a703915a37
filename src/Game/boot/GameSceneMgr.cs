namespace VelkGame;

/// <summary>
/// Keeps track of where the player is: in the city, on a map, or on the way there. Also controls the clouds that cover the screen
/// while the player travels.
/// </summary>
public static class GameSceneMgr
{
    /// <summary>The place that the player left last: the city or a map.</summary>
    public static GameSceneState PreState => Place.Instance.Previous;

    public static GameSceneState CurState => Place.Instance.Current;

    /// <summary>Whether the clouds are covering the screen or closing.</summary>
    public static bool AreCloudsClosed => Clouds is { IsShow: true, IsOpening: false };

    private static SwitchCloudUITask? Clouds =>
        UIManager.Instance.GetTaskBaseByName(ComDef.SwitchCloudUITask) as SwitchCloudUITask;

    /// <summary>Records that the player is going to the city. Returns false if they're already there or on the way.</summary>
    public static bool BeginGoMain() => TryDepart(GameSceneState.GoMain, GameSceneState.AtMain);

    public static bool BeginGoPve() => TryDepart(GameSceneState.GoPve, GameSceneState.AtPve);

    public static bool BeginGoDailyCopy() => TryDepart(GameSceneState.GoDailyCopy, GameSceneState.AtDailyCopy);

    public static void OnAtMain() => Arrive(GameSceneState.AtMain);

    public static void OnAtPve() => Arrive(GameSceneState.AtPve);

    public static void OnAtDailyCopy() => Arrive(GameSceneState.AtDailyCopy);

    /// <summary>Loads the clouds ahead of time, so that they can close without a delay.</summary>
    public static void CloudPrePare() => UIManager.Instance.PrepareScreen(ComDef.SwitchCloudUITask);

    /// <summary>Closes the clouds, and then runs the callback.</summary>
    public static void CloudIn(Action? cb) => ShowCloudScreen("").CloudPlay(cb);

    /// <summary>Covers the screen with closed clouds immediately, without an animation.</summary>
    public static void CloudHold() => ShowCloudScreen("Hold");

    /// <summary>Opens the clouds, and then runs the callback. If there are no clouds, it runs immediately.</summary>
    public static void CloudOut(Action? cb)
    {
        if (Clouds is { IsShow: true } clouds)
            clouds.CloudPlayReverse(cb);
        else
            cb?.Invoke();
    }

    /// <summary>Leaves for another place. Returns false if the player is already there or on the way.</summary>
    private static bool TryDepart(GameSceneState onTheWay, GameSceneState arrived)
    {
        Place place = Place.Instance;
        if (place.Current == onTheWay || place.Current == arrived) return false;

        // If the player turns back halfway, the previous place stays the same.
        if (!place.IsOnTheWay) place.Previous = place.Current;
        place.IsOnTheWay = true;
        SetState(onTheWay);
        return true;
    }

    private static void Arrive(GameSceneState state)
    {
        Place.Instance.IsOnTheWay = false;
        SetState(state);
    }

    private static void SetState(GameSceneState state)
    {
        Place.Instance.Current = state;
        EventManager.Brocast("EvnGameScene" + state);
    }

    private static SwitchCloudUITask ShowCloudScreen(string mode) =>
        (SwitchCloudUITask)UIManager.Instance.Open(ComDef.SwitchCloudUITask, push: false, mode)!;

    /// <summary>The player's place. It's a singleton, so it's reset when the game restarts.</summary>
    private sealed class Place : Singleton<Place>
    {
        public GameSceneState Previous = GameSceneState.AtMain, Current = GameSceneState.AtMain;
        public bool IsOnTheWay;
    }
}
