using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>
/// Sends the requests to improve heroes and soldiers, and updates their data when the server has confirmed them. Screens are
/// notified through <see cref="DevelopEvents"/>.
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
        // Research improves all heroes, and a new star can improve the bonds of other heroes.
        EventManager.AddListenerT(CityEvents.TechnologyChanged, () => Owned.UpdateAttributesOfAllHeroes());
        EventManager.AddListenerT(EMDevelopEventType.OnUpdateHero_Star, () => Owned.UpdateAttributesOfAllHeroes());
        // The VIP level affects how skill points regenerate.
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnVIPLevelChanged, GetSKillPoint);
    }

    /// <summary>Whether the hero screens list all attributes, even those at their default value.</summary>
    public bool m_IsInfoTest { get; set; }

    public void Register()
    {
        ServerMessages.On<GetHeroListReply>(reply => SaveHeroList(reply.hero));
        ServerMessages.On<UpdateHeroReply>(reply => UpdateHeroList(reply.heroList));
        ServerMessages.On<GetWarriorListReply>(reply => SaveSoldierList(reply.warrior));
        ServerMessages.On<UpdateWarriorReply>(reply => UpdateSoldierList(reply.warriorList));
        // Skill points and draug rerolls get more expensive with each purchase. Reload the daily number of purchases at midnight.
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
        // The bonds between heroes can only be calculated once all heroes have been added.
        Owned.UpdateAttributesOfAllHeroes();
        EventManager.Brocast(EventNameConstant.EventOnRefreshHeroRedPoint);
    }

    private static void UpdateHeroList(List<Hero> heroes)
    {
        // New heroes unlock portraits, except for the heroes that a player starts with.
        if (Owned.GetHeroCount() > 0) Player.InfoSettingData.UnLockHead(heroes);
        foreach (Hero hero in heroes)
        {
            // Postpone updates of known heroes. The same message may confirm an improvement, which has to be applied first.
            if (Owned.GetHero(hero.heroId, out HeroDevelopData? existing))
                PostponeUpdate(() => existing.UpdateHero(hero));
            else
                Owned.AddOrUpdateHero(hero);
        }
    }

    private static void UpdateSoldierList(List<Warrior> soldiers)
    {
        foreach (Warrior soldier in soldiers)
        {
            // Postpone updates of known soldiers. The same message may confirm an improvement, which has to be applied first.
            if (Owned.GetSoldier(soldier.warriorId, out _))
                PostponeUpdate(() => UpdateSoldierIfOwned(soldier));
            else
                Owned.AddOrUpdateSoldier(soldier);
        }
    }

    private static void UpdateSoldierIfOwned(Warrior soldier)
    {
        if (Owned.GetSoldier(soldier.warriorId, out _)) Owned.AddOrUpdateSoldier(soldier);
    }

    /// <summary>
    /// Postpones an update from the server. The same message may confirm an improvement that the update already includes. In that
    /// case, the improvement has to be applied first.
    /// </summary>
    private static void PostponeUpdate(Action update) => App.Current.Post(update);

    private static void SaveSoldierList(List<Warrior> soldiers)
    {
        foreach (Warrior soldier in soldiers) Owned.AddOrUpdateSoldier(soldier);
    }

    /// <summary>Refreshes the notification badge once there are enough fragments for a new hero.</summary>
    private static void OnCheckFragment(int itemId)
    {
        bool isFragment = Config.GetItemConfigByID(itemId)?.Type == (int)ItemBase.ItemType.HeroPart;
        if (!isFragment) return;

        int roleId = Config.GetRoleId4DebrisId(itemId);
        if (Owned.HasHero(roleId)) return;

        RoleListConfig? role = Config.GetRoleListConfig4ID(roleId);
        if (role is not { Type: ProgressionRules.CollectableHero }) return;

        if (Player.GetItemNumByConfigID(itemId) >= ProgressionRules.GetFragmentsToCompose(Config, role))
            EventManager.Brocast(EventNameConstant.EventOnRefreshHeroRedPoint);
    }

    private static void OnCheckHeroSoldierState()
    {
        Owned.InitHeroFormation();
        Owned.InitSoldierFormation();
        EventManager.Brocast(EventNameConstant.EventOnRefreshHeroRedPoint);
    }

    /// <summary>Sends a request to improve a hero or soldier.</summary>
    /// <param name="screens">The screens to close if the server refuses the request. Without any, only logs the refusal.</param>
    private static void Send<TReply>(ClientMessage request, Action<TReply> onReply, params string[] screens)
        where TReply : Record, IReply
    {
        if (!CheckIsPriceCurrent(request)) return;

        NetworkManager.Instance.Send(request, onReply, OnFailure);

        void OnFailure(RESULT result)
        {
            if (screens.Length == 0)
            {
                ServerMessages.LogError(result);
                return;
            }

            foreach (string screen in screens) UIManager.Instance.CloseUI(screen);
            ServerMessages.ShowError(result);
        }
    }

    /// <summary>
    /// Returns whether the server has answered all earlier requests that change the price of this one, and tells the player if
    /// not. Until then, the screen shows the old price.
    /// </summary>
    private static bool CheckIsPriceCurrent(ClientMessage request)
    {
        // If the player has only repeated a request, it isn't sent again, so its price doesn't matter.
        bool isRepeated = NetworkManager.Instance.IsPending(request);
        return isRepeated || NetworkManager.Instance.CheckIsAnswered(older => ChangesPrice(older, request));
    }

    private static bool ChangesPrice(ClientMessage older, ClientMessage request)
    {
        // If another hero puts on the same equipment, a quick promotion has to craft it.
        if (older.setHeroEquip != null && request.setHeroAutoQualityUp != null) return true;

        int? trainee = GetTraineeId(request);
        if (trainee == null) return false;

        bool isInheriting = older.setHeroExtend is { } heroes && (heroes.heroId1 == trainee || heroes.heroId2 == trainee);
        return isInheriting || GetTraineeId(older) == trainee;
    }

    /// <summary>Returns the ID of the hero or soldier that a request levels up or promotes; null for other requests.</summary>
    private static int? GetTraineeId(ClientMessage request) => request switch
    {
        { setHeroLevelUp.heroId: int hero } => hero,
        { setHeroDraugUp.heroId: int hero } => hero,
        { setHeroQualityUp.heroId: int hero } => hero,
        { setHeroAutoQualityUp.heroId: int hero } => hero,
        { setWarriorLevelUp.warriorId: int soldier } => soldier,
        _ => null,
    };
}
