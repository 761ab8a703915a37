using Common;
using Server;

namespace VelkGame;

// Hires additional builders, and unlocks the one that comes with the VIP level.
public sealed partial class CityModel
{
    /// <summary>Offers to hire a builder, or unlocks the one that comes with the VIP level.</summary>
    public void OnClickUnlockQueue(int id)
    {
        if (Builders.GetQueueItemByID(id) is not { m_Islocked: true } builder) return;

        if (builder.m_Config.Type == CityRules.VipBuilder)
            TryUnlockVipBuilder(builder);
        else
            ConfirmHiringBuilder(builder);
    }

    /// <summary>Unlocks the VIP builder if the player's VIP level includes one.</summary>
    public void TryUnlockQueueItemByVIP()
    {
        bool hasVipBuilder = Player.vipData.PrivilegeCityBuildingSwitch >= 1;
        if (hasVipBuilder && Builders.GetVIPUnlockQueueData() is { m_Islocked: true } builder)
            UnlockVipBuilder(builder);
    }

    /// <summary>Unlocks the VIP builder, or shows the required VIP level.</summary>
    private static void TryUnlockVipBuilder(QueueData builder)
    {
        VipPrivilegeConfig? firstLevelWithBuilder =
            ConfigDataMgr.Instance.VipPrivilegeConfigs.Value?.Values.FirstOrDefault(row => row.PrivilegeCityBuildingSwitch >= 1);
        if (firstLevelWithBuilder == null)
            TipsUtil.OpenTips(Texts.NotOpenYet);
        else if (Player.vipData.m_VIPLevel >= firstLevelWithBuilder.VipLevel)
            UnlockVipBuilder(builder);
        else
            TipsUtil.OpenTips(Localize(Texts.BuilderOfVip, firstLevelWithBuilder.VipLevel));
    }

    private static void ConfirmHiringBuilder(QueueData builder)
    {
        int price = CityUtil.GetFirstIntInt(builder.m_Config.UnlockCost).m_Value;
        string question = Localize(Texts.AskRentBuilder, price, Duration.Short(builder.m_Config.UnlockTime));
        PopUpUtil.Confirm(question, onConfirm: Hire);

        void Hire()
        {
            if (PlayerContext.CheckDiamonds(price)) RequestBuilder(builder, onRefused: ServerMessages.ShowError);
        }
    }

    private static void UnlockVipBuilder(QueueData builder)
    {
        // The VIP level includes this builder, so don't wait for the reply. Servers that have already unlocked the builder refuse
        // the request.
        Unlock(builder, QueueData.Forever);
        RequestBuilder(builder, onRefused: ServerMessages.LogError);
    }

    private static void RequestBuilder(QueueData builder, Action<RESULT> onRefused) =>
        NetworkManager.Instance.Send<SetUnLockBuildingQueueReply>(
            new() { setUnLockBuildingQueue = new() { queueId = builder.m_ID } },
            _ => Unlock(builder, builder.m_Config.UnlockTime),
            onRefused);

    private static void Unlock(QueueData builder, int seconds)
    {
        builder.UnlockItem(seconds);
        EventManager.BrocastT(CityEvents.BuilderChanged, builder);
    }

    private static void OnQueueUnlockFinish(int id)
    {
        if (Builders.GetQueueItemByID(id) is not { } builder) return;

        builder.LockItem();
        EventManager.BrocastT(CityEvents.BuilderChanged, builder);
    }
}
