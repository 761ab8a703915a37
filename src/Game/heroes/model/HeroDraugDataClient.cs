namespace VelkGame;

/// <summary>Extensions of <see cref="HeroDraugData"/> that describe a draug's bonus.</summary>
public static class HeroDraugDataClient
{
    extension(HeroDraugData draug)
    {
        /// <summary>Name and formatted value of the draug's main bonus.</summary>
        public StringString m_DraugPorpStr => draug.m_LevelPropList.Count == 0
            ? new("", "")
            : DevelopDataMgr.GetPropText(draug.m_LevelPropList[0]);

        /// <summary>Returns the name of the draug's main bonus, and how much it increases between two levels.</summary>
        public StringString GetGain(int oldLevel, int newLevel)
        {
            IntIntFloat then = GetBonus(draug, oldLevel), now = GetBonus(draug, newLevel);
            StringString gain = DevelopDataMgr.GetPropText(new(now.m_Key1, now.m_Key2, now.m_Value - then.m_Value));
            return new(gain.m_Key, "+" + gain.m_Value);
        }
    }

    private static IntIntFloat GetBonus(HeroDraugData draug, int level) => CityUtil.GetFirstIntIntFloat(
        ConfigDataMgr.Instance.GetDraugLevelConfigByIDLevel(draug.m_DraugID, level)?.Attribute);
}
