using Client;
using Common;
using Server;

namespace VelkGame;

// Changes to the profile. They're applied after the server has accepted them.
public sealed partial class InfoSettingData
{
    private static UserBase User => PlayerContext.UserBase;

    public void ChangeFlag(NationalityLanguageSettingConfig flag)
    {
        var request = new ClientMessage { setNationalFlag = new() { flagId = flag.Sort } };
        SendChange<SetNationalFlagReply>(
            request, EventNameConstant.EventOnRefreshN_L, apply: () => User.NationalFlag = flag.Sort);
    }

    /// <summary>Changes the language and restarts the game, because texts are only loaded at the start.</summary>
    public void ChangeLanguage(NationalityLanguageSettingConfig language)
    {
        // The setting is 1 for the system's language, and 2 for the language selected in the game.
        const int useSelectedLanguage = 2;
        var request = new ClientMessage { setLanguage = new() { languageId = language.Sort } };
        SendChange<SetLanguageReply>(request, EventNameConstant.EventOnRefreshN_L, apply: () =>
        {
            User.Language = language.Sort;
            Store.SetInt(PlayerPrefsKey.UseSystemLanguage, useSelectedLanguage);
            Store.SetString(PlayerPrefsKey.Language, language.Value);
            GameUtil.RestartGame(needKillApp: true, "changeLanguage");
        });
    }

    public void ChangeHead(int headId)
    {
        var request = new ClientMessage { setAvatar = new() { avatarId = headId } };
        SendChange<SetAvatarReply>(request, EventNameConstant.EventOnRefreshAvatar, apply: () =>
        {
            User.Avatar = headId;
            TipsUtil.OpenTips(Texts.ChangesSaved);
        });
    }

    public void ChangeHeadBox(int frameId)
    {
        var request = new ClientMessage { setAvatarFrame = new() { avatarFrameId = frameId } };
        SendChange<SetAvatarFrameReply>(request, EventNameConstant.EventOnRefreshAvatar, apply: () =>
        {
            User.AvatarFrame = frameId;
            TipsUtil.OpenTips(Texts.ChangesSaved);
        });
    }

    public void ChangeName(string nickname)
    {
        // The first change is free. Don't let the player pay for a second one before the new price is shown.
        bool isPriceCurrent = NetworkManager.Instance.CheckIsAnswered(
            request => request.setNickname is { } other && other.nickname != nickname);
        if (!isPriceCurrent) return;

        // Calculate the new number of name changes now, because the reply may already update the old one.
        int updateCount = User.NicknameUpdateNum + 1;
        var request = new ClientMessage { setNickname = new() { nickname = nickname } };
        SendChange<SetNicknameReply>(request, EventNameConstant.EventOnRefreshName, apply: () =>
        {
            User.Nickname = nickname;
            User.NicknameUpdateNum = updateCount;
        });
    }

    public void GetCdKeyReward(string code)
    {
        var request = new ClientMessage { getCdkeyReward = new() { cdkey = code } };
        NetworkManager.Instance.Send<GetCdkeyRewardReply>(
            request, reply => RewardPopups.Show(reply.itemList?.item ?? []));
    }

    private static void SendChange<TReply>(ClientMessage request, string changeEvent, Action apply)
        where TReply : Record, IReply
    {
        NetworkManager.Instance.Send<TReply>(request, OnChanged);

        void OnChanged(TReply reply)
        {
            apply();
            EventManager.Brocast(EventNameConstant.EventOnRefreshSetting);
            EventManager.Brocast(changeEvent);
        }
    }
}
