using Server;

namespace VelkGame;

// Additional builders, who can be hired or come with the VIP level.
public sealed partial class CityModel
{
    /// <summary>Offers to hire a builder, or unlocks the one that comes with the VIP level.</summary>
    public void OnClickUnlockQueue(int id)
    {
        if (Builders.GetQueueItemByID(id) is not { m_Islocked: true } builder) return;
        if (builder.m_Config.Type == CityRules.VipBuilder)
        {
            int? level = ConfigDataMgr.Instance.VipPrivilegeConfigs.Value?.Values
                .FirstOrDefault(row => row.PrivilegeCityBuildingSwitch >= 1)?.VipLevel;
            if (Player.vipData.m_VIPLevel >= level) Unlock(builder);
            else TipsUtil.OpenTips(level == null ? Texts.NotOpenYet : Localize(Texts.BuilderOfVip, level));
            return;
        }
        int cost = CityUtil.GetFirstIntInt(builder.m_Config.UnlockCost).m_Value;
        string question = Localize(Texts.AskRentBuilder, cost, Duration.Short(builder.m_Config.UnlockTime));
        PopUpUtil.Confirm(question, () =>
        {
            if (PlayerContext.CheckDiamonds(cost)) Unlock(builder);
        });
    }

    /// <summary>Unlocks the builder that comes with the VIP level, if the player has reached it.</summary>
    public void TryUnlockQueueItemByVIP()
    {
        if (Player.vipData.PrivilegeCityBuildingSwitch >= 1 && Builders.GetVIPUnlockQueueData() is { m_Islocked: true } builder)
            Unlock(builder);
    }

    private static void Unlock(QueueData builder) => Send<SetUnLockBuildingQueueReply>(
        new() { setUnLockBuildingQueue = new() { queueId = builder.m_ID } },
        reply =>
        {
            builder.UnlockItem(builder.m_Config.UnlockTime);
            EventManager.BrocastT(CityEvents.BuilderChanged, builder);
        });

    private static void OnQueueUnlockFinish(int id)
    {
        if (Builders.GetQueueItemByID(id) is not { } builder) return;
        builder.LockItem();
        EventManager.BrocastT(CityEvents.BuilderChanged, builder);
    }
}
