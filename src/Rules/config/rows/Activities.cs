/*
 * Holds table rows for activities, month cards and sign-in as plain settable data, with no logic
 * or checks. Rows refer to one another only by number, such as ActivityID or ContentID, so the
 * caller does the matching. An int that was never set reads 0 and a string reads empty rather than
 * null, so an unset value can't be told from a real 0 or an empty cell.
 */
namespace VelkGame;

public class NewbieActivityConfig
{
    public int ID { get; set; }
    public int ActivityID { get; set; }
    public string ActivityName { get; set; } = "";
    public string Icon { get; set; } = "";
    public int ShowTime { get; set; }
    public int ExistTime { get; set; }
    public int GetTime { get; set; }
    public int Enable { get; set; }
}

/// <summary>
/// Has neither ID nor ActivityID, so a row can't be looked up by activity as the neighbouring rows
/// can.
/// </summary>
public class NewbieActivityInfoConfig
{
    public int Sort { get; set; }
    public int UnlockTime { get; set; }
    public string Tab1 { get; set; } = "";
    public string Tab2 { get; set; } = "";
    public string Tab3 { get; set; } = "";
}

public class NewbieActivityIntegralConfig
{
    public int ID { get; set; }
    public int ActivityID { get; set; }
    public int Sort { get; set; }
    public int Integral { get; set; }
    public string Award { get; set; } = "";
}

/// <summary>
/// ContentID also stands on NewbieActivityContentCommodityConfig, so a search by it must pick the
/// right table first.
/// </summary>
public class NewbieActivityContentTaskConfig
{
    public int ID { get; set; }
    public int ContentID { get; set; }
    public int TaskID { get; set; }
    public int Integral { get; set; }
    public string ContentName { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Value { get; set; } = "";
    public string Award { get; set; } = "";
    public string Trace { get; set; } = "";
}

/// <summary>
/// There is no ID; ContentID and GoodsId are the numbers to search by. Costs are text and need
/// parsing before they are compared, since as strings "100" sorts before "20".
/// </summary>
public class NewbieActivityContentCommodityConfig
{
    public int ContentID { get; set; }
    public int GoodsId { get; set; }
    public int Integral { get; set; }
    public string ContentName { get; set; } = "";
    public string PromotionName { get; set; } = "";
    public string ItemNum { get; set; } = "";
    public string OldCost { get; set; } = "";
    public string NewCost { get; set; } = "";
}

public class BuiltInMonthCardConfig
{
    public int ID { get; set; }
    public int CardID { get; set; }
    public int PayValue { get; set; }
    public string EverydayAward { get; set; } = "";
    public int Indate { get; set; }
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
}

public class BuiltInSignConfig
{
    public int ID { get; set; }
    public int Time { get; set; }
    public string Award { get; set; } = "";
    public int IsHint { get; set; }
}

/// <summary>
/// StartTime and EndTime are strings here, whereas NewbieActivityConfig keeps its times as ints, so
/// the two can't share time code without a conversion.
/// </summary>
public class BuiltInActivitySummaryConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int ActivityID { get; set; }
    public string ActivityName { get; set; } = "";
    public string ActivityDes { get; set; } = "";
    public string StartTime { get; set; } = "";
    public string EndTime { get; set; } = "";
    public string Banner { get; set; } = "";
}

public class BuiltInActivityContentConfig
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    public string Title { get; set; } = "";
    public string Value { get; set; } = "";
    public string Award { get; set; } = "";
    public string Trace { get; set; } = "";
}
