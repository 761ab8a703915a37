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

    /// <summary>Whether everything in the city can be drawn.</summary>
    public bool Ready => _scene.Ready;

    public CityView m_CityView { get; }
    public BuildCameraController m_CameraCtrl { get; }

    /// <summary>The last empty plot that was tapped, if it handles taps itself.</summary>
    public ConstructableAreaData? m_currFocusArea { get; private set; }

    public void FocusOnArea(ConstructableAreaData plot) => m_currFocusArea = plot;

    /// <summary>Shows or hides the city. A hidden city ignores taps.</summary>
    public void ShowOrHideCity(bool isShow) => _scene.Visible = isShow;
}
