namespace VelkGame.Tests;

[Collection("Game")]
public sealed class LayoutTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly Action<string, Exception?> _sink = EngineLog.Sink;
    private readonly List<string> _faults = [];

    public LayoutTests() => EngineLog.Sink = (message, exception) => _faults.Add($"{message} {exception?.Message}");

    public void Dispose()
    {
        EngineLog.Sink = _sink;
        _app.Dispose();
    }

    [Fact]
    public void All_components_can_be_created_without_errors()
    {
        int built = 0;
        foreach (string package in Layouts.Packages)
        foreach (string name in Layouts.GetComponentNames(package))
        {
            using Component? component = Layouts.Create(package, name);
            if (component?.GetType().Name.StartsWith("UI_") != true) _faults.Add($"{package}.{name} has no class");
            built++;
        }
        Assert.Empty(_faults);
        Assert.True(built > 500, $"Only {built} components were found");
    }

    /// <summary>Positions and sizes in a parent of 200 × 100, and after it has grown by 100 in both directions.</summary>
    [Theory]
    [InlineData("10 20 30 40", "10 20 30 40", "10 20 30 40")]
    [InlineData("r10 b20 30 40", "160 40 30 40", "260 140 30 40")]
    [InlineData("c c-5 30 40", "85 25 30 40", "135 75 30 40")]
    [InlineData("10 20 * *30", "10 20 180 50", "10 20 280 150")]
    public void Part_keeps_its_place_when_the_parent_is_resized(string at, string before, string after)
    {
        Component box = TransitionTests.Build(
            $"""<component name="Test" size="200 100"><image name="Part" at="{at}"/></component>""");
        Node part = box.Child("Part")!;
        Assert.Equal(before, $"{part.X} {part.Y} {part.Width} {part.Height}");
        box.SetSize(300, 200);
        Assert.Equal(after, $"{part.X} {part.Y} {part.Width} {part.Height}");
    }

    [Theory]
    [InlineData("ui://Common/ItemCell", typeof(Common.UI_ItemCell))]
    [InlineData(Common.UI_ItemCell.URL, typeof(Common.UI_ItemCell))]
    [InlineData("ui://Common/Nothing", null)]
    [InlineData("ui://Nowhere/ItemCell", null)]
    [InlineData("UIPrefab/Canvas_Formation", typeof(UIPrefab.UI_Canvas_Formation))]
    [InlineData("UIPrefab/Nothing", null)]
    public void Components_can_be_created_by_name_ID_or_path(string address, Type? type) =>
        Assert.Equal(type, Layouts.Create(address)?.GetType());
}
