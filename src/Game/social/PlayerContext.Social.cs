/*
 * Creates the chat and mail models on first use and links them to the main screen.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public ChatModel chatModel => field ??= new();
    public MailBoxData MailBoxData => field ??= new();

    [Subscribes]
    private void SubscribeToChat()
    {
        chatModel.Register();
        MainScreenContent.ChatLines = chatModel.GetLoopChatList;
    }

    [Subscribes]
    private void SubscribeToMail()
    {
        MailBoxData.Register();
        // Passes the method itself, not its current result.
        MainScreenContent[MainScreenBadge.Mail] = MailBoxData.CheckMailBoxRedPoint;
    }
}
