using Server;

namespace VelkGame;

/// <summary>The player's VIP level, its privileges, and the chests of all levels.</summary>
public sealed class VIPDataMgr
{
    /// <summary>The states of a chest.</summary>
    public const int Unlocked = 0, Claimed = 1, Locked = 2;

    public int m_VIPLevel { get; private set; }

    public int m_VIPExp { get; private set; }

    public int m_TopVipLevel { get; private set; }

    /// <summary>Returns the number of items needed to reach the highest VIP level.</summary>
    /// <param name="pointsPerItem">VIP points for each item.</param>
    public int GetItemsToMaxLevel(int pointsPerItem)
    {
        int maxLevelPoints = ConfigDataMgr.Instance.VipPrivilegeConfigs.Value?.Values.LastOrDefault()?.TotalExp ?? 0;
        int missingPoints = Math.Max(maxLevelPoints - m_VIPExp, 0);
        return (int)Math.Ceiling(missingPoints / (double)Math.Max(pointsPerItem, 1));
    }

    public int m_LoginDays { get; private set; }

    /// <summary>Whether the player had already logged in today before the current login.</summary>
    public bool m_IsSameDayLogin { get; private set; }

    /// <summary>Whether the last login raised the VIP level.</summary>
    public bool m_CurrLoginLevelUp { get; private set; }

    /// <summary>The VIP level at the start of the day.</summary>
    public int m_TodayMinLevel { get; private set; }

    /// <summary>
    /// The states of the chests of each VIP level. In each pair, the key is the state of the premium chest, and the value is the
    /// state of the free daily chest.
    /// </summary>
    public Dictionary<int, IntInt> m_VIPChestState { get; } = [];

    public VipPrivilegeConfig m_CurrLevelConfig { get; private set; } = new();

    public int PVEStaminaExtraTop => m_CurrLevelConfig.PVEStaminaExtraTop;
    public int PVEStaminaBuyTime => m_CurrLevelConfig.PVEStaminaBuyTime;
    public int TitanStaminaExtraTop => m_CurrLevelConfig.TitanStaminaExtraTop;
    public int TitanStaminaBuyTime => m_CurrLevelConfig.TitanStaminaBuyTime;
    public int PVPStaminaExtraTop => m_CurrLevelConfig.PVPStaminaExtraTop;
    public int PVPStaminaBuyTime => m_CurrLevelConfig.PVPStaminaBuyTime;
    public int SkillPointsExtraTop => m_CurrLevelConfig.SkillPointsExtraTop;
    public int SkillPointsCDTimeReduce => m_CurrLevelConfig.SkillPointsCDTimeReduce;
    public int PrivilegeCityBuildingSwitch => m_CurrLevelConfig.PrivilegeCityBuildingSwitch;
    public int CityBuildingFreeTime => m_CurrLevelConfig.CityBuildingFreeTime;
    public int TechStudySpeedAdd => m_CurrLevelConfig.TechStudySpeedAdd;
    public int HeroTrainSpeedAdd => m_CurrLevelConfig.HeroDrillSpeedAdd;
    public int SoldierTrainSpeedAdd => m_CurrLevelConfig.SoldierDrillSpeedAdd;
    public int FarmlandOutputAdd => m_CurrLevelConfig.CroplandOutputAdd;
    public int MineOutputAdd => m_CurrLevelConfig.MineOutputAdd;
    public int AllianceTaskAutoFinishSwitch => m_CurrLevelConfig.AllianceTaskAutoFinishSwitch;

    /// <summary>Whether the player can claim a daily chest.</summary>
    public bool m_HasCanGetChest => m_VIPChestState.Any(entry =>
    {
        (int level, IntInt chests) = entry;
        bool isReached = level >= 1 && level <= m_VIPLevel;
        return isReached && chests.m_Value == Unlocked;
    });

    /// <summary>
    /// Updates the VIP level, the points and the chests. The server sends this reply after a login and at the start of a new day.
    /// </summary>
    public void InitVIPInfo(SetVipInfoReply reply)
    {
        SetLevel(reply.vipLevel);
        m_TopVipLevel = ConfigDataMgr.Instance.GetVIPTopLevel();
        m_VIPExp = reply.vipExp;
        m_LoginDays = reply.loginDay;
        m_CurrLoginLevelUp = reply.isLevelup > 0;
        // A negative value stands for the current level.
        m_TodayMinLevel = reply.todayMinLevel < 0 ? m_VIPLevel : reply.todayMinLevel;
        AssembleChestState(reply.vipGift);
        SaveLoginTime();
        EventManager.Brocast(EventNameConstant.EventOnRefreshVIPRedPoint);
    }

    /// <summary>Sets the player's total number of VIP points, and the VIP level.</summary>
    public void AddVIPExp(int totalPoints, int level)
    {
        SetLevel(level);
        m_VIPExp = totalPoints;
    }

    /// <summary>Unlocks the chests of all VIP levels that the player has just reached.</summary>
    public void SetLvUpChestState(int oldLevel, int newLevel)
    {
        for (int level = oldLevel + 1; level <= newLevel; level++)
        {
            if (!m_VIPChestState.TryGetValue(level, out IntInt? chests)) continue;

            // The key is the state of the premium chest, and the value is that of the daily chest.
            if (chests.m_Key == Locked) chests.m_Key = Unlocked;
            if (chests.m_Value == Locked) chests.m_Value = Unlocked;
        }
    }

    /// <summary>Marks a chest as claimed.</summary>
    public void ChangeLevelChestState(int level, bool isFree)
    {
        if (!m_VIPChestState.TryGetValue(level, out IntInt? chests)) return;

        // The key is the state of the premium chest, and the value is that of the free daily chest.
        if (isFree)
            chests.m_Value = Claimed;
        else
            chests.m_Key = Claimed;
    }

    private void SetLevel(int level)
    {
        m_VIPLevel = level;
        VipPrivilegeConfig? config = ConfigDataMgr.Instance.GetVIPLevelConfigByLevel(level);
        if (config != null) m_CurrLevelConfig = config;
    }

    private void AssembleChestState(List<Common.VipGift> claimedChests)
    {
        // In each pair, the key is the state of the premium chest, and the value is that of the daily chest.
        m_VIPChestState.Clear();
        for (int level = 0; level <= m_TopVipLevel; level++)
            m_VIPChestState[level] = new IntInt(Locked, Locked);
        foreach (Common.VipGift chest in claimedChests)
            m_VIPChestState[chest.vipLevel] = new IntInt(chest.isBuy, chest.isReward);

        foreach ((int level, IntInt chests) in m_VIPChestState)
        {
            bool hasPremiumChest = level <= m_VIPLevel;
            if (hasPremiumChest && chests.m_Key == Locked) chests.m_Key = Unlocked;

            // There's no daily chest for levels that the player had already passed at the start of the day.
            bool hasDailyChest = level == m_VIPLevel || (level < m_VIPLevel && level >= m_TodayMinLevel);
            if (hasDailyChest && chests.m_Value == Locked) chests.m_Value = Unlocked;
        }
    }

    /// <summary>Saves the time of this login, and checks whether the previous login was on the same day.</summary>
    private void SaveLoginTime()
    {
        KeyValueStore store = App.Current.Store;
        int lastLogin = store.GetInt(PlayerPrefsKey.VipLogin);
        int now = (int)EngineUtil.GetServerTime();
        m_IsSameDayLogin = TimeUtils.GetDateTimeBySeconds(lastLogin).Date == TimeUtils.GetDateTimeBySeconds(now).Date;
        store.SetInt(PlayerPrefsKey.VipLogin, now);
    }
}
