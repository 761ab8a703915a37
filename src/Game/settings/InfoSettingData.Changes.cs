using Client;
using Common;
using Server;

namespace VelkGame;

// Changes to the profile. They're applied after the server has accepted them.
public sealed partial class InfoSettingData
{
    private static UserBase User => PlayerContext.UserBase;

    public void ChangeFlag(NationalityLanguageSettingConfig flag) => SendChange<SetNationalFlagReply>(
        new() { setNationalFlag = new() { flagId = flag.Sort } }, EventNameConstant.EventOnRefreshN_L,
        _ => User.NationalFlag = flag.Sort);

    /// <summary>Changes the language and restarts the game, because texts are only loaded at the start.</summary>
    public void ChangeLanguage(NationalityLanguageSettingConfig language) => SendChange<SetLanguageReply>(
        new() { setLanguage = new() { languageId = language.Sort } }, EventNameConstant.EventOnRefreshN_L, _ =>
        {
            User.Language = language.Sort;
            KeyValueStore store = App.Current.Store;
            store.SetInt(PlayerPrefsKey.UseSystemLanguage, 2);
            store.SetString(PlayerPrefsKey.Language, language.Value);
            GameUtil.RestartGame(true, "changeLanguage");
        });

    public void ChangeHead(int headId) => SendChange<SetAvatarReply>(
        new() { setAvatar = new() { avatarId = headId } }, EventNameConstant.EventOnRefreshAvatar, _ =>
        {
            User.Avatar = headId;
            TipsUtil.OpenTips(Texts.ChangesSaved);
        });

    public void ChangeHeadBox(int frameId) => SendChange<SetAvatarFrameReply>(
        new() { setAvatarFrame = new() { avatarFrameId = frameId } }, EventNameConstant.EventOnRefreshAvatar, _ =>
        {
            User.AvatarFrame = frameId;
            TipsUtil.OpenTips(Texts.ChangesSaved);
        });

    public void ChangeName(string nickname)
    {
        // Count before the reply arrives, because it may already update the number.
        int times = User.NicknameUpdateNum + 1;
        SendChange<SetNicknameReply>(
            new() { setNickname = new() { nickname = nickname } }, EventNameConstant.EventOnRefreshName, _ =>
            {
                User.Nickname = nickname;
                User.NicknameUpdateNum = times;
            });
    }

    public void GetCdKeyReward(string code) => NetworkManager.Instance.Send<GetCdkeyRewardReply>(
        new ClientMessage { getCdkeyReward = new() { cdkey = code } },
        reply => RewardPopups.Show(reply.itemList?.item ?? []));

    private static void SendChange<TReply>(ClientMessage request, string changeEvent, Action<TReply> apply)
        where TReply : Record, IReply =>
        NetworkManager.Instance.Send<TReply>(request, reply =>
        {
            apply(reply);
            EventManager.Brocast(EventNameConstant.EventOnRefreshSetting);
            EventManager.Brocast(changeEvent);
        });
}
