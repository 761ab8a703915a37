/*
 * Checks how the selected page of a controller drives the parts of a layout: their visibility,
 * their attributes and the state of tab buttons. The tests share one XML layout, which is built
 * anew for each test and added to the root. They select a page by name, by index or with a click,
 * then compare the parts. Tab buttons work in both directions: a click selects the page, and
 * selecting a page updates the buttons.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ControllerTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    /// <summary>
    /// Conditions name a page or give its index. In "show", a comma separates alternatives for one
    /// controller, and a space adds a condition that must hold as well: the text needs page 0 or
    /// "stars" of "tab", and also page 0 of "free".
    /// </summary>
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

    private Controller Tab => _component.FindController("tab")!;

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Part_of_a_layout_is_only_visible_on_its_own_pages()
    {
        Node part = _component.Child("Both")!;
        Assert.True(part.VisibleInTree);

        Tab.SelectedPage = "all skills";
        Assert.False(part.VisibleInTree);
        // The controller hides the part without touching its Visible property, so only
        // VisibleInTree tells whether it can be seen.
        Assert.True(part.Visible);
        Tab.SelectedPage = "stars";
        Assert.True(part.VisibleInTree);

        // This controller declares no pages and still accepts index 4, unlike "tab", which ignores
        // an index beyond its pages.
        _component.FindController("free")!.SelectedIndex = 4;
        Assert.False(part.VisibleInTree);
    }

    [Fact]
    public void Selecting_another_page_changes_the_attributes_of_a_layout_part()
    {
        var dot = (Graph)_component.Child("Dot")!;
        Assert.Equal((20, "#ff112233"), (dot.X, dot.Color.ToString()));

        Tab.SelectedPage = "stars";
        Assert.Equal((50, "#ffff0000"), (dot.X, dot.Color.ToString()));
        Tab.SelectedPage = "info";
        Assert.Equal((20, "#ff112233"), (dot.X, dot.Color.ToString()));
        // The layout has no attributes for this page, so X returns to the 0 from "at" instead of
        // keeping 20.
        Tab.SelectedPage = "all skills";
        Assert.Equal(0, dot.X);
    }

    [Fact]
    public void Selecting_the_current_page_or_a_missing_page_has_no_effect()
    {
        int changes = 0;
        Tab.Changed.Add(() => changes++);
        Tab.SelectedIndex = 2;
        Assert.Equal(1, changes);

        Tab.SelectedIndex = 2;
        Tab.SelectedIndex = 7;
        Assert.Equal((2, 1), (Tab.SelectedIndex, changes));
    }

    [Fact]
    public void Clicking_a_tab_button_selects_its_page()
    {
        var info = (Button)_component.Child("Info")!;
        var stars = (Button)_component.Child("Stars")!;
        Assert.True(info.Selected);

        _app.Click(75, 25);
        Assert.Equal("stars", Tab.SelectedPage);
        Assert.Equal((false, true), (info.Selected, stars.Selected));

        Tab.SelectedIndex = 0;
        Assert.Equal((true, false), (info.Selected, stars.Selected));
    }
}
