namespace VelkGame.Tests;

[Collection("Game")]
public sealed class SleepTests
{
    [Fact]
    public void Countdowns_are_corrected_without_player_input_after_the_computer_has_slept()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(7200);
        // Stop the chat from requesting messages, because the replies would correct the time, too.
        PlayerContext.Instance.chatModel.CloseUpdateChatMessage();

        // During sleep, the dates of the device and the server advance, but the client's timers don't.
        game.App.App.Clock.ShiftDate(TimeSpan.FromHours(1));
        game.App.Step(10);

        Assert.InRange(countdown.m_Time, 3580, 3600);
    }

    [Fact]
    public void Server_time_counts_as_certain_again_after_sleep_even_if_the_server_does_not_send_it()
    {
        using BootedGame game = new BootedGame().WaitUntilPlayable();
        game.Server.Faults.EditReply = reply => reply.serverTime = 0;
        game.App.App.Clock.ShiftDate(TimeSpan.FromMinutes(1));
        Assert.True(EngineUtil.IsServerTimeUncertain);

        game.App.Step(10);
        Assert.False(EngineUtil.IsServerTimeUncertain);
    }
}
