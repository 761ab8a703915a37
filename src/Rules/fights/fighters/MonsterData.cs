namespace VelkGame;

/// <summary>A monster, or a hero of an arena opponent.</summary>
public sealed class MonsterData(FightModelBase fight, FighterData data) : Role(fight, data, Camp.Black)
{
    private bool _isRecovering;

    public int Wave => data.Wave;
    public IReadOnlyList<int> strikeList => data.StrikeColumns;

    /// <summary>The skill of the current attack.</summary>
    public SkillKind? CurrentSkill => atkType == EMAtkType.Skill ? ActiveSkill : NormalAttack;

    public float GetActionTime => CurrentSkill?.ActionTime ?? 0;
    public float GetStartTime => CurrentSkill?.StartTime ?? 0;
    public float GetAtkTime => GetActionTime + GetStartTime + (CurrentSkill?.FlightTime ?? 0);

    public bool isSrtike(int column) => strikeList.Contains(column);

    protected override void StartRecover()
    {
        if (_isRecovering) return;

        _isRecovering = true;
        Fight.Clock.After(data.DieTime + 0.35f + 0.5f, FinishRevival);
    }

    /// <summary>Revives the monster after its death animation, or lets it die if it has lost the buff for its revival.</summary>
    private void FinishRevival()
    {
        _isRecovering = false;
        if (rebornTag)
        {
            Recover();
            Fight.View?.Recover(this);
        }
        else
        {
            currHp = 0;
            Fight.HandleMonsterDeath(this);
        }
    }
}
