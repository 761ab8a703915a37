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
        foreach (string name in Layouts.ComponentsOf(package))
        {
            using Component? component = Layouts.Create(package, name);
            if (component?.GetType().Name.StartsWith("UI_") != true) _faults.Add($"{package}.{name} has no class");
            built++;
        }
        Assert.Empty(_faults);
        Assert.True(built > 500, $"Only {built} components were found");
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
