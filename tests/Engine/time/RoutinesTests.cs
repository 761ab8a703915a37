/*
 * Tests routines, which are iterators that the app advances frame by frame and that pause at each
 * yield. What is yielded determines when a routine continues: null, a time, the end of the frame,
 * other steps, another routine or a condition. The iterators write to a shared log or note the
 * frame number, and the tests compare this after advancing a headless app. Stopping, failing and
 * ending a scope are checked through a finally block.
 */
using System.Collections;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class RoutinesTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Routine_continues_in_the_next_frame_or_at_the_end_of_a_frame()
    {
        _app.App.LateUpdating += () => _log.Add("late update");
        Start(Steps());
        // Start runs the routine up to its first yield before it returns, so this is logged
        // without a frame.
        Assert.Equal(["start"], _log);
        _app.Step();
        // A routine that waits for the next frame continues before LateUpdating is raised, and one
        // that waits for the end of the frame continues after it.
        Assert.Equal(["start", "next frame", "late update", "end of frame"], _log);

        IEnumerator Steps()
        {
            _log.Add("start");
            yield return null;
            _log.Add("next frame");
            yield return new WaitForEndOfFrame();
            _log.Add("end of frame");
        }
    }

    [Fact]
    public void Routine_continues_after_a_number_of_seconds()
    {
        Start(Steps());
        _app.Step(0.09);
        Assert.Empty(_log);
        // The total is now 0.19 seconds, well past the delay of 0.1.
        _app.Step(0.1);
        Assert.Equal(["continued"], _log);

        IEnumerator Steps()
        {
            yield return new WaitForSeconds(0.1);
            _log.Add("continued");
        }
    }

    [Fact]
    public void Routine_can_wait_for_other_steps_and_for_a_condition()
    {
        var condition = new Condition();
        Start(Steps());
        // The inner steps finish within this time, but the outer ones are then held up by the
        // condition, which isn't met yet.
        _app.Step(0.1);
        Assert.Equal(["inner steps"], _log);
        condition.Done = true;
        _app.Step();
        Assert.Equal(["inner steps", "condition is met"], _log);

        IEnumerator Steps()
        {
            yield return InnerSteps();
            yield return condition;
            _log.Add("condition is met");
        }

        IEnumerator InnerSteps()
        {
            _log.Add("inner steps");
            yield return null;
        }
    }

    [Fact]
    public void Routine_continues_without_delay_when_the_one_it_waits_for_ends()
    {
        int endFrame = 0, continuedFrame = 0;
        Routine other = Start(OtherSteps());
        Start(Steps());
        _app.Step(0.2);
        Assert.True(endFrame > 0);
        // Waiting for a routine must not cost an extra frame after that routine has ended.
        Assert.Equal(endFrame, continuedFrame);

        IEnumerator OtherSteps()
        {
            yield return new WaitForSeconds(0.05);
            endFrame = _app.App.Clock.FrameCount;
        }

        IEnumerator Steps()
        {
            yield return other;
            continuedFrame = _app.App.Clock.FrameCount;
        }
    }

    [Fact]
    public void Stopped_routine_only_runs_its_finally_block()
    {
        Routine routine = Start(StepsWithFinally());
        // The routine is paused inside its try block, so disposing it runs the finally block but
        // not the steps after the yield.
        routine.Dispose();
        _app.Step(0.1);
        Assert.Equal(["finally"], _log);
    }

    [Fact]
    public void Routine_stops_when_its_scope_ends()
    {
        var owner = new Scope();
        Start(StepsWithFinally(), owner);
        owner.Dispose();
        _app.Step(0.1);
        Assert.Equal(["finally"], _log);

        // A scope that has ended doesn't start any new routines.
        Start(StepsWithFinally(), owner);
        // The iterator isn't advanced at all this time. It doesn't enter its try block, so
        // "finally" isn't logged again.
        _app.Step(0.1);
        Assert.Equal(["finally"], _log);
    }

    [Fact]
    public void Exception_in_a_routine_does_not_stop_other_routines()
    {
        Routine failing = Start(StepsWithFinally(() => throw new InvalidOperationException("Intended by the test")));
        // This routine doesn't run during Start, so its steps come after the other one has failed.
        Routine other = Start(StepsWithFinally(), startNow: false);
        _app.Step(0.1);
        Assert.True(failing.Done);
        Assert.True(other.Done);
        // The first "finally" comes from the failing routine, which doesn't get to its last step.
        // The other two entries are from the routine that completes.
        Assert.Equal(["finally", "last step", "finally"], _log);
    }

    private Routine Start(IEnumerator steps, Scope? owner = null, bool startNow = true) =>
        _app.App.Routines.Start(steps, owner, startNow);

    /// <summary>
    /// Takes three advances to complete: up to the first yield, through the optional second step,
    /// and through the last step. The finally block also runs if the routine fails or is stopped
    /// after it has started.
    /// </summary>
    private IEnumerator StepsWithFinally(Action? secondStep = null)
    {
        try
        {
            yield return null;
            secondStep?.Invoke();
            yield return null;
            _log.Add("last step");
        }
        finally
        {
            _log.Add("finally");
        }
    }

    /// <summary>
    /// Lets a test decide when the wait is over. The routine notices the change when the app
    /// advances, not when the property is set.
    /// </summary>
    private sealed class Condition : IWaitable
    {
        public bool Done { get; set; }
    }
}
