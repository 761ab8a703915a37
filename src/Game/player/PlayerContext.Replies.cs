using System.Reflection;
using Client;
using Common;
using Server;

namespace VelkGame;

/// <summary>Marks a private method of <see cref="PlayerContext"/> that subscribes a feature to server messages.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SubscribesAttribute : Attribute;

public sealed partial class PlayerContext
{
    private int _openProfileId;

    /// <summary>The other player whose profile is open.</summary>
    public PlayrInfoData PlayerInfo { get; private set; } = new(new());

    /// <summary>Calls all methods marked with <see cref="SubscribesAttribute"/>, in the order of their names.</summary>
    public void RegisterServerMessage()
    {
        IEnumerable<MethodInfo> methods = GetType().GetMethods(BindingFlags.Instance | BindingFlags.NonPublic)
            .Where(method => method.IsDefined(typeof(SubscribesAttribute)))
            .OrderBy(method => method.Name, StringComparer.Ordinal);
        foreach (MethodInfo method in methods) method.CreateDelegate<Action>(this)();
    }

    /// <summary>Requests the profile of another player or of a computer-controlled opponent.</summary>
    public void GetPlayerInfo(int userId, bool targetIsRobot)
    {
        _openProfileId = userId;
        var request = new ClientMessage { getPlayerInfo = new() { userId = userId, isRobot = targetIsRobot ? 1 : 0 } };
        NetworkManager.Instance.Send<GetPlayerInfoReply>(request, ShowProfile, _ => ReportMissingPlayer());

        void ShowProfile(GetPlayerInfoReply reply)
        {
            // If the reply contains the player's ID, check it, because this may be the reply to a different request. Some servers
            // omit the ID.
            bool hasPlayerId = reply.userId != 0 && !targetIsRobot;
            if (!hasPlayerId) reply.userId = userId;
            if (reply.userId != _openProfileId) return;

            PlayerInfo = new(reply);
            EventManager.Brocast(EventNameConstant.EventOnUpdateCheckPlayerInfoData);
        }

        void ReportMissingPlayer()
        {
            if (_openProfileId != userId) return;

            TipsUtil.OpenTips(Texts.PlayerNotFound);
            EventManager.Brocast(EventNameConstant.EventClosePlayerInfoInfo);
        }
    }

    /// <summary>Clears the profile when the player closes it.</summary>
    public void ClearPlayerInfo()
    {
        _openProfileId = 0;
        PlayerInfo = new(new());
    }

    [Subscribes]
    private void RegisterPlayer()
    {
        ServerMessages.On<LoginReply>(OnLoginReply);
        ServerMessages.On<UpdatePlayerReply>(OnPlayerUpdate);
        ServerMessages.On<SystemNoticeReply>(OnArenaNotice);
        EventManager.AddListenerT(ComDef.EMVIPEventType.OnCheckVIPLogin, GetVIPInfo);

        // Despite its name, this event tells all features that a new day has begun.
        _ = new DailyReset(afterMidnight: 0, onReset: () => EventManager.BrocastT(ComDef.EMVIPEventType.OnCheckVIPLogin));

        // Apply the data in these replies even if their result is an error.
        MessagePublisher.Instance.Subscribe<UpdateCurrencyReply>(reply => UpdateCurrencyManager4Server(reply.currencyManager));
        MessagePublisher.Instance.Subscribe<UpdateItemReply>(reply => UpdateItems4Server(reply.itemList));
        MessagePublisher.Instance.Subscribe<GetItemListReply>(reply => InitAllItem4Server(reply.item));
    }

    private void OnPlayerUpdate(UpdatePlayerReply reply)
    {
        if (reply.userData is not { } user) return;

        UserBase.UpdateUserData(user);
        arenaData.UpdateFrom(user);
        InfoSettingData.UpdateAvatarFrameUnlockList();
    }

    /// <summary>Tells the player about an attack in the arena. Notices about the alliance are handled elsewhere.</summary>
    private void OnArenaNotice(SystemNoticeReply notice)
    {
        // Notices about the arena have no type.
        if (notice.noticeType != NOTICE_TYPE.NOTICE_NONE) return;

        object[] parameters = [.. notice.noticeInfo.Split(':').Select(Markup.Escape)];
        TipsUtil.OpenTips(Localize(notice.noticeTextId, parameters));
        arenaData.isRed = true;
        arenaData.hasNewLog = true;
        EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);

        // Add the attack to the battle log if the player is reading it, because closing the log hides the badges.
        bool isLogOpen = UIManager.Instance.IsUIShow(ComDef.ArenaUI) && UIManager.Instance.IsUIShow(ComDef.FightLog);
        if (isLogOpen) GetPvpLog();
    }
}
