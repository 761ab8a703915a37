namespace VelkGame;

/// <summary>The client's half of <see cref="SoldierDevelopData"/>: what the player has for a soldier.</summary>
public static class SoldierDevelopDataClient
{
    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;

    extension(SoldierDevelopData soldier)
    {
        public int SameSoldierNum => soldier.SameSoldierList.Count;
        public List<SoldierDevelopData> SameSoldierList => Owned.GetSameSoldierList(soldier.m_Uid, soldier.m_SoldierID);
        public bool SameSoldierEnough => soldier.SameSoldierNum >= soldier.StarUpSameSoldierNeeds;

        public bool ConsumeEnough => CityUtil.GetIntInt(soldier.StarUpConsume)
            .TrueForAll(cost => PlayerContext.Instance.GetCurrencyNumById(cost.m_Key) >= cost.m_Value);

        /// <summary>Whether the soldier shows a red point: it stands in a team and can get a star.</summary>
        public bool NeedPointState =>
            soldier.m_FormationList.Count > 0
            && PlayerContext.UserBase.Level >= ConfigDataMgr.Instance.GetFunctionUnlockLevel(
                ProgressionRules.SoldierStarsFunction)
            && soldier.m_Stars < soldier.m_TopStars && soldier.SameSoldierEnough;

        /// <summary>0 if a star can be added, -1 at full stars, -2 with too few of its kind, -3 with too little to pay.</summary>
        public int SoldierCanUpStar()
        {
            (int code, string refusal) =
                soldier.m_Stars >= soldier.m_TopStars ? (-1, "已满星")
                : !soldier.SameSoldierEnough ? (-2, "相同士兵数量不足")
                : !soldier.ConsumeEnough ? (-3, "消耗资源不足")
                : (0, "");
            if (code != 0) Debug.LogError(refusal);
            return code;
        }

        public void InitFormationList() => soldier.m_FormationList = Owned.GetSoldierFormationList(soldier.m_Uid);
    }
}
