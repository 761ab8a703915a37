namespace VelkGame;

/// <summary>Extensions of <see cref="SoldierDevelopData"/> that depend on what the player owns.</summary>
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

        /// <summary>Whether the soldier has a notification badge: it's in a team and can get a star.</summary>
        public bool NeedPointState =>
            soldier.m_FormationList.Count > 0
            && PlayerContext.UserBase.Level >= ConfigDataMgr.Instance.GetFunctionUnlockLevel(
                ProgressionRules.SoldierStarsFunction)
            && soldier.m_Stars < soldier.m_TopStars && soldier.SameSoldierEnough;

        /// <summary>
        /// Returns 0 if a star can be added, -1 if the soldier has all stars, -2 if there are too few soldiers of the same kind,
        /// and -3 if the player can't pay.
        /// </summary>
        public int SoldierCanUpStar()
        {
            (int code, string reason) =
                soldier.m_Stars >= soldier.m_TopStars ? (-1, "已满星")
                : !soldier.SameSoldierEnough ? (-2, "相同士兵数量不足")
                : !soldier.ConsumeEnough ? (-3, "消耗资源不足")
                : (0, "");
            if (code != 0) Debug.LogError(reason);
            return code;
        }

        public void InitFormationList() => soldier.m_FormationList = Owned.GetSoldierFormationList(soldier.m_Uid);
    }
}
