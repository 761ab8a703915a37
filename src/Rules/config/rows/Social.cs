/*
 * Defines plain row types for mails and chat rooms, which only store values and start with empty
 * text and zeros.
 */
namespace VelkGame;

public class MailListConfig
{
    public int ID { get; set; }
    public int TemplateID { get; set; }
    public int MailType { get; set; }
    /// <summary>
    /// A number, so a condition needs a comparison. Lookups by name must use this spelling.
    /// </summary>
    public int IsDestory { get; set; }
    public string Title { get; set; } = "";
    public string Text { get; set; } = "";
    public string Author { get; set; } = "";
    public string Icon { get; set; } = "";
    public string ItemList { get; set; } = "";
    public int Time { get; set; }
}

public class ChatroomListConfig
{
    public int ID { get; set; }
    public int RoomID { get; set; }
    public int Type { get; set; }
    public int ConditionValue { get; set; }
    public string Name { get; set; } = "";
}
