/*
 * Keeps the technology in progress and its countdown as a pair: StartResearch sets both and
 * ResearchFinish clears both, so Work can rely on the countdown whenever there's a technology. The
 * countdown raises OnResearchFinish at its end, but the level doesn't rise until ResearchFinish is
 * called. Work wraps the same state in a TimedJob for display and pricing.
 */
namespace VelkGame;

/// <summary>The academy, which researches one technology at a time.</summary>
public sealed class ResearchInstituteData : BuildingData
{
    public EMTrainingState m_CurrResearchState => m_CurrResearchData == null ? EMTrainingState.Other : EMTrainingState.InTraining;

    /// <summary>The technology that's being researched; null if there's none.</summary>
    public ResearchData? m_CurrResearchData { get; private set; }

    public TimeEvent? m_ResearchTimeEvent { get; private set; }

    /// <summary>Total duration of the current research, in seconds.</summary>
    public int m_ResearchTotalTime { get; private set; }

    public int m_ResearchRestTime => m_ResearchTimeEvent?.m_Time ?? 0;

    public override TimedJob? Work
    {
        get
        {
            if (m_CurrResearchData is not { } research) return null;

            return new TimedJob(
                EMPropSpeedupType.Researching, Location: this, research.m_Name, m_ResearchTotalTime, FreeTime: 0,
                m_ResearchTimeEvent!, PriceAt: GetPrice);

            // Uses the captured technology, so a job that's still held after the research ends
            // keeps its own price.
            int GetPrice(int secondsLeft) => ConfigDataMgr.Instance.GetResearchSpeedupNeeds(research.m_ID, secondsLeft);
        }
    }

    public override List<FunctionBtnData> GetFunctionBtnData()
    {
        List<FunctionBtnData> buttons = base.GetFunctionBtnData();
        // In any other building state, the base class's buttons are returned unchanged, without
        // the research button.
        if (m_BuildingBuildState != EMBuildingBuildState.Normal) return buttons;

        if (m_CurrResearchData != null)
        {
            ReplaceUpgradeButtonWithSpeedUps(
                buttons, EMFunctionBtnType.ResearchSpeedupByCoin, EMFunctionBtnType.ResearchSpeedupByItem);
        }
        buttons.Add(new(EMFunctionBtnType.Research));
        return buttons;
    }

    public void StartResearch(ResearchData research, int total, int rest)
    {
        StopCountdown();
        m_CurrResearchData = research;
        m_ResearchTotalTime = total;
        // The countdown starts with at least one second: a rest of 0 or -5 becomes 1.
        m_ResearchTimeEvent = TimeEventManager.Instance.CreateTimeEvent(Math.Max(rest, 1));
        m_ResearchTimeEvent.AddAction(0, ComDef.EMCityEventType.OnResearchFinish, research);
    }

    public void ResearchFinish(ResearchData research)
    {
        StopCountdown();
        m_CurrResearchData = null;
        // Each call adds a level, so call this once per finished research.
        research.m_Level++;
    }

    /// <summary>Shortens the research, or extends it if the number is negative.</summary>
    public void SpeedUpResearch(int seconds) => m_ResearchTimeEvent?.UpdateTime(seconds);

    /// <summary>Finds the next level that unlocks technologies, and returns their names and icons.</summary>
    public List<StringString> GetNearestUnlockResearch(out int lv) => FindNextUnlocks(
        ConfigDataMgr.Instance.GetUnlockAcademyByLevel,
        row => new StringString(ConfigDataMgr.Instance.GetLanguageSetting(row.Name), row.Icon), out lv);

    private void StopCountdown()
    {
        // Clearing the field alone would leave the old countdown registered with the manager.
        if (m_ResearchTimeEvent != null) TimeEventManager.Instance.RemoveEvent(m_ResearchTimeEvent.m_Key);
        m_ResearchTimeEvent = null;
    }
}
