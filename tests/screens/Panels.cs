global using static VelkGame.Tests.Panels;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Access to the panels of open screens.</summary>
public static class Panels
{
    /// <summary>Returns the panel of a screen.</summary>
    public static T Panel<T>(string screen) where T : Component =>
        (T)((UITaskBase)UIManager.Instance.GetTaskBaseByName(screen)!).mWindow!.Content!;
}
