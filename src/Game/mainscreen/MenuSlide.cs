namespace VelkGame.UI;

/// <summary>The moment while the main menu slides in or out. What would disturb it waits for its end.</summary>
public sealed class MenuSlide
{
    private readonly List<Action> _waiting = [];

    public bool Playing { get; private set; }

    public void Begin() => Playing = true;

    public void End()
    {
        Playing = false;
        Action[] steps = [.. _waiting];
        _waiting.Clear();
        foreach (Action action in steps) Guard.Call(action, "after the menu's slide");
    }

    /// <summary>Runs the step now, or when the slide has ended.</summary>
    public void RunWhenDone(Action action)
    {
        if (Playing) _waiting.Add(action);
        else action();
    }
}
