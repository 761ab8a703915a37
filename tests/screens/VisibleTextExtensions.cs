using System.Text.RegularExpressions;

namespace VelkGame.Tests;

internal static partial class VisibleTextExtensions
{
    /// <summary>Returns all text that's visible in a node, in the order of the layout.</summary>
    public static string VisibleText(this Node node) =>
        string.Join(' ', GetTexts(node).Select(text => MarkupPattern().Replace(text, "").Trim()));

    private static IEnumerable<string> GetTexts(Node node)
    {
        if (!node.VisibleInTree) return [];
        IEnumerable<string> below = Enumerable.Range(0, node.ChildCount).SelectMany(i => GetTexts(node.ChildAt(i)));
        return node is Text { Text: not "" } ? below.Prepend(node.Text) : below;
    }

    /// <summary>Markup such as "[color=#F8D06B]", "[br]" and "&lt;img src='…'/&gt;".</summary>
    [GeneratedRegex(@"\[/?(color|br)[^\]]*\]|<[^>]*>")]
    private static partial Regex MarkupPattern();
}
