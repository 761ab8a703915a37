namespace VelkGame.Tests;

/// <summary>What a player taps.</summary>
internal static class Pressing
{
    /// <summary>Clicks a button that the player can see.</summary>
    public static void Press(this Node button)
    {
        Assert.True(button.VisibleInTree, $"{button.Name} doesn't show");
        button.Click();
    }
}
