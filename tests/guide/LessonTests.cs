/*
 * Checks the guide tables against the game's commands, its screens and the XML layouts. The single
 * test walks through three tables, passes their command cells to CheckOrders, and looks up the
 * targets of forced clicks itself. Both add what they find to one shared list, which is asserted
 * at the end, so one run reports all problems together.
 */
using System.Text.RegularExpressions;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Finds lessons that order what can't be done, or point at screens and parts that don't exist.</summary>
public sealed partial class LessonTests
{
    private readonly ConfigDataMgr _tables = new();
    private readonly List<string> _problems = [];

    /// <summary>
    /// A part counts as existing if its name occurs in whichever layout, not necessarily in that of
    /// the target's screen.
    /// </summary>
    private readonly HashSet<string> _parts = [.. Directory
        .EnumerateFiles(Path.Combine(AppContext.BaseDirectory, "content/ui"), "*.xml")
        .SelectMany(file => PartName.Matches(File.ReadAllText(file))).Select(match => match.Groups[1].Value)];

    [Fact]
    public void Lessons_order_what_can_be_done_and_point_at_what_exists()
    {
        foreach (GuideParagraphConfig row in _tables.GuideParagraphConfigs.Value!.Values)
            CheckOrders($"{row.ParagraphID}", row.StartOperate, row.EndOperate, row.EndOperate_ClickMode);
        foreach (GuideTalkComposeConfig row in _tables.GuideTalkComposeConfigs.Value!.Values)
            CheckOrders($"{row.ComposeID}", row.EndOperate);
        foreach (GuideForcedClickConfig row in _tables.GuideForcedClickConfigs.Value!.Values)
        {
            CheckOrders($"{row.ForcedID}", row.StartOperate, row.ClickOperate, row.EndOperate);
            string[] target = row.Target.Split('|');
            if (row.TargetType == (int)GuideUITargetType.UI && ScreenAttribute.Find(target[0]) == null)
                _problems.Add($"{row.GuideDescription}: there is no screen {target[0]}");
            // A target like "MainUITask|ByName|Task" is checked; one without ByName in the middle
            // of three pieces is not.
            if (target is [_, "ByName", var part] && !_parts.Contains(part) && !Enum.TryParse(part, out EMFunctionBtnType _))
                _problems.Add($"{row.GuideDescription}: there is no part {part}");
        }
        Assert.Empty(_problems);
    }

    private void CheckOrders(string place, params string[] cells)
    {
        // "a|b" gives two orders, and an empty cell gives none.
        foreach (string order in cells.SelectMany(cell => cell.Split('|', StringSplitOptions.RemoveEmptyEntries)))
            if (GuideManager.FindError(order) is { } fault) _problems.Add($"Lesson {place}: {order}: {fault}");
    }

    [GeneratedRegex(" name=\"([^\"]+)\"")]
    private static partial Regex PartName { get; }
}
