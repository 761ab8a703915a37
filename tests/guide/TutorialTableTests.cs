/*
 * Reads the tutorial tables and reports rows that the game couldn't carry out. One test passes the
 * command cells of three tables to GuideManager.FindError, and the other compares the targets of
 * forced clicks with the screen classes and with the control names found in the layouts. Both
 * collect their findings in _problems and assert at the end, so a failure lists all bad rows and
 * not just the first.
 */
using System.Text.RegularExpressions;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Checks the tutorial tables for invalid commands, and for targets that don't exist.</summary>
public sealed partial class TutorialTableTests
{
    private readonly ConfigDataMgr _tables = new();
    /// <summary>
    /// xUnit creates a new instance for each test, so the two tests don't see each other's
    /// problems.
    /// </summary>
    private readonly List<string> _problems = [];

    /// <summary>Names of all controls in the layouts.</summary>
    private readonly HashSet<string> _controls = [.. Directory
        .EnumerateFiles(Path.Combine(AppContext.BaseDirectory, "content/ui"), "*.xml")
        .SelectMany(file => ControlName.Matches(File.ReadAllText(file))).Select(match => match.Groups[1].Value)];

    [Fact]
    public void Tutorials_contain_only_valid_commands()
    {
        foreach (GuideParagraphConfig row in _tables.GuideParagraphConfigs.Value!.Values)
            CheckCommands(row.ParagraphID, row.StartOperate, row.EndOperate, row.EndOperate_ClickMode);
        foreach (GuideTalkComposeConfig row in _tables.GuideTalkComposeConfigs.Value!.Values)
            CheckCommands(row.ComposeID, row.EndOperate);
        foreach (GuideForcedClickConfig row in _tables.GuideForcedClickConfigs.Value!.Values)
            CheckCommands(row.ForcedID, row.StartOperate, row.ClickOperate, row.EndOperate);
        Assert.Empty(_problems);
    }

    [Fact]
    public void Tutorials_point_at_existing_screens_and_controls()
    {
        foreach (GuideForcedClickConfig row in _tables.GuideForcedClickConfigs.Value!.Values)
        {
            string[] target = row.Target.Split('|');
            bool isOnScreen = row.TargetType == (int)GuideUITargetType.UI;
            if (isOnScreen && ScreenAttribute.FindClass(target[0]) == null)
                _problems.Add($"{row.GuideDescription}: there is no screen {target[0]}");
            // The pattern needs exactly three pieces, so "HeroInfoUITask|SkillAdd|0" passes
            // unchecked here.
            if (target is [_, "ByName", var control] && !Exists(control))
                _problems.Add($"{row.GuideDescription}: there is no control {control}");
        }
        Assert.Empty(_problems);

        // A control may be missing from the layouts if it's named after a function button of the
        // enumeration.
        bool Exists(string control) => _controls.Contains(control) || Enum.TryParse(control, out EMFunctionBtnType _);
    }

    private void CheckCommands(int row, params string[] cells)
    {
        // Empty pieces are dropped, so empty cells and a trailing | cause no error.
        foreach (string command in cells.SelectMany(cell => cell.Split('|', StringSplitOptions.RemoveEmptyEntries)))
        {
            string? error = GuideManager.FindError(command);
            if (error != null) _problems.Add($"Row {row}: {command}: {error}");
        }
    }

    [GeneratedRegex(" name=\"([^\"]+)\"")]
    private static partial Regex ControlName { get; }
}
