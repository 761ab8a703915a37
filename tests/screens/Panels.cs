global using static VelkGame.Tests.Panels;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>What the player sees of a screen.</summary>
public static class Panels
{
    public static T Panel<T>(string screen) where T : Component =>
        (T)((UITaskBase)UIManager.Instance.GetTaskBaseByName(screen)!).mWindow!.Content!;
}
