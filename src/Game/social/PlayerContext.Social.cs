namespace VelkGame;

public sealed partial class PlayerContext
{
    public ChatModel chatModel => field ??= new();
    public MailBoxData MailBoxData => field ??= new();

    [Subscribes]
    private void HearOfChat()
    {
        chatModel.Register();
        News.ChatLines = chatModel.GetLoopChatList;
    }

    [Subscribes]
    private void HearOfMail()
    {
        MailBoxData.Register();
        News[MainRedPoint.Mail] = MailBoxData.CheckMailBoxRedPoint;
    }
}
