namespace VelkGame;

/// <summary>
/// The player's profile, level, arena results and tutorial progress, as sent by the server. Currencies and lucky cards are read
/// from <see cref="PlayerContext"/>.
/// </summary>
public sealed class UserBase
{
    private EmOperation _fightOperation = EmOperation.None;

    public int UserID { get; set; }
    public string Name { get; set; } = "";
    public string? Nickname { get; set; }
    public int NicknameUpdateNum { get; set; }
    public int Avatar { get; set; }
    public int AvatarFrame { get; set; }
    public List<Common.avatarFrameUnlockList> AvatarFrameUnlockList { get; private set; } = [];
    public int NationalFlag { get; set; }

    /// <summary>The <see cref="NationalityLanguageSettingConfig.Sort"/> of the player's language.</summary>
    public int Language { get; set; }

    public int Cup { get; set; }
    public int Cup_history { get; set; }
    public int Rank { get; set; }
    public int Rank_best { get; set; }

    public int SkillPointsCd { get; set; }

    /// <summary>The player's experience at the end of the last fight.</summary>
    public int LastExp { get; set; }

    /// <summary>Whether the pop-up that announces the player's new level can open now.</summary>
    public bool CanShowLvChange { get; set; } = true;

    /// <summary>The tutorial progress that's saved on the server.</summary>
    public string GuideRecords { get; set; } = "";

    /// <summary>The last data received from the server.</summary>
    public Server.User? ServerData { get; private set; }

    /// <summary>Whether data from the server has been received.</summary>
    public bool IsReady { get; private set; }

    public int Level
    {
        get;
        set
        {
            if (value == field) return;

            int old = field;
            field = value;
            EventManager.Brocast(EventNameConstant.EventOnUpdatePlayerLv, value, old);
        }
    } = 1;

    /// <summary>How the player controls fights. Saved on this computer.</summary>
    public EmOperation fightOperation
    {
        get
        {
            if (_fightOperation == EmOperation.None)
                _fightOperation = (EmOperation)App.Current.Store.GetInt(PlayerPrefsKey.FightOperation, (int)EmOperation.Slide);
            return _fightOperation;
        }
        set
        {
            if (value == _fightOperation) return;

            _fightOperation = value;
            App.Current.Store.SetInt(PlayerPrefsKey.FightOperation, (int)value);
        }
    }

    public int Exp => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_EXP);
    public int PVEStrength => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);
    public int PVPStrength => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_ARENA_TICKET);
    public int ArenaPoint => PVPStrength;
    public int TaiTanStrength => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR);
    public int AllianceCoin => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_UNION_MONEY);
    public int ArenaCoin => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_PVP_MONEY);
    public int Diamond => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND);
    public int Coin => GetAmount(Common.CURRENCY_TYPE.CURRENCY_TYPE_MONEY);
    public int ItemluckyCard => PlayerContext.Instance.GetItemNumByConfigID(1001);
    public int SoldierLuckyCard => PlayerContext.Instance.GetItemNumByConfigID(1002);
    public int HeroLuckyCard => PlayerContext.Instance.GetItemNumByConfigID(1003);

    public void Init(Server.User user)
    {
        UpdateUserData(user);
        IsReady = true;
    }

    /// <summary>Applies data from the server. Negative numbers and the name "null" mean that a value is missing.</summary>
    public void UpdateUserData(Server.User user)
    {
        ServerData = user;
        UserID = VelkUtil.ProtoDefValue(UserID, user.userId);
        Level = VelkUtil.ProtoDefValue(Level, user.level);
        if (user.nickname != "null") Nickname = user.nickname;
        Avatar = VelkUtil.ProtoDefValue(Avatar, user.avatar);
        AvatarFrame = VelkUtil.ProtoDefValue(AvatarFrame, user.avatarFrame);
        NationalFlag = VelkUtil.ProtoDefValue(NationalFlag, user.nationalFlag);
        NicknameUpdateNum = VelkUtil.ProtoDefValue(NicknameUpdateNum, user.nicknameUpdateNum);
        Language = FindLocalLanguage() ?? VelkUtil.ProtoDefValue(Language, user.language);
        AvatarFrameUnlockList = user.avatarFrameUnlockList;
        Cup = VelkUtil.ProtoDefValue(Cup, user.cup);
        Cup_history = VelkUtil.ProtoDefValue(Cup_history, user.cupHistory);
        Rank = VelkUtil.ProtoDefValue(Rank, user.rank);
        Rank_best = VelkUtil.ProtoDefValue(Rank_best, user.rankBest);
        SkillPointsCd = VelkUtil.ProtoDefValue(SkillPointsCd, user.skillPointsCd);
        GuideRecords = user.newbieHelpConfigId;
        PlayerContext.Instance.firstChargeModel.SaveFirstChargeData(user.firstpayReward);
    }

    private static int GetAmount(Common.CURRENCY_TYPE currency) => PlayerContext.Instance.GetCurrencyNumById(currency);

    /// <summary>
    /// Returns the language selected on this computer, which overrides the one on the server. Returns null if there's none.
    /// </summary>
    private static int? FindLocalLanguage()
    {
        LocalizationManager localization = LocalizationManager.Instance;
        string? code = null;
        if (localization.useSystemLanguage)
            code = localization.systemLanguage;
        else if (App.Current.Store.HasKey(PlayerPrefsKey.Language))
            code = App.Current.Store.GetString(PlayerPrefsKey.Language);
        if (code == null) return null;

        return PlayerContext.Instance.InfoSettingData.getLanguageSettingConfig(code);
    }
}
