namespace VelkGame;

/// <summary>A singleton that takes part in the frame loop, from its first use until it's destroyed.</summary>
public abstract class BehaviourSingleton<T> : Singleton<T> where T : BehaviourSingleton<T>, new()
{
    private readonly App _app = App.Current;

    protected BehaviourSingleton()
    {
        _app.Updating += Update;
        _app.FixedUpdating += FixedUpdate;
        _app.LateUpdating += LateUpdate;
    }

    public override void Destroy()
    {
        _app.Updating -= Update;
        _app.FixedUpdating -= FixedUpdate;
        _app.LateUpdating -= LateUpdate;
        base.Destroy();
    }

    /// <summary>Called once per frame.</summary>
    protected virtual void Update()
    {
    }

    /// <summary>Called once per fixed step.</summary>
    protected virtual void FixedUpdate()
    {
    }

    /// <summary>Called once per frame, after all updates and tweens.</summary>
    protected virtual void LateUpdate()
    {
    }
}
