namespace VelkGame;

/// <summary>Gives the city's scene to the city's model, and hides it while a screen or a fight covers it.</summary>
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

    /// <summary>The city's scene; null while there is none.</summary>
    public static ConstructionController? Instance { get; private set; }

    /// <summary>The city can be shown: all of it is drawn.</summary>
    public bool Ready => _scene.Ready;

    public CityView m_CityView { get; }
    public BuildCameraController m_CameraCtrl { get; }

    /// <summary>The last empty plot that was tapped, of those that keep their own click action.</summary>
    public ConstructableAreaData? m_currFocusArea { get; private set; }

    public void FocusOnArea(ConstructableAreaData plot) => m_currFocusArea = plot;

    /// <summary>A screen that covers the city hides it: it is neither drawn then nor touched.</summary>
    public void ShowOrHideCity(bool isShow) => _scene.Visible = isShow;
}
