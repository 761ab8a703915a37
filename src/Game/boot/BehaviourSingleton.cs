namespace VelkGame;

/// <summary>A singleton that the frame loop calls, from its first use until it is destroyed.</summary>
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

    /// <summary>Once in each frame.</summary>
    protected virtual void Update()
    {
    }

    /// <summary>Once in each fixed step.</summary>
    protected virtual void FixedUpdate()
    {
    }

    /// <summary>Once in each frame, after all updates and tweens.</summary>
    protected virtual void LateUpdate()
    {
    }
}
