namespace VelkGame;

/// <summary>A map that the player moves to from the city. Its screen implements this.</summary>
public interface IMapScreen
{
    /// <summary>The map shows all of itself, not the inside of a chapter.</summary>
    bool ShowsOverview { get; }

    /// <summary>Leads from inside a chapter back to the whole map.</summary>
    void ShowOverview();
}

// The ways between the city, the campaign map and the daily trials.
public sealed partial class MainUITask
{
    public bool isInCity { get; private set; } = true;
    public IMapScreen? Map => null;
    public void EventOnPveBtnClick() => OpenScreen(ComDef.PVEUITask);
    public void EventOnDailyCopy() => OpenScreen(ComDef.DailyCopyUITask);
    public void EventOnCityBtnClick() { }
    private void EventOnPveMap() { }
    private void EventOnBoss() { }
    private void OpenClouds() => GameSceneMgr.CloudOut(null);
}
