namespace VelkGame.Engine;

/// <summary>A node with controllers and transitions, mostly built from a layout.</summary>
public class Component : Node
{
    private readonly List<Controller> _controllers = [];
    private readonly List<Transition> _transitions = [];

    public IReadOnlyList<Controller> Controllers => _controllers;
    public IReadOnlyList<Transition> Transitions => _transitions;

    /// <summary>Where its layout lies ("ui://Common/ItemCell"); empty when code built it.</summary>
    public string Address { get; internal set; } = "";

    /// <summary>Lets touches through where no child takes them; otherwise the box keeps them from what lies below.</summary>
    public bool Hollow { get; set; }

    public Controller? Controller(string name) => _controllers.Find(controller => controller.Name == name);

    public Transition? Transition(string name) => _transitions.Find(transition => transition.Name == name);

    public void AddController(Controller controller) => _controllers.Add(controller);

    public void AddTransition(Transition transition) => _transitions.Add(transition);

    protected override bool AcceptsTouch(float x, float y) => !Hollow || base.AcceptsTouch(x, y);

    /// <summary>Finds the parts that the class names.</summary>
    protected internal virtual void BindParts()
    {
    }

    protected T Part<T>(string path) where T : Node =>
        Find(path) as T
        ?? Layouts.StandIn<T>($"{Address} has no {typeof(T).Name} at {path}; build anew after changing its layout");

    /// <summary>Runs once, when the layout's children are in place.</summary>
    protected internal virtual void OnBuilt()
    {
    }

    protected override void OnShown()
    {
        foreach (Transition transition in _transitions)
            if (transition.AutoPlay) transition.Play(times: transition.AutoTimes);
    }
}
