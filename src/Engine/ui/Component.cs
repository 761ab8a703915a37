namespace VelkGame.Engine;

/// <summary>A node with controllers and transitions, usually created from a layout.</summary>
public class Component : Node
{
    private readonly List<Controller> _controllers = [];
    private readonly List<Transition> _transitions = [];

    public IReadOnlyList<Controller> Controllers => _controllers;
    public IReadOnlyList<Transition> Transitions => _transitions;

    /// <summary>Address of the layout, such as "ui://Common/ItemCell". Empty if there's none.</summary>
    public string Address { get; internal set; } = "";

    /// <summary>
    /// Whether touches pass through the component, except where one of its children accepts them. Otherwise, the component blocks
    /// everything behind it.
    /// </summary>
    public bool Hollow { get; set; }

    public Controller? FindController(string name) => _controllers.Find(controller => controller.Name == name);

    public Transition? FindTransition(string name) => _transitions.Find(transition => transition.Name == name);

    public void AddController(Controller controller) => _controllers.Add(controller);

    public void AddTransition(Transition transition) => _transitions.Add(transition);

    protected override bool AcceptsTouch(float x, float y) => !Hollow || base.AcceptsTouch(x, y);

    /// <summary>
    /// Looks up the parts of the layout and stores them in properties. Only classes generated from layouts override this.
    /// </summary>
    protected internal virtual void BindParts()
    {
    }

    protected T GetPart<T>(string path) where T : Node =>
        Find(path) as T
        ?? Layouts.CreateSubstitute<T>($"{Address} has no {typeof(T).Name} at {path}. Rebuild the game after changing a layout");

    /// <summary>Called once, when the component has been built from its layout.</summary>
    protected internal virtual void OnBuilt()
    {
    }

    protected override void OnShown()
    {
        foreach (Transition transition in _transitions)
            if (transition.AutoPlay) transition.Play(times: transition.AutoTimes);
    }
}
