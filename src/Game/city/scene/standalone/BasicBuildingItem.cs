namespace VelkGame;

/// <summary>
/// A building without a title. Use it or a derived class in scenes that control their buildings themselves. The player's city
/// uses <see cref="BuildingItem"/>, which follows the city's data.
/// </summary>
public class BasicBuildingItem : BuildingOnPlot
{
    public BasicBuildingItem(BuildingData building, AreaItem area)
        : base(building, area) => Sprite.Show(Pictures.Get(Facade));

    /// <summary>
    /// Handles a tap. If the building is locked, unlocks it or tells the player which castle level it requires.
    /// </summary>
    /// <returns>Whether the building was already unlocked, so that its functions can be shown.</returns>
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
        Sprite.Show(Pictures.Get("scaffold"));
        SetWorkEffectRunning(true);
    }

    public void StopBuildingAnim()
    {
        Sprite.Show(Pictures.Get(Facade));
        SetWorkEffectRunning(false);
    }

    public void BuildFinishAnim() => PlayEffect(ComDef.FX_UpgradeFinish, WorkEffectOffset);
}
