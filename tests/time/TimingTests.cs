/*
 * Tests countdowns, timers, routines and queued actions on simulated time. Step advances the app
 * by seconds in ordinary frames, RunFrame makes one long frame, SetServerTime corrects the
 * server's time, and ShiftDate moves only the date of the device. Callbacks write to a shared log,
 * whose order and content the tests compare.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class TimingTests : IDisposable
{
    private static readonly GameEvent<int> Finished = new();

    /// <summary>
    /// Starts half a second after a full second, so the seconds of a countdown don't coincide with
    /// those of the clock.
    /// </summary>
    private readonly HeadlessApp _app = new(startsAt: new DateTimeOffset(2026, 1, 1, 0, 0, 0, 500, TimeSpan.Zero));
    private readonly List<string> _log = [];

    public void Dispose()
    {
        // The managers are singletons, and their countdowns would otherwise live on into the next
        // test.
        Singleton.Destroy(false);
        _app.Dispose();
    }

    [Fact]
    public async Task Actions_that_are_queued_from_any_thread_run_even_if_one_of_them_fails()
    {
        LoomUtil.QueueOnMainThread(() => _log.Add("late"), 1);
        // Awaited, so that this action is in the queue before the failing one is added behind it.
        await Task.Run(() => LoomUtil.QueueOnMainThread(() => _log.Add("thread")));
        LoomUtil.QueueOnMainThread(() => throw new InvalidOperationException("thrown by the test"));
        // The inner action is added while the queue is being worked off, so it has to wait for the
        // next frame. That is why the log holds only "thread" after the first step.
        LoomUtil.QueueOnMainThread(() => LoomUtil.QueueOnMainThread(() => _log.Add("next frame")));
        _app.Step();
        Assert.Equal(["thread"], _log);
        _app.Step();
        Assert.Equal(["thread", "next frame"], _log);
        _app.Step(1);
        Assert.Equal(["thread", "next frame", "late"], _log);
    }

    [Fact]
    public void Countdowns_stay_accurate_after_a_long_frame()
    {
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(3600);
        var seen = new List<int>();
        EventManager.AddListenerT(Finished, id => _log.Add($"finished {id}"));
        countdown.AddAction(timePoint: 0, Finished, value: 7);
        // Fails at the same time point as the event above, which must still be raised, just as the
        // update action must still get its last value.
        countdown.AddAction(timePoint: 0, () => throw new InvalidOperationException("thrown by the test"));
        countdown.AddUpdateAction(seen.Add);

        _app.Step(100);
        Assert.Equal(3500, countdown.m_Time);
        // The update action is called once per second, not once per frame.
        Assert.Equal(100, seen.Count);

        _app.App.RunFrame(3000); // a long frame, because the computer was asleep
        // The single frame takes off its full length: 3500 - 3000 = 500.
        Assert.Equal(500, countdown.m_Time);

        // One second more than is left, to show that the countdown stops at 0 and finishes only
        // once.
        _app.Step(501);
        Assert.Equal(["finished 7"], _log);
        Assert.Equal(0, seen[^1]);
    }

    [Fact]
    public void Clock_corrections_do_not_shorten_a_countdown_that_starts_afterward()
    {
        // Creates the manager before the clock is corrected, so that it lives through the jump.
        _ = TimeEventManager.Instance;
        EngineUtil.SetServerTime(EngineUtil.GetSystemTime() + 3600);
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(10);
        // The hour of the correction came before the countdown existed. If this update charged it
        // to the countdown, the 10 seconds would be gone at once.
        _app.Step();
        Assert.Equal(10, countdown.m_Time);
        _app.Step(4);
        Assert.Equal(6, countdown.m_Time);

        // The server may correct its time in the same message that restarts a finished countdown.
        _app.Step(6);
        EngineUtil.SetServerTime(EngineUtil.GetServerTime() + 3600);
        countdown.AddTime(10);
        _app.Step();
        Assert.Equal(10, countdown.m_Time);
    }

    [Fact]
    public void Countdowns_follow_the_server_time_and_ignore_changes_to_the_device_clock()
    {
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(3600);
        long start = EngineUtil.GetServerTime();
        // A difference of one second either way is tolerated, so that countdowns don't jump back
        // and forth with every message from the server.
        foreach (int difference in (int[])[1, 0, -1, 1])
        {
            EngineUtil.SetServerTime(start + difference);
            _app.Step();
            Assert.Equal(3600, countdown.m_Time);
        }

        _app.App.Clock.ShiftDate(TimeSpan.FromHours(5));
        _app.Step(10);
        // Only the 10 seconds of stepping count, not the 5 hours. The server's time is uncertain
        // from the jump until the server sends it again.
        Assert.Equal(3590, countdown.m_Time);
        Assert.True(EngineUtil.IsServerTimeUncertain);

        EngineUtil.SetServerTime(start + 610);
        _app.Step();
        // Only about 10 seconds were stepped, but the server says that 610 have passed, and its
        // time decides: 3600 - 610 = 2990.
        Assert.Equal(2990, countdown.m_Time);
        Assert.False(EngineUtil.IsServerTimeUncertain);
    }

    [Fact]
    public void Overdue_countdown_actions_run_on_the_next_update_unless_the_countdown_is_paused()
    {
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(10);
        // Time points are remaining seconds. This countdown starts at 10, so the point at 20 has
        // already been passed, while 5 is still to come.
        countdown.AddAction(timePoint: 20, () => _log.Add("20"));
        countdown.AddAction(timePoint: 5, () => _log.Add("5"));

        countdown.SetPauseState(true);
        _app.Step(5);
        Assert.Empty(_log);

        countdown.SetPauseState(false);
        // Adding nothing leaves 10 seconds but makes the countdown update, which runs the overdue
        // action without waiting for a frame.
        countdown.AddTime(0);
        Assert.Equal(["20"], _log);

        // Leaves 6 seconds, just short of the next time point. The following call reaches 5
        // exactly, which is enough to run the action.
        countdown.MinusTime(4);
        Assert.Equal(["20"], _log);
        countdown.MinusTime(1);
        Assert.Equal(["20", "5"], _log);
        TimeEventManager.Instance.RemoveEvent(countdown.m_Key);
        // A key isn't handed on to the next countdown, so an old key can't refer to a new one by
        // accident.
        Assert.NotEqual(countdown.m_Key, TimeEventManager.Instance.CreateTimeEvent(1).m_Key);
    }

    [Fact]
    public void Daily_reset_invokes_its_callback_once_per_day()
    {
        const int hour = 3600;
        int resets = 0;
        PlayerContext.UserBase.Init(new Server.User());
        // The server's time zone is UTC+8.
        long midnight = new DateTimeOffset(2026, 6, 17, 0, 0, 0, TimeSpan.FromHours(8)).ToUnixTimeSeconds();
        // It is 4 o'clock and the reset is due at 5, so an hour is left. After 2.5 seconds two
        // whole seconds are gone, which gives 00:59:58.
        EngineUtil.SetServerTime(midnight + 4 * hour);
        var dailyReset = new DailyReset(afterMidnight: 5 * hour, () => resets++);
        _app.Step(2.5);
        Assert.Equal(0, resets);
        Assert.Equal("00:59:58", dailyReset.TimeLeft);

        // Reaching the time exactly is enough for the reset, and the next one is then a day away:
        // 24 hours less 5 whole seconds.
        EngineUtil.SetServerTime(midnight + 5 * hour);
        _app.Step(5.5);
        Assert.Equal(1, resets);
        Assert.Equal("23:59:55", dailyReset.TimeLeft);

        // At 4 o'clock on the next day, it's still too early for the next reset.
        EngineUtil.SetServerTime(midnight + 28 * hour);
        _app.Step(5);
        Assert.Equal(1, resets);
    }

    [Fact]
    public void Data_requests_are_retried_only_every_ten_seconds()
    {
        int requests = 0;
        var request = new ThrottledRequest(() => requests++);
        request.SendIf(isDue: false);
        Assert.Equal(0, requests);

        // Calls come at seconds 0 to 14, and those at 0 and 10 go out. The first one does so
        // because the call that wasn't due hasn't started the waiting time.
        for (int second = 0; second < 15; second++)
        {
            request.SendIf(isDue: true);
            _app.Step(1);
        }
        Assert.Equal(2, requests);
    }

    /// <summary>
    /// The end comes with the last tick. A count of 0 repeats without an end, so it ticks until its
    /// owner is disposed.
    /// </summary>
    [Theory]
    [InlineData(3, "tick tick tick end")]
    [InlineData(1, "tick end")]
    [InlineData(0, "tick tick tick tick tick")]
    public void Timers_repeat_the_given_number_of_times(int count, string expected)
    {
        foreach (bool isFixed in (bool[])[false, true])
        {
            _log.Clear();
            TimerController timers = TimerController.getInstance();
            using var owner = new Scope();
            Timer timer = isFixed ? timers.createFixedTimer(1, count, owner) : timers.createTimer(1, count, owner);
            timer.addTimerEventListener(_ => _log.Add("tick"));
            timer.addTimerCompleteEventListener(_ => _log.Add("end"));
            // The half second keeps the end of the step away from a tick, so the number of ticks
            // is certain.
            _app.Step(5.5);
            // Stops the timer. Without this, the endless one would tick twice more in the next
            // step.
            owner.Dispose();
            _app.Step(2);
            Assert.Equal(expected, string.Join(' ', _log));
        }
    }

    [Fact]
    public void Routines_in_a_sequence_run_one_after_another()
    {
        var sequence = new RoutineSequence("start");
        sequence.AddRoutine(new RoutineItem("first", Wait("first")));
        sequence.AddRoutine(new RoutineItem("second", Wait("second")));
        Routine run = _app.App.Routines.Start(sequence.Run());
        // Now the first routine is halfway through its wait. The log is indented while the
        // sequence runs, and the indentation must be gone at the end.
        _app.Step(0.5);
        Assert.Equal("    ", Logger.Indent);
        _app.Step(2);
        Assert.True(sequence.isDone);
        Assert.True(run.Done);
        Assert.Equal("", Logger.Indent);
        Assert.Equal(["first starts", "first ends", "second starts", "second ends"], _log);

        System.Collections.IEnumerator Wait(string name)
        {
            _log.Add(name + " starts");
            yield return new WaitForSeconds(1);
            _log.Add(name + " ends");
        }
    }
}
