/*
 * Offers a reward that is locked by a cooldown. Each level change reloads the cooldown length and
 * reward items from the level's table row, while StartColdDown runs the countdown that decides
 * which button is shown.
 */
namespace VelkGame;

/// <summary>The skald's stage. Players who listen to a whole song get a reward, followed by a cooldown.</summary>
public sealed class AdvBuildingData : BuildingData
{
    /// <summary>
    /// A countdown that has reached 0 counts as none, so an expired event needn't be cleared.
    /// </summary>
    public EMAdvColdDownState m_ColdDownState =>
        m_ColdDownTimeEvent is { m_Time: > 0 } ? EMAdvColdDownState.InColdDown : EMAdvColdDownState.CanWatch;

    /// <summary>Item IDs of the possible rewards.</summary>
    public List<int> m_RewardList { get; private set; } = [];

    /// <summary>Cooldown after a reward, in seconds.</summary>
    public int m_ColdDownTime { get; private set; }

    public TimeEvent? m_ColdDownTimeEvent { get; private set; }

    public override List<FunctionBtnData> GetFunctionBtnData() =>
    [
        .. base.GetFunctionBtnData(),
        new(m_ColdDownState == EMAdvColdDownState.CanWatch ? EMFunctionBtnType.WatchAdv : EMFunctionBtnType.InAdvColdDown),
    ];

    public void StartColdDown(int rest)
    {
        // Drops the previous countdown, so that a restart doesn't leave two running.
        if (m_ColdDownTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_ColdDownTimeEvent.m_Key);
        m_ColdDownTimeEvent = TimeEventManager.Instance.CreateTimeEvent(rest);
    }

    protected override void OnLevelUpdate()
    {
        // Must come first, because it loads the m_CurrLevelConfig that is read below.
        base.OnLevelUpdate();
        m_RewardList = [];
        // Without an effect, the reward list stays empty and m_ColdDownTime keeps its previous
        // value.
        if (CityUtil.GetIntIntInt(m_CurrLevelConfig?.Efficacy) is not [var effect, ..]) return;

        m_ColdDownTime = effect.m_Key1;
        int rewardTable = effect.m_Key2;
        foreach (CommonItemOutputConfig reward in ConfigDataMgr.Instance.GetCommonItemOutputListByID(rewardTable).Values)
        {
            bool isMainReward = reward.IsMain == 1;
            if (isMainReward && CityUtil.GetIntIntInt(reward.ItemNumber) is [{ m_Key1: var itemId }, ..])
                m_RewardList.Add(itemId);
        }
    }
}
