/*
 * Checks the lesson tables against the guide code and the layouts. Run passes the order cells of
 * three tables to CheckOrders, which asks GuideManager for faults, and also checks the targets of
 * forced clicks. Findings go to the problem list of the tables, so one run can report several.
 */
using System.Text.RegularExpressions;

namespace VelkGame.Content;

/// <summary>Finds lessons that order what can't be done, or point at screens and parts that don't exist.</summary>
public sealed partial class GuideCheck(TableSet tables, string layouts)
{
    /// <summary>
    /// Names are matched in the raw text of the files, so the name of any element counts, not just
    /// that of a part.
    /// </summary>
    private readonly HashSet<string> _parts = [.. Directory.EnumerateFiles(layouts, "*.xml")
        .SelectMany(file => PartName.Matches(File.ReadAllText(file))).Select(match => match.Groups[1].Value)];

    public void Run()
    {
        foreach (GuideParagraphConfig row in tables.Rows<GuideParagraphConfig>())
            CheckOrders($"{row.ParagraphID}", row.StartOperate, row.EndOperate, row.EndOperate_ClickMode);
        foreach (GuideTalkComposeConfig row in tables.Rows<GuideTalkComposeConfig>())
            CheckOrders($"{row.ComposeID}", row.EndOperate);
        foreach (GuideForcedClickConfig row in tables.Rows<GuideForcedClickConfig>())
        {
            CheckOrders($"{row.ForcedID}", row.StartOperate, row.ClickOperate, row.EndOperate);
            string[] target = row.Target.Split('|');
            if (row.TargetType == (int)GuideUITargetType.UI && VelkGame.UI.ScreenAttribute.Find(target[0]) == null)
                tables.Problems.Add($"{row.GuideDescription}: there is no screen {target[0]}");
            // Only targets with exactly three fields are checked, such as "Main|ByName|shop",
            // where the part is "shop". Names of function buttons are valid without a layout.
            if (target is [_, "ByName", var part] && !_parts.Contains(part) && !Enum.TryParse(part, out EMFunctionBtnType _))
                tables.Problems.Add($"{row.GuideDescription}: there is no part {part}");
        }
    }

    private void CheckOrders(string place, params string[] cells)
    {
        // Empty cells contain no orders, and "a||b" contains two.
        foreach (string order in cells.SelectMany(cell => cell.Split('|', StringSplitOptions.RemoveEmptyEntries)))
            if (GuideManager.Fault(order) is { } fault) tables.Problems.Add($"Lesson {place}: {order}: {fault}");
    }

    [GeneratedRegex(" name=\"([^\"]+)\"")]
    private static partial Regex PartName { get; }
}
