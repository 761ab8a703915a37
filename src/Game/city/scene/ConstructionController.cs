namespace VelkGame;

/// <summary>Connects the city scene to the city's model, and hides the scene while a screen or a fight covers it.</summary>
public sealed class ConstructionController : Node
{
    private readonly CityScene _scene;

    public ConstructionController(CityScene scene, CityView view, BuildCameraController camera)
    {
        _scene = scene;
        m_CityView = view;
        m_CameraCtrl = camera;
        Instance = this;
        Scope.OnEnd(() => Instance = null);
        PlayerContext.Instance.cityModel.StartCityModel(view, camera);
    }

    /// <summary>The current city's controller, or null if there's no city.</summary>
    public static ConstructionController? Instance { get; private set; }

    /// <summary>Whether the visible part of the city has been loaded and can be drawn.</summary>
    public bool Ready => _scene.Ready;

    public CityView m_CityView { get; }
    public BuildCameraController m_CameraCtrl { get; }

    /// <summary>The empty plot that was tapped last, in scenes that handle taps on plots themselves.</summary>
    public ConstructableAreaData? m_currFocusArea { get; private set; }

    public void FocusOnArea(ConstructableAreaData plot) => m_currFocusArea = plot;

    /// <summary>Shows or hides the city. A hidden city ignores taps.</summary>
    public void ShowOrHideCity(bool isShow) => _scene.Visible = isShow;

    /// <summary>Hides the city as soon as a screen that covers it has faded in, and shows it again when the screen closes.</summary>
    /// <param name="screen">The scope of the screen.</param>
    public void HideBehindScreen(Scope screen)
    {
        App.Current.After(Motion.OpenSeconds, () => ShowOrHideCity(false), screen);
        screen.OnEnd(() => ShowOrHideCity(true));
    }
}
