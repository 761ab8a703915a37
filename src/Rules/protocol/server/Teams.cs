/*
 * Defines server replies about lucky draws and teams as plain data records, in which a numbered
 * Field attribute marks each property for serialization. Lists have no setter and start empty, so
 * readers can loop over them without a null check and writers add to them in place.
 */
namespace Server;

public sealed class GetLuckyDrawInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.LuckyDraw> luckyDraw { get; } = [];
}

public sealed class LuckyDrawReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.LuckyItem> itemList { get; } = [];
    [Field(3)] public List<Common.Hero> heroList { get; } = [];
    /// <summary>
    /// Unlike the lists, this single object can be null, so check it before use.
    /// </summary>
    [Field(4)] public Common.LuckyDraw? luckyDraw { get; set; }
    [Field(5)] public List<Common.Warrior> warriorList { get; } = [];
}

public sealed class GetTeamListReply : Record, IReply
{
    [Field(1, Required)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Team> teamList { get; } = [];
}

public sealed class SetTeamReply : Record, IReply
{
    [Field(1, Required)] public Common.RESULT result { get; set; }
}
