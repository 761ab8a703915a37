namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ControllerTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly Component _component = TransitionTests.Build("""
        <component name="Test" size="200 100">
          <controller name="tab" pages="info, all skills, stars"/>
          <controller name="free"/>
          <text name="Both" show="tab=0,stars free=0" text="x"/>
          <graph name="Dot" at="0 0 10 10" color="#112233">
            <on page="tab=info" x="20"/><on page="tab=stars" x="50" color="#FF0000"/>
          </graph>
          <button name="Info" at="0 0 50 50" page="tab=info"/>
          <button name="Stars" at="50 0 50 50" page="tab=stars"/>
        </component>
        """);

    public ControllerTests() => _app.App.Root.Add(_component);

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Selected_pages_determine_which_parts_are_visible_and_how_they_look()
    {
        Controller tab = _component.Controller("tab")!, free = _component.Controller("free")!;
        Node both = _component.Child("Both")!;
        var dot = (Graph)_component.Child("Dot")!;
        int changes = 0;
        tab.Changed.Add(() => changes++);

        Assert.True(both.VisibleInTree);
        tab.SelectedPage = "all skills";
        Assert.False(both.VisibleInTree);
        Assert.True(both.Visible);
        tab.SelectedIndex = 2;
        tab.SelectedIndex = 2;
        tab.SelectedIndex = 7;
        Assert.True(both.VisibleInTree);
        Assert.Equal((50f, "#ffff0000"), (dot.X, dot.Color.ToString()));
        free.SelectedIndex = 4;
        Assert.False(both.VisibleInTree);
        tab.SelectedIndex = 0;
        Assert.Equal((20f, "#ff112233"), (dot.X, dot.Color.ToString()));
        tab.SelectedIndex = 1;
        Assert.Equal(0, dot.X);
        Assert.Equal(4, changes);
    }

    [Fact]
    public void Linked_buttons_select_pages_and_show_the_selected_one()
    {
        var info = (Button)_component.Child("Info")!;
        var stars = (Button)_component.Child("Stars")!;
        Assert.True(info.Selected);
        _app.Click(75, 25);
        Assert.Equal(("stars", false, true), (_component.Controller("tab")!.SelectedPage, info.Selected, stars.Selected));
        _component.Controller("tab")!.SelectedIndex = 0;
        Assert.Equal((true, false), (info.Selected, stars.Selected));
    }
}
