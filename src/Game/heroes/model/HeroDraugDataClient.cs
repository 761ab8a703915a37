namespace VelkGame;

/// <summary>Extensions of <see cref="HeroDraugData"/> that describe a draug's bonus.</summary>
public static class HeroDraugDataClient
{
    extension(HeroDraugData draug)
    {
        /// <summary>Name and formatted value of the draug's main bonus.</summary>
        public StringString m_DraugPorpStr => draug.m_LevelPropList.Count == 0
            ? new("", "")
            : DevelopDataMgr.DescribeBonus(draug.m_LevelPropList[0]);

        /// <summary>Returns the name of the draug's main bonus, and how much it increases between two levels.</summary>
        public StringString GetBonusGain(int oldLevel, int newLevel)
        {
            IntIntFloat oldBonus = GetDraugBonus(draug, oldLevel);
            IntIntFloat newBonus = GetDraugBonus(draug, newLevel);
            float increase = newBonus.m_Value - oldBonus.m_Value;
            StringString gain = DevelopDataMgr.DescribeBonus(new(newBonus.m_Key1, newBonus.m_Key2, increase));
            return new(gain.m_Key, "+" + gain.m_Value);
        }
    }

    private static IntIntFloat GetDraugBonus(HeroDraugData draug, int level) => CityUtil.GetFirstIntIntFloat(
        ConfigDataMgr.Instance.GetDraugLevelConfigByIDLevel(draug.m_DraugID, level)?.Attribute);
}
