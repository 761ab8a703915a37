namespace VelkGame;

/// <summary>
/// A building without a title that shows what it is told to. Use it, or derive a kind from it, where a scene drives its
/// buildings itself; the player's city uses <see cref="BuildingItem"/>, which follows the city's data.
/// </summary>
public class BasicBuildingItem : BuildingOnPlot
{
    public BasicBuildingItem(BuildingData building, AreaItem area)
        : base(building, area) => Thing.Show(Pictures.Get(Facade));

    /// <summary>Answers a tap: tells what a locked building waits for, and opens one that has waited for the tap.</summary>
    /// <returns>The building was open already, so its functions can be offered.</returns>
    public virtual bool ShowFunctionButton()
    {
        EMBuildingLockState state = m_Data.m_BuildingLockState;
        if (state == EMBuildingLockState.NeedUnlock)
            m_Data.SetLockState(EMBuildingLockState.Unlocked);
        else if (state != EMBuildingLockState.Unlocked)
            TipsUtil.OpenTips(Localize(Texts.BuildingOpensAtCastleLevel, m_Data.m_UnlockLevel, m_Data.m_BuildingName));
        return state == EMBuildingLockState.Unlocked;
    }

    public void BuildingAnim()
    {
        Thing.Show(Pictures.Get("scaffold"));
        UpdateWorkEffect(true);
    }

    public void StopBuildingAnim()
    {
        Thing.Show(Pictures.Get(Facade));
        UpdateWorkEffect(false);
    }

    public void BuildFinishAnim() => Play(ComDef.FX_UpgradeFinish, WorkPlace);
}
