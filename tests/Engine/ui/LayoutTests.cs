/*
 * Creates components from packaged layouts, from addresses and from a short XML text, and checks
 * their classes and the placement of their parts. The constructor redirects the static
 * EngineLog.Sink into _errors, where the first test also adds its own findings, so even an error
 * that is only logged makes that test fail. Dispose puts the previous sink back.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class LayoutTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    /// <summary>
    /// Field initializers run before the constructor, so this is still the sink that was in use
    /// before the test.
    /// </summary>
    private readonly Action<string, Exception?> _sink = EngineLog.Sink;
    private readonly List<string> _errors = [];

    public LayoutTests() => EngineLog.Sink = (message, exception) => _errors.Add($"{message} {exception?.Message}");

    public void Dispose()
    {
        EngineLog.Sink = _sink;
        _app.Dispose();
    }

    [Fact]
    public void Component_can_be_created_from_every_layout()
    {
        int created = 0;
        foreach (string package in Layouts.Packages)
        {
            foreach (string name in Layouts.GetComponentNames(package))
            {
                using Component? component = Layouts.Create(package, name);
                // If no component was created, the comparison with null is false, so that is
                // reported too.
                bool hasClass = component?.GetType().Name.StartsWith("UI_") == true;
                if (!hasClass) _errors.Add($"{package}.{name} has no class");
                created++;
            }
        }
        Assert.Empty(_errors);
        // Without a minimum, the test would also pass if no layouts were found.
        Assert.True(created > 500, $"Only {created} components were found");
    }

    /// <summary>
    /// Compares a part's position and size in a parent of 200 × 100, and again after the parent has grown to 300 × 200.
    /// </summary>
    [Theory]
    [InlineData("10 20 30 40", "10 20 30 40", "10 20 30 40")]
    [InlineData("r10 b20 30 40", "160 40 30 40", "260 140 30 40")]
    [InlineData("c c-5 30 40", "85 25 30 40", "135 75 30 40")]
    [InlineData("10 20 * *30", "10 20 180 50", "10 20 280 150")]
    public void Part_of_a_layout_stays_aligned_when_its_parent_is_resized(string at, string before, string after)
    {
        Component parent = TransitionTests.Build(
            $"""<component name="Test" size="200 100"><image name="Part" at="{at}"/></component>""");
        Node part = parent.Child("Part")!;
        // "r" and "b" measure from the right and bottom edges: 200 - 10 - 30 = 160. "c" centers
        // the part and adds an offset: (100 - 40) / 2 - 5 = 25. A star stretches it: "*30" leaves
        // 30 units below, so 100 - 20 - 30 = 50, and the plain star leaves 10 on the right, as on
        // the left.
        Assert.Equal(before, $"{part.X} {part.Y} {part.Width} {part.Height}");

        parent.SetSize(300, 200);
        Assert.Equal(after, $"{part.X} {part.Y} {part.Width} {part.Height}");
    }

    /// <summary>
    /// An unknown package or component gives null instead of an exception, which matches the null
    /// type in these cases.
    /// </summary>
    [Theory]
    [InlineData("ui://Common/ItemCell", typeof(Common.UI_ItemCell))]
    [InlineData(Common.UI_ItemCell.URL, typeof(Common.UI_ItemCell))]
    [InlineData("ui://Common/Nothing", null)]
    [InlineData("ui://Nowhere/ItemCell", null)]
    [InlineData("UIPrefab/Canvas_Formation", typeof(UIPrefab.UI_Canvas_Formation))]
    [InlineData("UIPrefab/Nothing", null)]
    public void Component_can_be_created_from_any_kind_of_address(string address, Type? type) =>
        Assert.Equal(type, Layouts.Create(address)?.GetType());
}
