namespace VelkGame;

/// <summary>
/// A line in the summary of an improvement. It shows either a value before and after the improvement, or a newly unlocked skill
/// or draug slot.
/// </summary>
public sealed class DevelopInfoChanges
{
    public DevelopInfoChanges(EMDevelopInfoChangeType type, float before, float after)
    {
        m_ChangeType = type;
        m_Before = before;
        m_After = after;
    }

    public DevelopInfoChanges(HeroSkillData skill)
    {
        m_ChangeType = EMDevelopInfoChangeType.Skill;
        m_Skill = skill;
    }

    public DevelopInfoChanges(HeroDraugData draug)
    {
        m_ChangeType = EMDevelopInfoChangeType.Draug;
        m_Draug = draug;
    }

    public EMDevelopInfoChangeType m_ChangeType { get; }
    public float m_Before { get; }
    public float m_After { get; }
    public HeroSkillData? m_Skill { get; }
    public HeroDraugData? m_Draug { get; }
}
