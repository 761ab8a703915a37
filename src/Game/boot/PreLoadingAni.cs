using UIPrefab;

namespace VelkGame;

/// <summary>The game's name over everything, for the first moment.</summary>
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
