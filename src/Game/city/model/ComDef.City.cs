namespace VelkGame;

public static partial class ComDef
{
    /// <summary>What a countdown of the city tells: mostly the number of its building.</summary>
    public static class EMCityEventType
    {
        public static readonly Notice<int> IsInEnlarge = new();
        public static readonly Notice<int> ClickBuilding = new();
        public static readonly Notice<int> OnClickEmpty = new();
        public static readonly Notice<int> TouchStart = new();
        public static readonly Notice<int> MoveBuild = new();
        public static readonly Notice<int> UpgradeUI = new();
        public static readonly Notice<int> UpgradeClose = new();
        public static readonly Notice<int> OnBuildFree = new();
        public static readonly Notice<int> OnBuildFinish = new();
        public static readonly Notice<int> OnUpgradeFree = new();
        public static readonly Notice<int> OnUpgradeFinish = new();
        public static readonly Notice<int> OnRemoveFree = new();
        public static readonly Notice<int> OnRemoveFinish = new();
        public static readonly Notice<int> OnIncreaseFinish = new();
        public static readonly Notice<TrainData> OnSingleTrainFinish = new();
        public static readonly Notice<int> OnResearchFree = new();
        public static readonly Notice<ResearchData> OnResearchFinish = new();
        public static readonly Notice<int> OnMarketColdDownFinish = new();
        public static readonly Notice<int> OnQueueUnlockFinish = new();
        public static readonly Notice<int> OnCanCollectResources = new();
        public static readonly Notice<int> OnCollectReosurces = new();
        public static readonly Notice<int> OnCameraTweeningFinish = new();
    }
}
