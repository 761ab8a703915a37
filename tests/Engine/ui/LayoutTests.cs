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
    public void Every_component_of_every_package_can_be_built_without_a_fault()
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

    /// <summary>Where a part stands in a box of 200 × 100, and when that has grown by 100 both ways.</summary>
    [Theory]
    [InlineData("10 20 30 40", "10 20 30 40", "10 20 30 40")]
    [InlineData("r10 b20 30 40", "160 40 30 40", "260 140 30 40")]
    [InlineData("c c-5 30 40", "85 25 30 40", "135 75 30 40")]
    [InlineData("10 20 * *30", "10 20 180 50", "10 20 280 150")]
    public void A_part_keeps_to_its_place(string at, string before, string after)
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
    public void Addresses_name_components_by_names_or_ids(string address, Type? type) =>
        Assert.Equal(type, Layouts.Create(address)?.GetType());
}
