/*
 * Defines the server's replies about the alliance titan: its state, battle, ranking, rewards and
 * vigor. They are plain data records without logic, and the Field numbers tie each property to its
 * place in the serialized message. The same property can have a different number in each reply, so
 * numbers can't be copied from one class to another. For example, titanHp is 8, 3 and 7 in the
 * three replies that contain it.
 */
namespace Server;

public sealed class GetAllianceTitanReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int dungeonId { get; set; }
    [Field(3)] public List<Common.AllianceTitan> titanList { get; } = [];
    [Field(4, ZigZag)] public int lastTime { get; set; }
    /// <summary>
    /// Starts as TITAN_ALIVE, so a reply in which nothing sets the state reads as a living titan.
    /// </summary>
    [Field(5)] public Common.ALLIANCE_TITAN_STATE titanState { get; set; } = Common.ALLIANCE_TITAN_STATE.TITAN_ALIVE;
    [Field(6)] public List<Common.AllianceTitanRank> titanRank { get; } = [];
    [Field(7, ZigZag)] public int newTitan { get; set; }
    [Field(8, ZigZag)] public int titanHp { get; set; }
    [Field(9, ZigZag)] public int titanMaxHp { get; set; }
    [Field(10, ZigZag)] public int titanLevel { get; set; }
    [Field(11, ZigZag)] public int seed { get; set; }
    [Field(12, ZigZag)] public int difficulty { get; set; }
}

public sealed class GetAllianceTitanBattleReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.ALLIANCE_TITAN_STATE titanState { get; set; } = Common.ALLIANCE_TITAN_STATE.TITAN_ALIVE;
    [Field(3, ZigZag)] public int titanHp { get; set; }
    [Field(4, ZigZag)] public int titanMaxHp { get; set; }
    [Field(5, ZigZag)] public int titanLevel { get; set; }
    /// <summary>
    /// The numbers jump from 5 to 7 here. Renumbering the later fields to close the gap would
    /// change the message format.
    /// </summary>
    [Field(7, ZigZag)] public int lastTime { get; set; }
    [Field(8)] public List<Common.AllianceTitanRank> titanRank { get; } = [];
    [Field(9)] public List<Common.AllianceTitanRank> mytitanRank { get; } = [];
}

public sealed class GetAllianceTitanRankReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.AllianceTitanRank> titanRank { get; } = [];
}

public sealed class GetAllianceTitanRewardReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.AllianceTitanRank? myRank { get; set; }
    /// <summary>
    /// The two managers and myRank are single objects that stay null until they're set, whereas
    /// titanRank is at least an empty list.
    /// </summary>
    [Field(3)] public Common.ItemManager? itemList { get; set; }
    [Field(4)] public Common.CurrencyManager? currencyList { get; set; }
    [Field(5)] public List<Common.AllianceTitanRank> titanRank { get; } = [];
    [Field(6, ZigZag)] public int dungeonId { get; set; }
    [Field(7, ZigZag)] public int titanHp { get; set; }
    [Field(8, ZigZag)] public int titanMaxHp { get; set; }
    [Field(9, ZigZag)] public int titanLevel { get; set; }
    [Field(10)] public Common.ALLIANCE_TITAN_STATE titanState { get; set; } = Common.ALLIANCE_TITAN_STATE.TITAN_ALIVE;
}

public sealed class GetAllianceTitanVigorReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}
