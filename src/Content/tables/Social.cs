/*
 * Fills the tables for mail templates and chat rooms. Write turns each entry of Templates into a
 * row whose ID follows from its position, then calls WriteChatRooms, which adds a fixed set of
 * rooms with explicit IDs. Both only add rows to the given TableSet and keep no state of their
 * own, and the texts are referred to by keys rather than written here.
 */
using Common;
using static Common.MAIL_TYPE;

namespace VelkGame.Content;

static class SocialTables
{
    /// <summary>A type of mail that the server can send. The kind is part of the mail's text keys.</summary>
    /// <param name="Items">Items that are always attached.</param>
    /// <param name="IsKept">Whether the mail is kept after the player has claimed the attached items.</param>
    private sealed record MailTemplate(string Kind, MAIL_TYPE Type, string Items = "0", bool IsKept = true);

    /// <summary>
    /// The order matters, because an entry's position determines its ID: "welcome" is 1 and
    /// "season-end" is 2. Inserting or removing an entry renumbers all that follow, so append new
    /// ones at the end. Items are pairs of an item ID and a count, separated by a vertical bar; "0"
    /// means that nothing is attached.
    /// </summary>
    private static readonly MailTemplate[] Templates =
    [
        new("welcome", MAIL_TYPE_SYSTEM, "1;100|1003;1|1121;1"),
        new("season-end", MAIL_TYPE_BATTLE),
        new("season-end-unranked", MAIL_TYPE_BATTLE),
        new("titan-fallen", MAIL_TYPE_ALLIANCE),
        new("titan-escaped", MAIL_TYPE_ALLIANCE),
        new("titan-last-blow", MAIL_TYPE_ALLIANCE, "1121;1"),
        new("bag-full", MAIL_TYPE_SYSTEM, IsKept: false),
        new("festival-spring", MAIL_TYPE_SYSTEM, "1121;2|5;2000"),
        new("festival-midsummer", MAIL_TYPE_SYSTEM, "1002;2|1200;3"),
        new("festival-harvest", MAIL_TYPE_SYSTEM, "5;5000|1101;5"),
        new("festival-winter", MAIL_TYPE_SYSTEM, "1003;1|2;10000"),
        new("welcome-back", MAIL_TYPE_FRIENDS, "1121;1|1200;3|2;5000"),
        new("player-level", MAIL_TYPE_FRIENDS, "1;20"),
        new("alliance-joined", MAIL_TYPE_ALLIANCE),
        new("alliance-refused", MAIL_TYPE_ALLIANCE),
        new("alliance-invitation", MAIL_TYPE_FRIENDS),
        new("alliance-removed", MAIL_TYPE_ALLIANCE),
        new("alliance-leader", MAIL_TYPE_ALLIANCE),
        new("alliance-disbanded", MAIL_TYPE_ALLIANCE),
        new("alliance-missions", MAIL_TYPE_ALLIANCE, IsKept: false),
        new("chests-left", MAIL_TYPE_SYSTEM, IsKept: false),
        new("challenge-prize", MAIL_TYPE_SYSTEM, IsKept: false),
        new("card-gift", MAIL_TYPE_SYSTEM, IsKept: false),
        new("chapter-finished", MAIL_TYPE_FRIENDS),
        new("old-grim", MAIL_TYPE_FRIENDS, "1101;3"),
        new("event-chests-left", MAIL_TYPE_SYSTEM, IsKept: false),
        new("challenge-gifts", MAIL_TYPE_SYSTEM, IsKept: false),
    ];

    public static void Write(TableSet tables)
    {
        const int daysKept = 30;
        for (int i = 0; i < Templates.Length; i++)
        {
            MailTemplate template = Templates[i];
            // The kind yields both text keys, so "bag-full" needs the texts "letter-bag-full" and
            // "letter-bag-full-text". IsDestory is the inverse of IsKept.
            tables.Add(
                new MailListConfig
                {
                    ID = i + 1,
                    TemplateID = i + 1,
                    MailType = (int)template.Type,
                    IsDestory = template.IsKept ? 0 : 1,
                    Title = $"letter-{template.Kind}",
                    Text = $"letter-{template.Kind}-text",
                    ItemList = template.Items,
                    Time = daysKept,
                },
                i + 1);
        }
        WriteChatRooms(tables);
    }

    /// <summary>Writes the chat rooms. Players start in the first one.</summary>
    private static void WriteChatRooms(TableSet tables)
    {
        // Values of the Type column. Only withMinLevel goes with a level other than 0, which Add
        // stores as the room's ConditionValue.
        const int hidden = 0, anyLevel = 1, withMinLevel = 2;
        Add(id: 1, room: 1, "ChatRoomHall", anyLevel);
        Add(id: 2, room: 2, "ChatRoomStove", anyLevel);
        Add(id: 3, room: 3, "ChatRoomHigh", withMinLevel, level: 15);
        Add(id: 4, room: 0, "MainAlliance", hidden);

        // The ID is also the row's key, so it has to differ for each room, independently of the
        // room number.
        void Add(int id, int room, string name, int type, int level = 0) =>
            tables.Add(new ChatroomListConfig { ID = id, RoomID = room, Type = type, ConditionValue = level, Name = name }, id);
    }
}
