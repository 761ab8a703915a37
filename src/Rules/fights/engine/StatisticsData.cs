namespace VelkGame;

/// <summary>Damage dealt, damage taken and healing of one fighter, with the totals of its side.</summary>
public sealed class StatisticsData(Role role)
{
    public Role.Camp camp => role.camp;
    public int m_Uid => role.data.Uid;
    public int roleId => role.data.RoleId;
    public bool isMvp { get; internal set; }

    public float hurt { get; internal set; }
    public float bear { get; internal set; }
    public float cure { get; internal set; }

    public float allHurtValue { get; private set; }
    public float allBearValue { get; private set; }
    public float allCureValue { get; private set; }

    public float GetHurtRatio => allHurtValue > 0 ? hurt / allHurtValue : 0;
    public float GetBearRatio => allBearValue > 0 ? bear / allBearValue : 0;
    public float GetCureRatio => allCureValue > 0 ? cure / allCureValue : 0;
    public float GetAllRatio => GetHurtRatio + GetBearRatio + GetCureRatio;

    /// <summary>
    /// Calculates the totals of a side and selects its most valuable fighter. If several are equally valuable, the first one is
    /// selected.
    /// </summary>
    internal static void CalculateTotalsAndMvp(IReadOnlyList<StatisticsData> side)
    {
        float allHurt = side.Sum(row => row.hurt);
        float allBear = side.Sum(row => row.bear);
        float allCure = side.Sum(row => row.cure);
        foreach (StatisticsData row in side)
        {
            row.allHurtValue = allHurt;
            row.allBearValue = allBear;
            row.allCureValue = allCure;
            row.isMvp = false;
        }

        StatisticsData? best = side.MaxBy(row => row.GetAllRatio);
        if (best is not null) best.isMvp = true;
    }
}
