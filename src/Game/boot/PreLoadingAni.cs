using UIPrefab;

namespace VelkGame;

/// <summary>The splash screen with the game's name.</summary>
public static class PreLoadingAni
{
    public static void Show()
    {
        UI_SplashScreen splash = UI_SplashScreen.CreateInstance();
        splash.SortingOrder = 3;
        App.Current.Root.Add(splash);
        splash.m_fade.Play(splash.Dispose);
    }
}
