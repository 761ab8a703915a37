namespace VelkGame.UI;

/// <summary>The animation in which the main menu slides in or out. Other animations wait until it has finished.</summary>
public sealed class MenuSlide
{
    private readonly List<Action> _waiting = [];

    public bool Playing { get; private set; }

    public void Begin() => Playing = true;

    public void End()
    {
        Playing = false;
        Action[] actions = [.. _waiting];
        _waiting.Clear();
        foreach (Action action in actions) Guard.Call(action, "after the menu's slide");
    }

    /// <summary>Runs an action immediately, or after the animation if one is playing.</summary>
    public void RunWhenDone(Action action)
    {
        if (Playing) _waiting.Add(action);
        else action();
    }
}
