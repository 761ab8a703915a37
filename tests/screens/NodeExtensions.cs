namespace VelkGame.Tests;

internal static class NodeExtensions
{
    /// <summary>Clicks a control. Fails if it isn't visible.</summary>
    public static void Press(this Node button)
    {
        Assert.True(button.VisibleInTree, $"{button.Name} doesn't show");
        button.Click();
    }
}
