namespace VelkGame;

public static partial class ComDef
{
    public enum EMCityEventType
    {
        IsInEnlarge = 11000,
        ClickBuilding = 11001,
        OnClickEmpty = 11002,
        TouchStart = 11003,
        MoveBuild = 11004,
        UpgradeUI = 11005,
        UpgradeClose = 11006,
        OnBuildFree = 11007,
        OnBuildFinish = 11008,
        OnUpgradeFree = 11009,
        OnUpgradeFinish = 11010,
        OnRemoveFree = 11011,
        OnRemoveFinish = 11012,
        OnIncreaseFinish = 11013,
        OnSingleTrainFinish = 11014,
        OnResearchFree = 11015,
        OnResearchFinish = 11016,
        OnMarketColdDownFinish = 11017,
        OnQueueUnlockFinish = 11018,
        OnCanCollectResources = 11019,
        OnCollectReosurces = 11020,
        OnCameraTweeningFinish = 11021,
    }
}
