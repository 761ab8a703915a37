/*
 * Holds the shared event objects through which the city announces changes, each created once and
 * then only raised or listened to, with a type argument that fixes what listeners receive: mostly
 * an int, but the TrainData or ResearchData itself when a training or research finishes.
 */
namespace VelkGame;

public static partial class ComDef
{
    /// <summary>City events. Most of them pass a building's ID.</summary>
    public static class EMCityEventType
    {
        public static readonly GameEvent<int> IsInEnlarge = new();
        public static readonly GameEvent<int> ClickBuilding = new();
        public static readonly GameEvent<int> OnClickEmpty = new();
        public static readonly GameEvent<int> TouchStart = new();
        public static readonly GameEvent<int> MoveBuild = new();
        public static readonly GameEvent<int> UpgradeUI = new();
        public static readonly GameEvent<int> UpgradeClose = new();
        public static readonly GameEvent<int> OnBuildFree = new();
        public static readonly GameEvent<int> OnBuildFinish = new();
        public static readonly GameEvent<int> OnUpgradeFree = new();
        public static readonly GameEvent<int> OnUpgradeFinish = new();
        public static readonly GameEvent<int> OnRemoveFree = new();
        public static readonly GameEvent<int> OnRemoveFinish = new();
        public static readonly GameEvent<int> OnIncreaseFinish = new();
        public static readonly GameEvent<TrainData> OnSingleTrainFinish = new();
        public static readonly GameEvent<int> OnResearchFree = new();
        public static readonly GameEvent<ResearchData> OnResearchFinish = new();
        /// <summary>
        /// MarketData.SetColdDown attaches this to its countdown at 0 seconds left, with the
        /// market's m_InstanceID as the argument.
        /// </summary>
        public static readonly GameEvent<int> OnMarketColdDownFinish = new();
        /// <summary>
        /// The int is the m_ID of the builder whose hire ends, not a building's ID, so listeners
        /// have to look it up with GetQueueItemByID.
        /// </summary>
        public static readonly GameEvent<int> OnQueueUnlockFinish = new();
        public static readonly GameEvent<int> OnCanCollectResources = new();
        public static readonly GameEvent<int> OnCollectReosurces = new();
        public static readonly GameEvent<int> OnCameraTweeningFinish = new();
    }
}
