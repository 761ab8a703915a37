using Client;
using Common;
using Server;

namespace VelkGame;

// Help between members, and the alliance's daily gift.
public sealed partial class AllianceModuleData
{
    /// <summary>Passed to <see cref="SetAllianceHelp"/> instead of an ID to help with all requests at once.</summary>
    public const int AllRequests = 0;

    private const int BuildingHelp = 1;

    /// <summary>Number of voice recordings that greet the player.</summary>
    private const int GreetingCount = 10;

    /// <summary>The other members' requests for help.</summary>
    public IReadOnlyList<AllianceHelp> AllianceHelps { get; private set; } = [];

    /// <summary>Alliance coins that the player has earned today by helping.</summary>
    public int DailyRewardCount { get; private set; }

    /// <summary>Whether there's a daily gift from the alliance that the player hasn't claimed yet.</summary>
    public bool HasGift { get; private set; }

    public bool CheckAllianceHelpRedPoint => AllianceHelps.Count > 0;

    private List<ItemBase> _giftItems = [];
    private int _giftLevel;

    /// <summary>Returns the name of the building or technology that a member wants help with.</summary>
    public static string GetHelpTargetName(string helpType, string id)
    {
        if (!int.TryParse(id, out int number)) return "";

        string? name = helpType == $"{BuildingHelp}"
            ? ConfigDataMgr.Instance.GetBuildingNameByID(number)
            : ConfigDataMgr.Instance.GetResearchNameByID(number);
        return name ?? "";
    }

    public void GetAllianceHelpList()
    {
        if (!haveAlliance) return;
        NetworkManager.Instance.Send<GetAllianceHelpListReply>(
            new ClientMessage { getAllianceHelpList = new() { allianceId = AllianceId } },
            reply =>
            {
                DailyRewardCount = reply.dailyRewardCount;
                UpdateHelpRequests(reply.allianceHelpList);
            },
            ServerMessages.LogError);
    }

    /// <summary>Helps other members.</summary>
    /// <param name="helpId">ID of the help request, or <see cref="AllRequests"/>.</param>
    public void SetAllianceHelp(int helpId)
    {
        var request = new ClientMessage { setAllianceHelp = new() { allianceId = AllianceId, helpId = helpId } };
        NetworkManager.Instance.Send<SetAllianceHelpReply>(request, OnAccepted, OnRefused);

        void OnAccepted(SetAllianceHelpReply reply)
        {
            // Remove the requests right away, so that the player can't tap them again before the list has been reloaded.
            bool hasHelpedAll = helpId == AllRequests;
            UpdateHelpRequests(hasHelpedAll ? [] : [.. AllianceHelps.Where(help => help.helpId != helpId)]);
            ShowHelpReward(reply);
            GetAllianceHelpList();
        }

        void OnRefused(RESULT result)
        {
            string reason = result switch
            {
                RESULT.ALLIANCE_FAIL_HELP_REWARDTOP => Texts.HelpRewardLimit,
                RESULT.ALLIANCE_FAIL_HELP_WAS => Texts.AlreadyHelped,
                RESULT.ALLIANCE_FAIL_HELP_TOP => Texts.HelpComplete,
                _ => ServerMessages.GetErrorKey(result),
            };
            TipsUtil.OpenTips(reason);
            GetAllianceHelpList();
        }
    }

    public void GetAllianceGiftList()
    {
        var request = new ClientMessage { getAllianceGiftList = new() };
        NetworkManager.Instance.Send<GetAllianceGiftListReply>(request, OnLoaded, ServerMessages.LogError);

        void OnLoaded(GetAllianceGiftListReply reply)
        {
            HasGift = reply.status == RECEIVE_STATUS.STATUS_RECEIVABLE;
            _giftLevel = reply.giftLevel;
            _giftItems = [];
            foreach (Item item in reply.itemList?.item ?? [])
            {
                ItemBase? gift = ItemBase.CreateItem(item.instanceId, item.configId, item.count);
                if (gift != null)
                    _giftItems.Add(gift);
            }
        }
    }

    /// <summary>Claims the alliance's daily gift, if there is one, and shows what's in it.</summary>
    public void ClaimGift()
    {
        if (!HasGift) return;

        HasGift = false;
        var request = new ClientMessage { getAllianceGift = new() };
        NetworkManager.Instance.Send<GetAllianceGiftReply>(request, _ => OpenGift());

        void OpenGift() => UIManager.Instance.Open(
            ComDef.JumpItemUI, push: false,
            ("panelType", PVP.UI_RankRewardTip.AllianceGift), ("itemBaseList", _giftItems), ("count", _giftLevel));
    }

    /// <summary>Shows the coins that the player has earned by helping, or thanks the player if there's no reward.</summary>
    private static void ShowHelpReward(SetAllianceHelpReply reply)
    {
        List<Item> rewards = [];
        foreach (Currency currency in reply.currencyList?.currency ?? [])
            rewards.Add(new Item { configId = (int)currency.type, count = currency.num });

        bool hasItems = reply.itemList != null;
        if (rewards.Count > 0)
            TipsUtil.OpenTips(rewards, Localize(Texts.HelpReward) + " ");
        else if (!hasItems)
            TipsUtil.OpenTips(Texts.ThanksForYourHelp);
    }

    /// <summary>Asks the other members for help with the current job in a building.</summary>
    private static void RequestHelp(BuildingData building)
    {
        int id = building.m_InstanceID;
        // If the academy is being upgraded, ask for help with the upgrade, not with research.
        bool isResearch = building is ResearchInstituteData && building.Job == null;
        if (isResearch)
            SendHelpRequest<SetAllianceWorkHelpReply>(new() { setAllianceWorkHelp = new() { instanceId = id } });
        else
            SendHelpRequest<SetAllianceBuildingHelpReply>(new() { setAllianceBuildingHelp = new() { instanceId = id } });
    }

    private static void SendHelpRequest<TReply>(ClientMessage request) where TReply : Record, IReply
    {
        NetworkManager.Instance.Send<TReply>(request, _ => TipsUtil.OpenTips(Texts.HelpAsked), OnRefused);

        static void OnRefused(RESULT result)
        {
            bool isJobDone = result == RESULT.WORK_FAIL_EMPTY;
            TipsUtil.OpenTips(isJobDone ? Texts.NothingToHelpWith : Texts.HelpNotAsked);
        }
    }

    private void UpdateHelpRequests(IReadOnlyList<AllianceHelp> helps)
    {
        AllianceHelps = helps;
        EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceHelpList);
        EventManager.Brocast(EventNameConstant.EventOnRefreshAllianceHelpRedPoint);
    }

    /// <summary>Updates the time left for construction or research after a member has helped, and tells the player.</summary>
    private static void HandleHelpNotice(SystemNoticeReply notice)
    {
        // The notice contains the type of help and the ID of the building or technology, such as "1:1001".
        string[] info = notice.noticeInfo.Split(':');
        if (info.Length != 2) return;

        string helpType = info[0];
        string targetId = info[1];
        CityModel city = PlayerContext.Instance.cityModel;
        if (helpType == $"{BuildingHelp}")
            city.UpdateBuildingTime();
        else
            city.UpdateResearchTime();

        // Don't disturb the player outside the city.
        bool isInCity = UIManager.Instance.IsShowMainUIInCity(bCheckTop: false);
        if (isInCity)
            AnnounceHelp(notice, GetHelpTargetName(helpType, targetId));
    }

    /// <summary>Tells the player which member has helped, and plays a greeting from the member.</summary>
    private static void AnnounceHelp(SystemNoticeReply notice, string targetName)
    {
        string helper = Markup.Escape(notice.noticeSender);
        TipsUtil.OpenTips(Localize(notice.noticeTextId, helper, targetName));

        int greeting = Random.Shared.Next(GreetingCount) + 1;
        SoundManager.Instance.PlayVO($"vo_hey{greeting}");
    }
}
