namespace VelkGame;

/// <summary>A screen about a building, which stands over the city.</summary>
public abstract class CityScreen<TPanel>(string name) : PanelTask<TPanel>(name) where TPanel : Component, ILayout<TPanel>
{
    /// <summary>So long the screen asks the server for nothing else.</summary>
    private const double BetweenRequests = 1;

    private double _lastRequest = double.MinValue;

    protected static CityModel Model => PlayerContext.Instance.cityModel;
    protected static CityData City => PlayerContext.Instance.cityData;

    protected override void OnOpened()
    {
        // A screen that only lies on top leaves the menus alone.
        if (!UIManager.Instance.IsShowMainUI(false)) UIManager.Instance.MainUITask?.HideMenuAndBottom();
        if (IsReturning) Model.RestoreCameraFor(Name);
    }

    /// <summary>Shows the city as it is now, or closes when there is nothing left to decide.</summary>
    public abstract override void Refresh();

    /// <summary>Leads to what is missing.</summary>
    protected static void Jump(Requirement need) => Model.GuideTo(need);

    /// <summary>Lets a button ask the server for something; a double click, or one on its neighbor, asks once.</summary>
    protected void Ask(Button button, Action request)
    {
        button.IgnoresHastyClicks = true;
        button.Clicked.Set(() =>
        {
            double now = App.Current.Clock.UnscaledTime;
            if (now - _lastRequest < BetweenRequests) return;
            _lastRequest = now;
            request();
        });
    }
}
