using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>
/// Lets heroes and soldiers grow: checks what the player asks for, asks the server, and changes the records when it agrees.
/// Each reply continues the request that it answers. Screens hear of the outcome through <see cref="DevelopEvents"/>.
/// </summary>
public sealed partial class DevelopModel
{
    private static ConfigDataMgr Config => ConfigDataMgr.Instance;
    private static PlayerContext Player => PlayerContext.Instance;
    private static DevelopDataMgr Owned => Player.m_DevelopData;

    public DevelopModel()
    {
        EventManager.AddListenerT(EMDevelopEventType.OnChecKFragmentNum, OnCheckFragment);
        EventManager.AddListenerT(EMDevelopEventType.OnCheckHeroSoldierState, OnCheckHeroSoldierState);
        // The academy's findings help all heroes, and a star all who are bound to the one that got it.
        EventManager.AddListenerT(CityEvents.TechnologyChanged, () => Owned.UpdateHeroProps());
        EventManager.AddListenerT(EMDevelopEventType.OnUpdateHero_Star, () => Owned.UpdateHeroProps());
        // With a higher level more skill points come back.
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnVIPLevelChanged, GetSKillPoint);
    }

    /// <summary>The hero screens list every attribute.</summary>
    public bool m_IsInfoTest { get; set; }

    public void Register()
    {
        ServerMessages.On<GetHeroListReply>(reply => SaveHeroList(reply.hero));
        ServerMessages.On<UpdateHeroReply>(reply => UpdateHeroList(reply.heroList));
        ServerMessages.On<GetWarriorListReply>(reply => SaveSoldierList(reply.warrior));
        ServerMessages.On<UpdateWarriorReply>(reply => UpdateSoldierList(reply.warriorList));
        // With each day the first skill points and draugs are cheap again.
        _ = new DailyReset(afterMidnight: 0, GetSKillPoint);
    }

    public void GetDevelopList() => NetworkManager.Instance.SendProtobufMessage(new ClientMessage
    {
        getHeroList = new() { userId = PlayerContext.UserBase.UserID },
        getWarriorList = new() { userId = PlayerContext.UserBase.UserID },
    });

    private static void SaveHeroList(List<Hero> heroes)
    {
        Owned.InitNewHero();
        foreach (Hero hero in heroes) Owned.AddHero(hero.heroId, new HeroDevelopData(hero, HeroOwner.Player));
        // Bonds look at the other heroes, which weren't all there before.
        Owned.UpdateHeroProps();
        EventManager.Brocast(EventNameConstant.EventOnRefreshHeroRedPoint);
    }

    private static void UpdateHeroList(List<Hero> heroes)
    {
        if (Owned.GetHeroCount() > 0) Player.InfoSettingData.UnLockHead(heroes);
        foreach (Hero hero in heroes)
        {
            if (!Owned.GetHero(hero.heroId, out HeroDevelopData? held)) Owned.AddOrUpdateHero(hero);
            else AfterSteps(() => held.UpdateHero(hero));
        }
    }

    private static void UpdateSoldierList(List<Warrior> soldiers)
    {
        foreach (Warrior soldier in soldiers)
        {
            if (!Owned.GetSoldier(soldier.warriorId, out _)) Owned.AddOrUpdateSoldier(soldier);
            else AfterSteps(() =>
            {
                if (Owned.GetSoldier(soldier.warriorId, out _)) Owned.AddOrUpdateSoldier(soldier);
            });
        }
    }

    /// <summary>
    /// What the server tells of somebody's growth holds the step that the same envelope grants, so that step comes first.
    /// </summary>
    private static void AfterSteps(Action update) => App.Current.Post(update);

    private static void SaveSoldierList(List<Warrior> soldiers)
    {
        foreach (Warrior soldier in soldiers) Owned.AddOrUpdateSoldier(soldier);
    }

    /// <summary>Fragments of a hero that the player lacks show a red point as soon as they are enough.</summary>
    private static void OnCheckFragment(int itemId)
    {
        if (Config.GetItemConfigByID(itemId)?.Type != (int)ItemBase.ItemType.HeroPart) return;
        int roleId = Config.GetRoleId4DebrisId(itemId);
        if (Owned.HasHero(roleId) || Config.GetRoleListConfig4ID(roleId) is not { Type: ProgressionRules.CollectableHero } role)
            return;
        if (Player.GetItemNumByConfigID(itemId) >= ProgressionRules.GetFragmentsToCompose(Config, role))
            EventManager.Brocast(EventNameConstant.EventOnRefreshHeroRedPoint);
    }

    private static void OnCheckHeroSoldierState()
    {
        Owned.InitHeroFormation();
        Owned.InitSoldierFormation();
        EventManager.Brocast(EventNameConstant.EventOnRefreshHeroRedPoint);
    }

    /// <summary>Sends a request to improve a hero or soldier. If the server refuses it, the player sees why.</summary>
    /// <param name="screen">A screen to close if the server refuses the request.</param>
    private static void Send<TReply>(ClientMessage request, Action<TReply> onReply, string? screen = null)
        where TReply : Record, IReply =>
        NetworkManager.Instance.Send(request, onReply, result =>
        {
            if (screen == null)
            {
                ServerMessages.LogError(result);
                return;
            }
            UIManager.Instance.CloseUI(screen);
            ServerMessages.ShowError(result);
        });
}
