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

        /// <summary>
        /// Whether to show a notification badge on the soldier. Only soldiers in a team get one, and only if the player can add a
        /// star.
        /// </summary>
        public bool NeedPointState
        {
            get
            {
                if (soldier.m_FormationList.Count == 0) return false;

                int unlockLevel = ConfigDataMgr.Instance.GetFunctionUnlockLevel(ProgressionRules.SoldierStarsFunction);
                return PlayerContext.UserBase.Level >= unlockLevel
                    && soldier.m_Stars < soldier.m_TopStars
                    && soldier.SameSoldierEnough;
            }
        }

        /// <summary>
        /// Returns 0 if a star can be added, -1 if the soldier has all stars, -2 if there are too few soldiers of the same kind,
        /// and -3 if the player can't afford the star.
        /// </summary>
        public int SoldierCanUpStar()
        {
            if (soldier.m_Stars >= soldier.m_TopStars) return LogRefusal(-1, "已满星");
            if (!soldier.SameSoldierEnough) return LogRefusal(-2, "相同士兵数量不足");
            if (!soldier.ConsumeEnough) return LogRefusal(-3, "消耗资源不足");
            return 0;

            static int LogRefusal(int code, string reason)
            {
                Debug.LogError(reason);
                return code;
            }
        }

        public void InitFormationList() => soldier.m_FormationList = Owned.GetSoldierFormationList(soldier.m_Uid);
    }
}
