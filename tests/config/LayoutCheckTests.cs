/*
 * Checks the error messages for UI layouts. Each case puts one element into a small layout file,
 * lets LayoutCheck read the folder and expects either no problem or exactly one.
 */
using VelkGame.Content;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class LayoutCheckTests : IDisposable
{
    /// <summary>
    /// Each test case gets its own folder, so the check can't come across the layout of another
    /// case.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("layouts").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>
    /// Whether a style is accepted depends on the element: "label gold" is fine for a text but not
    /// for an image. The list named by dots must be a sibling, so one inside a group isn't found.
    /// </summary>
    [Theory]
    [InlineData("""<image icon="known" style="panel" show="state=open,1" alpha="0.5"/>""", null)]
    [InlineData("""<button text="known" sound="known" page="state=closed"/>""", null)]
    [InlineData("""<text text="+3"><on page="state=open" style="label gold"/></text>""", null)]
    [InlineData("""<image at="0 0 *" alhpa="0.5"/>""", "There is no attribute alhpa=\"0.5\"")]
    [InlineData("""<image alpha="half"/>""", "Can't read alpha=\"half\"")]
    [InlineData("""<image style="pannel"/>""", "There is no style pannel")]
    [InlineData("""<image style="label gold"/>""", "There is no style label gold")]
    [InlineData("""<image icon="unknown"/>""", "There is no picture unknown")]
    [InlineData("""<text text="unknown"/>""", "There is no text unknown")]
    [InlineData("""<button sound="unknown"/>""", "There is no sound unknown")]
    [InlineData("""<list item="Roww"/>""", "There is no component Roww")]
    [InlineData("""<list dots="Dots"/><list name="Dots"/>""", null)]
    [InlineData("""<list dots="Dots"/><group><list name="Dots"/></group>""", "There is no list Dots beside it")]
    [InlineData("""<image show="state=opne"/>""", "state has no page opne")]
    [InlineData("""<image><on page="stat=open" alpha="0"/></image>""", "There is no controller stat")]
    public void Errors_in_a_layout_are_reported_with_their_line_number(string part, string? error)
    {
        string file = Path.Combine(_folder, "Test.xml");
        // The tested part has to stay on the third line, because the expected message contains
        // that number. The controller and its two pages are what the show and page attributes
        // refer to.
        File.WriteAllText(file, $"""
            <package><component name="Row" size="10 10">
            <controller name="state" pages="open closed"/>
            {part}
            </component></package>
            """);
        var check = new LayoutCheck(name => name == "known", name => name == "known", name => name == "known");
        check.Run(_folder);
        Assert.Equal(error == null ? [] : [$"{file}(3): error UI1: {error}"], check.Problems);
    }
}
