using Client;
using Common;
using Server;

namespace VelkGame;

// Levels up skills and draugs, rerolls draugs, and keeps track of the skill points.
public sealed partial class DevelopModel
{
    private TimeEvent? _skillPointCountdown;

    public void HeroSkillLevelUp(int heroUid, int skillId)
    {
        if (Owned.m_SkillPoint < 1)
        {
            ConfirmSkillPointPurchase();
            return;
        }

        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        if (hero.GetSkillData(skillId) is { } skill)
        {
            if (skill.m_Level >= skill.m_TopLevel)
            {
                TipsUtil.OpenTips(Texts.SkillAtTopLevel);
                return;
            }
            if (!CheckCanPay(skill.m_LevelUpCost)) return;
        }

        // Send the request even if the hero doesn't have the skill. In that case, the server refuses it.
        var request = new SetHeroSkillUp { heroId = heroUid, mSkillId = skillId };
        Send<SetHeroSkillUpReply>(new() { setHeroSkillUp = request }, reply => UpdateSkillLevel(heroUid, skillId, reply));
    }

    private void UpdateSkillLevel(int heroUid, int skillId, SetHeroSkillUpReply reply)
    {
        if (Owned.GetHero(heroUid, out HeroDevelopData? hero)) hero.GetSkillData(skillId)?.SkillSetLevel(reply.skillLevel);

        Owned.m_SkillPoint = reply.skillPoints;
        // If the reply doesn't contain the time until the next skill point, keep the countdown that's already running.
        if (reply.skillPointsCd > 0 || _skillPointCountdown == null) ScheduleNextSkillPoint(reply.skillPointsCd);
        EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
    }

    /// <summary>
    /// Requests the number of skill points, the time until the next one, and how often the player has bought skill points and
    /// rerolled draugs today.
    /// </summary>
    public void GetSKillPoint() => NetworkManager.Instance.Send<GetHeroSkillCdInfoReply>(
        new ClientMessage { getHeroSkillCdInfo = new() }, UpdateSkillPoints, ServerMessages.LogError);

    private void UpdateSkillPoints(GetHeroSkillCdInfoReply reply)
    {
        Owned.m_SkillPointBuyTime = reply.skillPointBuyNum;
        Owned.DraugRinseTime = reply.rinseNum;
        Owned.m_SkillPoint = reply.skillPoints;
        ScheduleNextSkillPoint(reply.skillPointsCd);
        EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
    }

    public void BuySkillPoint() => NetworkManager.Instance.Send<BuySkillPointReply>(
        new ClientMessage { buySkillPoint = new() { userId = PlayerContext.UserBase.UserID } },
        reply =>
        {
            Owned.m_SkillPoint = reply.skillPoint;
            Owned.m_SkillPointBuyTime++;
            EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
        });

    /// <param name="items">How many of each item to use, by the item's instance ID.</param>
    public void AddDraugExp(int heroUid, int index, Dictionary<int, int> items)
    {
        var request = new SetHeroDraugUp { heroId = heroUid, gridId = index };
        foreach (Item item in Player.GetSelectedItems(items))
            request.itemList.Add(new() { instanceId = item.instanceId, count = item.count });

        Send<SetHeroDraugUpReply>(
            new() { setHeroDraugUp = request }, reply => AddExpToDraug(heroUid, index, reply), ComDef.DraugLvUpUITask);
    }

    private static void AddExpToDraug(int heroUid, int index, SetHeroDraugUpReply reply)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        HeroDraugData? draug = hero.GetDraugData(index);
        if (draug == null) return;

        draug.AddExp(reply.draugLevel, reply.draugExp);
        TipsUtil.OpenTips(draug.m_Level > draug.m_OldLevel ? Texts.LevelUp : Texts.ExperienceGained);
        UIManager.Instance.CloseUI(ComDef.DraugLvUpUITask);
    }

    /// <summary>Requests a new draug for a slot. The player can then decide whether to keep it.</summary>
    public void DraugRinse(int heroUid, int index, Action? onFailure = null)
    {
        var request = new ClientMessage { setHeroDraugRinse = new() { heroId = heroUid, gridId = index } };
        NetworkManager.Instance.Send<SetHeroDraugRinseReply>(request, HandleRerollReply, HandleFailure);

        static void HandleRerollReply(SetHeroDraugRinseReply reply)
        {
            Owned.DraugRinseTime = reply.rinseNum;
            EventManager.BrocastT(DevelopEvents.DraugOffered, reply.draug ?? new());
        }

        void HandleFailure(RESULT result)
        {
            ServerMessages.LogError(result);
            onFailure?.Invoke();
        }
    }

    /// <summary>Puts a new draug into a hero's slot, where it replaces the old one.</summary>
    public void ReplaceDraug(int heroUid, int index, RoleDraugListConfig config, int draugId)
    {
        var request = new SetHeroDraugRinseSave { draugId = draugId };
        Send<SetHeroDraugRinseSaveReply>(
            new() { setHeroDraugRinseSave = request }, _ => PutNewDraugInSlot(heroUid, index, config), ComDef.DraugRinseUITask);
    }

    private static void PutNewDraugInSlot(int heroUid, int index, RoleDraugListConfig config)
    {
        if (!Owned.GetHero(heroUid, out HeroDevelopData? hero)) return;

        HeroDraugData? slot = hero.GetDraugData(index);
        if (slot == null) return;

        Develop.UI_DraugRinsePanel.DeletePendingDraug();
        slot.UpdateDraugInfo(config);
        EventManager.BrocastT(DevelopEvents.DraugAccepted, slot);
    }

    /// <summary>Starts the countdown to the next skill point, unless the player already has the maximum number.</summary>
    /// <param name="seconds">Seconds until the next skill point; 0 to wait for the full regeneration time.</param>
    private void ScheduleNextSkillPoint(int seconds)
    {
        if (_skillPointCountdown != null) TimeEventManager.Instance.RemoveEvent(_skillPointCountdown.m_Key);
        _skillPointCountdown = null;
        if (Owned.m_SkillPoint >= Owned.m_SkillPointTotal) return;

        int secondsLeft = Owned.m_SkillPointCD;
        // Some servers report the seconds until all skill points have regenerated. The remainder of the division is the time
        // until the next point.
        if (seconds > 0) secondsLeft = (seconds - 1) % Owned.m_SkillPointCD + 1;
        Owned.m_NextSkillPointTime = EngineUtil.GetServerTime() + secondsLeft;
        _skillPointCountdown = TimeEventManager.Instance.CreateTimeEvent(secondsLeft);
        _skillPointCountdown.AddAction(timePoint: 0, OnSkillPointRegenerated);
    }

    private void OnSkillPointRegenerated()
    {
        // If the computer has been asleep, the countdown ends late.
        int secondsLate = (int)(EngineUtil.GetServerTime() - Owned.m_NextSkillPointTime);
        bool areMorePointsDue = secondsLate >= Owned.m_SkillPointCD;
        if (areMorePointsDue) GetSKillPoint();

        // The player may have reached the maximum in the meantime by buying skill points.
        if (Owned.m_SkillPoint < Owned.m_SkillPointTotal) Owned.m_SkillPoint++;
        ScheduleNextSkillPoint(Owned.m_SkillPointCD - secondsLate % Owned.m_SkillPointCD);
        EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
    }

    private void ConfirmSkillPointPurchase() => PopUpUtil.Confirm(
        Localize(Texts.AskBuySkillPoints, ProgressionRules.GetSkillPointPrice(Config, Owned.m_SkillPointBuyTime + 1)),
        BuySkillPoint,
        // A skill point may regenerate while the pop-up is open.
        dependsOn: () => (Owned.m_SkillPointBuyTime, Owned.m_SkillPoint > 0));
}
