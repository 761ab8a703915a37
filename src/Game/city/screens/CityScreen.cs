namespace VelkGame;

/// <summary>Base class for the buildings' screens, which open on top of the city.</summary>
public abstract class CityScreen<TPanel>(string name) : PanelTask<TPanel>(name) where TPanel : Component, ILayout<TPanel>
{
    /// <summary>Minimum time between two requests, in seconds.</summary>
    private const double RequestInterval = 0.5;

    private double _lastRequest = double.MinValue;

    protected static CityModel Model => PlayerContext.Instance.cityModel;
    protected static CityData City => PlayerContext.Instance.cityData;

    protected override void OnOpened()
    {
        // Pop-ups on top of the main screen don't hide its menus.
        if (!UIManager.Instance.IsShowMainUI(bCheckTop: false))
            UIManager.Instance.MainUITask?.HideMenuAndBottom();
        if (IsReturning)
            Model.RestoreCameraForScreen(Name);
    }

    /// <summary>Shows the current state of the city, or closes the screen if there's nothing left to do on it.</summary>
    public abstract override void Refresh();

    /// <summary>Helps the player meet a requirement, for example by selecting the building to upgrade.</summary>
    protected static void GoToRequirement(Requirement requirement) => Model.GuideTo(requirement);

    /// <summary>
    /// Sets up a button that sends a request. After a click, all such buttons of the screen ignore clicks for a moment, so that a
    /// double click doesn't send two requests.
    /// </summary>
    protected void SetUpRequestButton(Button button, Action sendRequest)
    {
        button.IgnoresHastyClicks = true;
        button.Clicked.Set(() =>
        {
            double now = App.Current.Clock.UnscaledTime;
            if (now - _lastRequest < RequestInterval) return;

            _lastRequest = now;
            sendRequest();
        });
    }
}
