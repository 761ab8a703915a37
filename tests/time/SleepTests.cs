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
}
