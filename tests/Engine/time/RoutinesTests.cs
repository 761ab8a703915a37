using System.Collections;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class RoutinesTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly List<string> _log = [];

    public void Dispose() => _app.Dispose();

    private Routine Start(IEnumerator steps, Scope? owner = null, bool now = true) => _app.App.Routines.Start(steps, owner, now);

    private sealed class Flag : IWaitable
    {
        public bool Done { get; set; }
    }

    [Fact]
    public void Routine_continues_when_its_wait_is_over()
    {
        var flag = new Flag();
        IEnumerator Inner()
        {
            _log.Add("inner");
            yield return null;
        }
        IEnumerator Steps()
        {
            _log.Add("start");
            yield return null;
            _log.Add("next frame");
            yield return new WaitForEndOfFrame();
            _log.Add("frame's end");
            yield return new WaitForSeconds(0.1);
            _log.Add("seconds");
            yield return Inner();
            yield return flag;
            _log.Add("polled");
        }
        _app.App.LateUpdating += () => _log.Add("-");

        Start(Steps());
        Assert.Equal(["start"], _log);
        _app.Step();
        Assert.Equal(["start", "next frame", "-", "frame's end"], _log);
        _log.Clear();
        _app.Step(0.09);
        Assert.DoesNotContain("seconds", _log);
        _app.Step(0.1);
        Assert.DoesNotContain("polled", _log);
        flag.Done = true;
        _app.Step();
        Assert.Equal(["seconds", "inner", "polled"], _log.Where(entry => entry != "-"));
    }

    [Fact]
    public void Routine_continues_in_the_frame_in_which_another_one_ends()
    {
        int endedIn = 0, wentOnIn = 0;
        IEnumerator Short()
        {
            yield return new WaitForSeconds(0.05);
            endedIn = _app.App.Clock.FrameCount;
        }
        IEnumerator Long(Routine other)
        {
            yield return other;
            wentOnIn = _app.App.Clock.FrameCount;
        }
        Routine awaited = Start(Short());
        Start(Long(awaited));
        _app.Step(0.2);
        Assert.True(endedIn > 0);
        Assert.Equal(endedIn, wentOnIn);
    }

    [Fact]
    public void Routine_runs_its_finally_block_when_it_is_stopped()
    {
        IEnumerator Steps(string name, Action? atSecond = null)
        {
            try
            {
                yield return null;
                atSecond?.Invoke();
                yield return null;
                _log.Add(name);
            }
            finally { _log.Add("end of " + name); }
        }
        var owner = new Scope();
        Start(Steps("owned"), owner);
        Routine stopped = Start(Steps("stopped"));
        Routine failing = Start(Steps("failing", () => throw new InvalidOperationException("meant")));
        Routine late = Start(Steps("late"), now: false);
        owner.Dispose();
        stopped.Dispose();
        _app.Step(0.1);

        Assert.True(failing.Done && late.Done);
        Assert.Equal(["end of owned", "end of stopped", "end of failing", "late", "end of late"], _log);
        Start(Steps("too late"), owner);
        Assert.DoesNotContain("too late", _log);
    }
}
