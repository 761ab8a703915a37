using Client;
using Common;
using Server;

namespace VelkGame;

// Skills, skill points and draugs of heroes.
public sealed partial class DevelopModel
{
    private IDisposable? _nextSkillPoint;

    public void HeroSkillLevelUp(int heroUid, int skillId)
    {
        if (Owned.m_SkillPoint < 1)
        {
            OfferSkillPoints();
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
        Send<SetHeroSkillUpReply>(new() { setHeroSkillUp = new() { heroId = heroUid, mSkillId = skillId } }, reply =>
        {
            if (Owned.GetHero(heroUid, out HeroDevelopData? held)) held.GetSkillData(skillId)?.SkillSetLevel(reply.skillLevel);
            Owned.m_SkillPoint = reply.skillPoints;
            if (reply.skillPointsCd > 0 || _nextSkillPoint == null) ScheduleSkillPoint(reply.skillPointsCd);
            EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
        });
    }

    /// <summary>Requests the number of skill points, the time until the next one, and today's purchases.</summary>
    public void GetSKillPoint() =>
        NetworkManager.Instance.Send<GetHeroSkillCdInfoReply>(new ClientMessage { getHeroSkillCdInfo = new() }, reply =>
        {
            Owned.m_SkillPointBuyTime = reply.skillPointBuyNum;
            Owned.DraugRinseTime = reply.rinseNum;
            Owned.m_SkillPoint = reply.skillPoints;
            ScheduleSkillPoint(reply.skillPointsCd);
            EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
        }, ServerMessages.LogError);

    public void BuySkillPoint() => NetworkManager.Instance.Send<BuySkillPointReply>(
        new ClientMessage { buySkillPoint = new() { userId = PlayerContext.UserBase.UserID } },
        reply =>
        {
            Owned.m_SkillPoint = reply.skillPoint;
            Owned.m_SkillPointBuyTime++;
            EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
        });

    /// <param name="items">Counts by instance ID.</param>
    public void AddDraugExp(int heroUid, int index, Dictionary<int, int> items)
    {
        var request = new SetHeroDraugUp { heroId = heroUid, gridId = index };
        request.itemList.AddRange(
            Player.GetSelectedItems(items).Select(item => new Item { instanceId = item.instanceId, count = item.count }));
        Send<SetHeroDraugUpReply>(
            new() { setHeroDraugUp = request },
            reply =>
            {
                if (!Owned.GetHero(heroUid, out HeroDevelopData? hero) || hero.GetDraugData(index) is not { } draug) return;
                draug.AddExp(reply.draugLevel, reply.draugExp);
                TipsUtil.OpenTips(draug.m_Level > draug.m_OldLevel ? Texts.LevelUp : Texts.ExperienceGained);
                UIManager.Instance.CloseUI(ComDef.DraugLvUpUITask);
            },
            ComDef.DraugLvUpUITask);
    }

    /// <summary>Requests a new draug for a slot. The player can then decide whether to keep it.</summary>
    public void DraugRinse(int heroUid, int index, Action? onFailure = null) =>
        NetworkManager.Instance.Send<SetHeroDraugRinseReply>(
            new ClientMessage { setHeroDraugRinse = new() { heroId = heroUid, gridId = index } },
            reply =>
            {
                Owned.DraugRinseTime = reply.rinseNum;
                EventManager.BrocastT(DevelopEvents.DraugOffered, reply.draug ?? new());
            },
            result =>
            {
                ServerMessages.LogError(result);
                onFailure?.Invoke();
            });

    /// <summary>Puts the new draug into its slot.</summary>
    public void ReplaceDraug(int heroUid, int index, RoleDraugListConfig config, int draugId) => Send<SetHeroDraugRinseSaveReply>(
        new() { setHeroDraugRinseSave = new() { draugId = draugId } }, _ =>
        {
            if (!Owned.GetHero(heroUid, out HeroDevelopData? hero) || hero.GetDraugData(index) is not { } draug) return;
            draug.UpdateDraugInfo(config);
            EventManager.BrocastT(DevelopEvents.DraugAccepted, draug);
        }, ComDef.DraugRinseUITask);

    /// <summary>Schedules the next skill point, and then the one after that, until there are enough.</summary>
    /// <param name="serverSeconds">Seconds left according to the server; 0 for the full time.</param>
    private void ScheduleSkillPoint(int serverSeconds = 0)
    {
        _nextSkillPoint?.Dispose();
        _nextSkillPoint = null;
        if (Owned.m_SkillPoint >= Owned.m_SkillPointTotal) return;
        // Some servers report the time until all points have regenerated, so reduce it to that of the next one.
        int period = Owned.m_SkillPointCD, seconds = serverSeconds > 0 ? (serverSeconds - 1) % period + 1 : period;
        Owned.m_NextSkillPointTime = EngineUtil.GetServerTime() + seconds;
        _nextSkillPoint = App.Current.After(seconds, () =>
        {
            // The player may have bought points in the meantime.
            if (Owned.m_SkillPoint < Owned.m_SkillPointTotal) Owned.m_SkillPoint++;
            ScheduleSkillPoint();
            EventManager.BrocastT(DevelopEvents.SkillPointsChanged, Owned.m_SkillPoint);
        }, PlayerContext.Instance.Session, unscaled: true);
    }

    private void OfferSkillPoints() => PopUpUtil.Confirm(
        Localize(Texts.AskBuySkillPoints, ProgressionRules.GetSkillPointPrice(Config, Owned.m_SkillPointBuyTime + 1)),
        BuySkillPoint,
        dependsOn: () => Owned.m_SkillPointBuyTime);
}
