namespace VelkGame;

public sealed partial class PlayerContext
{
    public ChatModel chatModel => field ??= new();
    public MailBoxData MailBoxData => field ??= new();

    [Subscribes]
    private void SubscribeToChat()
    {
        chatModel.Register();
        News.ChatLines = chatModel.GetLoopChatList;
    }

    [Subscribes]
    private void SubscribeToMail()
    {
        MailBoxData.Register();
        News[MainRedPoint.Mail] = MailBoxData.CheckMailBoxRedPoint;
    }
}
