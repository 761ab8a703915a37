using System.Collections;

namespace VelkGame.Engine;

/// <summary>Pauses a routine for a number of seconds, either of game time or, if unscaled, of real time.</summary>
public sealed record WaitForSeconds(double Seconds, bool Unscaled = false);

/// <summary>Pauses a routine until the frame has been drawn.</summary>
public sealed record WaitForEndOfFrame;

/// <summary>Something that a routine can wait for. It's checked once per frame.</summary>
public interface IWaitable
{
    bool Done { get; }
}

/// <summary>
/// Runs routines: work that's spread over several frames. A routine yields what it waits for: null (the next frame),
/// <see cref="WaitForSeconds"/>, <see cref="WaitForEndOfFrame"/>, a routine, more steps, or an <see cref="IWaitable"/> object.
/// </summary>
public sealed class Routines(Clock clock)
{
    private readonly List<Routine> _running = [];

    /// <param name="startNow">Whether to run the routine up to its first yield immediately instead of in the next frame.</param>
    public Routine Start(IEnumerator steps, Scope? owner = null, bool startNow = true)
    {
        var routine = new Routine(steps, owner) { LastFrame = clock.FrameCount };
        owner?.Own(routine);
        // If the owner has already ended, it has stopped the routine immediately.
        if (routine.Done) return routine;
        _running.Add(routine);
        if (startNow) ContinueRoutine(routine);
        return routine;
    }

    /// <summary>Continues all routines that are ready.</summary>
    /// <param name="endOfFrame">
    /// Whether to continue the routines that wait for the end of the frame. If false, continues all others.
    /// </param>
    internal void Step(bool endOfFrame)
    {
        // Leave out routines that are started during this loop, because it's too early to continue them.
        int count = _running.Count;
        for (int i = 0; i < count; i++)
            if (IsReady(_running[i], endOfFrame)) ContinueRoutine(_running[i]);
        _running.RemoveAll(routine => routine.Done);
    }

    /// <summary>Returns whether a routine can continue now.</summary>
    /// <param name="endOfFrame">
    /// Whether the frame has just been drawn. Only routines that wait for this can continue then.
    /// </param>
    private bool IsReady(Routine routine, bool endOfFrame)
    {
        bool waitsForEndOfFrame = routine.WaitsFor is WaitForEndOfFrame;
        if (routine.Done || waitsForEndOfFrame != endOfFrame) return false;
        if (endOfFrame) return true;
        // Don't continue a routine twice in the same frame.
        if (routine.LastFrame == clock.FrameCount) return false;

        return routine.WaitsFor switch
        {
            WaitForSeconds wait => GetTime(wait) >= routine.WakeAt,
            Routine other => other.Done,
            IWaitable waitable => waitable.Done,
            _ => true,
        };
    }

    /// <summary>Runs a routine until it has to wait or is finished.</summary>
    private void ContinueRoutine(Routine routine)
    {
        while (routine.MoveNext())
        {
            // Don't pause for a routine that's already finished.
            if (routine.WaitsFor is Routine { Done: true }) continue;
            if (routine.WaitsFor is WaitForSeconds wait) routine.WakeAt = GetTime(wait) + wait.Seconds;
            routine.LastFrame = clock.FrameCount;
            return;
        }

        // This routine is finished, so continue those that wait for it.
        for (int i = 0; i < _running.Count; i++)
            if (!_running[i].Done && _running[i].WaitsFor == routine) ContinueRoutine(_running[i]);
    }

    private double GetTime(WaitForSeconds wait) => wait.Unscaled ? clock.UnscaledTime : clock.FrameTime;
}

/// <summary>A running routine. Dispose it to stop it.</summary>
public sealed class Routine : IDisposable
{
    private readonly Stack<IEnumerator> _steps = new();
    private readonly Scope? _owner;

    internal Routine(IEnumerator steps, Scope? owner)
    {
        _steps.Push(steps);
        _owner = owner;
    }

    public bool Done { get; private set; }

    internal object? WaitsFor { get; private set; }
    internal double WakeAt { get; set; }
    /// <summary>The last frame in which the routine ran. It continues in a later frame.</summary>
    internal int LastFrame { get; set; }

    /// <summary>
    /// Runs the routine up to its next yield. If it yields more steps, these run first. Returns false if the routine is finished.
    /// </summary>
    internal bool MoveNext()
    {
        while (!Done)
        {
            bool hasYielded = TryContinue(_steps.Peek());
            // The steps may have failed or stopped their own routine.
            if (Done) return false;

            if (hasYielded)
            {
                if (WaitsFor is not IEnumerator innerSteps) return true;
                _steps.Push(innerSteps);
            }
            else if (_steps.Count > 1)
            {
                // The inner steps are finished, so continue those that yielded them.
                _steps.Pop();
            }
            else
            {
                Dispose();
            }
        }
        return false;
    }

    /// <summary>Runs steps up to their next yield. Returns false if they're finished. Stops the routine if they fail.</summary>
    private bool TryContinue(IEnumerator steps)
    {
        try
        {
            if (!steps.MoveNext()) return false;
            WaitsFor = steps.Current;
            return true;
        }
        catch (Exception e)
        {
            EngineLog.Error("A routine failed", e);
            Dispose();
            return false;
        }
    }

    public void Dispose()
    {
        if (Done) return;
        Done = true;
        _owner?.Release(this);
        foreach (IEnumerator steps in _steps)
            if (steps is IDisposable disposable) Guard.Call(disposable.Dispose, "Stopping a routine");
    }
}
