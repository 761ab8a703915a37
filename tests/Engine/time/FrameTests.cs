namespace VelkGame.Tests;

[Collection("Game")]
public sealed class FrameTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Time_scale_affects_game_time_but_not_real_time()
    {
        int steps = 0;
        _app.App.FixedUpdating += () => steps++;
        _app.Step(1);
        Assert.Equal(50, steps);

        Clock clock = _app.App.Clock;
        DateTimeOffset before = clock.GetUtcNow();
        clock.TimeScale = 0;
        _app.Step(1);
        Assert.Equal(50, steps);
        Assert.Equal(1, clock.FrameTime, 6);
        Assert.Equal(2, clock.UnscaledTime, 6);
        Assert.Equal(1, (clock.GetUtcNow() - before).TotalSeconds, 6);

        clock.TimeScale = 3;
        _app.Step(1);
        Assert.Equal(4, clock.FrameTime, 6);
        Assert.Equal(200, steps);

        // Game time doesn't jump when the computer wakes up.
        _app.App.RunFrame(3600);
        Assert.InRange(clock.FrameTime, 4, 5);
    }

    [Fact]
    public void Listeners_can_be_added_and_removed_while_they_are_called()
    {
        var log = new List<string>();
        Action third = () => log.Add("third");
        Action added = () => log.Add("added");
        _app.App.Updating += () =>
        {
            log.Add("first");
            _app.App.Updating -= third;
            _app.App.Updating -= added;
            _app.App.Updating += added;
        };
        _app.App.Updating += () => throw new InvalidOperationException("meant");
        _app.App.Updating += third;
        _app.App.Updating += () => log.Add("fourth");
        _app.Step();
        Assert.Equal(["first", "fourth"], log);
        _app.Step();
        Assert.Equal(["first", "fourth", "first", "fourth"], log);
    }

    [Fact]
    public async Task Posted_and_delayed_actions_run_on_the_main_thread()
    {
        var log = new List<string>();
        int thread = 0;
        await Task.Run(() => _app.App.Post(() => thread = Environment.CurrentManagedThreadId));
        _app.App.After(0.5, () => log.Add("scaled"));
        _app.App.After(0.5, () => log.Add("real"), unscaled: true);
        _app.App.After(0.2, () => log.Add("forgotten")).Dispose();
        _app.App.Clock.TimeScale = 0.5;
        _app.Step(0.6);
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
        Assert.Equal(["real"], log);
        _app.Step(0.5);
        Assert.Equal(["real", "scaled"], log);
    }

    [Fact]
    public void Repeated_action_continues_after_an_exception()
    {
        int calls = 0;
        var owner = new Scope();
        _app.App.Every(1, () =>
        {
            calls++;
            throw new InvalidOperationException("meant");
        }, owner);
        _app.Step(3.5);
        Assert.Equal(3, calls);
        owner.Dispose();
        // An owner that has ended doesn't start any new actions.
        _app.App.Every(1, () => calls++, owner);
        _app.Step(2);
        Assert.Equal(3, calls);
    }
}
