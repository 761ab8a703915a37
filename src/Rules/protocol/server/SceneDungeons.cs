/*
 * Carries the server's answers about scene chapters, dungeons, their nodes, rewards and boxes. The
 * classes hold data only, and ServerMessage exposes them under field numbers 400 to 413. Each has
 * its result in field 1, followed by lists that start empty and objects that start as null.
 * Nothing here ties the result to the rest, so a caller must cope with a reply that has a result
 * and no content. Where itemManager or currencyManager is present, shared code can also read it
 * through IReply.
 */
namespace Server;

public sealed class GetPlayerSceneChapterReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.ChapterList> chapterList { get; } = [];
}

/// <summary>
/// The three reward states are separate fields, not a list, so a fourth would need a new property
/// and an unused field number. star and chapterID are ZigZag, so 3 stars are stored as 6.
/// </summary>
public sealed class GetPlayerSceneDungeonReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int chapterID { get; set; }
    [Field(3, ZigZag)] public int star { get; set; }
    [Field(4)] public Common.RECEIVE_STATUS rewardA { get; set; }
    [Field(5)] public Common.RECEIVE_STATUS rewardB { get; set; }
    [Field(6)] public Common.RECEIVE_STATUS rewardC { get; set; }
    [Field(7)] public List<Common.DungeonList> dungeonList { get; } = [];
}

public sealed class GetPlayerSceneDungeonContentReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int chapterID { get; set; }
    [Field(3, ZigZag)] public int dungeonID { get; set; }
    [Field(4)] public List<Common.DungeonNodeList> dungeonNodeList { get; } = [];
    /// <summary>
    /// Plain items and buffs only: this reply has no itemManager or currencyManager property, so it
    /// offers neither through a public property of that name.
    /// </summary>
    [Field(5)] public List<Common.Item> itemList { get; } = [];
    [Field(6)] public List<Common.BuffTemplate> buffList { get; } = [];
}

public sealed class GetPlayerSceneChapterRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public List<Common.BuffTemplate> buffList { get; } = [];
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetPlayerSceneDungeonRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// Has an itemManager but no currencyManager, unlike the chapter and dungeon reward replies above.
/// A currency change that goes with it can arrive in updateCurrencyReply of the same ServerMessage.
/// Its buffList is field 4, whereas the chapter reward has it in field 3.
/// </summary>
public sealed class GetPlayerSceneDungeonNodeRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public string rewardTyep { get; set; } = "";
    [Field(3)] public List<Common.Item> itemList { get; } = [];
    [Field(4)] public List<Common.BuffTemplate> buffList { get; } = [];
    [Field(5)] public Common.ItemManager? itemManager { get; set; }
}

public sealed class ResetPlayerSceneDungeonContentReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class GetSceneDungeonBattleRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
    /// <summary>
    /// Numbered 5 here but 3 in GetPlayerSceneDungeonReply. The number counts only within its own
    /// class, so the two need not agree.
    /// </summary>
    [Field(5, ZigZag)] public int star { get; set; }
}

public sealed class GetSceneDungeonResourceRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetSceneDungeonRandomRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
    [Field(3)] public List<Common.BuffTemplate> buffList { get; } = [];
    [Field(4)] public Common.ItemManager? itemManager { get; set; }
    [Field(5)] public Common.CurrencyManager? currencyManager { get; set; }
}

public sealed class GetSceneDungeonItemBoxReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
}

public sealed class GetSceneDungeonBuffBoxReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.BuffTemplate> buffList { get; } = [];
}

/// <summary>
/// Holds one nullable item where GetSceneDungeonItemBoxReply has a list. Test item for null here;
/// there, test the list for being empty.
/// </summary>
public sealed class GetSceneDungeonItemBoxRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Item? item { get; set; }
    [Field(3)] public Common.ItemManager? itemManager { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyManager { get; set; }
}

/// <summary>
/// The single buff is all the content besides the result, and it stays null until set. No item or
/// currency objects come with it, in contrast to the item box reward.
/// </summary>
public sealed class GetSceneDungeonBuffBoxRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.BuffTemplate? buff { get; set; }
}
