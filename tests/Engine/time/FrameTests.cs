/*
 * Tests the frame loop: the clock, the update events, posted actions and timers. Each test drives
 * a headless app by hand, so time passes only when Step or RunFrame is called, and a callback's
 * effect can be checked right after that call. Exceptions thrown by callbacks are expected to stay
 * inside the frame, so they don't reach the test.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class FrameTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Time_scale_affects_game_time_but_not_real_time()
    {
        int fixedSteps = 0;
        _app.App.FixedUpdating += () => fixedSteps++;
        _app.Step(1);
        // There are 50 fixed steps per second of game time, which is one every 0.02 seconds.
        Assert.Equal(50, fixedSteps);

        Clock clock = _app.App.Clock;
        DateTimeOffset dateBeforePause = clock.GetUtcNow();
        clock.TimeScale = 0;
        _app.Step(1);
        Assert.Equal(50, fixedSteps);
        // FrameTime is the total game time so far, not the length of a frame. It stays at 1 during
        // the pause, while the unscaled time and the date move on.
        Assert.Equal(1, clock.FrameTime, 6);
        Assert.Equal(2, clock.UnscaledTime, 6);
        Assert.Equal(1, (clock.GetUtcNow() - dateBeforePause).TotalSeconds, 6);

        clock.TimeScale = 3;
        _app.Step(1);
        // One real second at triple speed adds 3 to the game time, so 1 becomes 4, and 150 fixed
        // steps are added to the 50.
        Assert.Equal(4, clock.FrameTime, 6);
        Assert.Equal(200, fixedSteps);
    }

    [Fact]
    public void Game_time_does_not_jump_when_the_computer_wakes_up()
    {
        // A single frame that claims to have lasted an hour may advance the game by one second at
        // most.
        _app.App.RunFrame(elapsedSeconds: 3600);
        Assert.InRange(_app.App.Clock.FrameTime, 0, 1);
    }

    [Fact]
    public void Event_listeners_can_be_added_and_removed_while_the_event_is_being_raised()
    {
        var log = new List<string>();
        Action removed = () => log.Add("removed");
        Action added = () => log.Add("added");
        _app.App.Updating += () =>
        {
            log.Add("first");
            _app.App.Updating -= removed;
            // Adding the listener again moves it to the end of the list, and listeners that are added during a frame aren't
            // called until the next one.
            _app.App.Updating -= added;
            _app.App.Updating += added;
        };
        // This comes after the first listener, so it is still waiting for its turn when that
        // listener removes it, and it must then be skipped in the same frame.
        _app.App.Updating += removed;
        _app.App.Updating += () => log.Add("last");

        _app.Step();
        Assert.Equal(["first", "last"], log);
        _app.Step();
        Assert.Equal(["first", "last", "first", "last"], log);
    }

    [Fact]
    public void Event_listeners_are_called_even_if_an_earlier_one_fails()
    {
        bool isCalled = false;
        _app.App.Updating += () => throw new InvalidOperationException("Intended by the test");
        _app.App.Updating += () => isCalled = true;
        _app.Step();
        Assert.True(isCalled);
    }

    [Fact]
    public async Task Posted_actions_run_on_the_main_thread()
    {
        int threadId = 0;
        // The test can continue on a different thread after this await, so the expected id is
        // taken from the thread that calls Step.
        await Task.Run(() => _app.App.Post(() => threadId = Environment.CurrentManagedThreadId));
        _app.Step();
        Assert.Equal(Environment.CurrentManagedThreadId, threadId);
    }

    [Fact]
    public void Delayed_actions_can_use_game_time_or_real_time()
    {
        var log = new List<string>();
        _app.App.After(0.5, () => log.Add("game time"));
        _app.App.After(0.5, () => log.Add("real time"), unscaled: true);
        _app.App.Clock.TimeScale = 0.5;
        // 0.6 real seconds are 0.3 seconds of game time at half speed. After the next step the
        // totals are 1.1 and 0.55, so the second action is due as well.
        _app.Step(0.6);
        Assert.Equal(["real time"], log);
        _app.Step(0.5);
        Assert.Equal(["real time", "game time"], log);
    }

    [Fact]
    public void Delayed_action_can_be_canceled()
    {
        bool isCalled = false;
        _app.App.After(0.2, () => isCalled = true).Dispose();
        _app.Step(0.5);
        Assert.False(isCalled);
    }

    [Fact]
    public void Repeated_action_continues_after_an_exception()
    {
        int calls = 0;
        _app.App.Every(1, () =>
        {
            calls++;
            throw new InvalidOperationException("Intended by the test");
        });
        // The calls are due at 1, 2 and 3 seconds. The extra half second keeps rounding from
        // affecting the count.
        _app.Step(3.5);
        Assert.Equal(3, calls);
    }

    [Fact]
    public void Repeated_action_stops_when_its_scope_ends()
    {
        int calls = 0;
        var owner = new Scope();
        _app.App.Every(1, () => calls++, owner);
        _app.Step(1.5);
        owner.Dispose();
        _app.Step(2);
        Assert.Equal(1, calls);

        // A scope that has ended doesn't start any new actions.
        _app.App.Every(1, () => calls++, owner);
        _app.Step(2);
        Assert.Equal(1, calls);
    }
}
