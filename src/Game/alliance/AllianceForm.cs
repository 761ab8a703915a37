using System.Text;
using Client;
using Common;
using SkiaSharp;

namespace UIPrefab;

/// <summary>The form for creating an alliance or changing the settings of the player's alliance.</summary>
public partial class UI_Panel_AllianceChangeInfo
{
    private const int MinNameLength = 2, MaxNameLength = 20, MaxDeclarationLength = 140;
    private const int CupCondition = 1, LevelCondition = 2, JoinTypeCondition = 3;
    private const int FlagBackgrounds = 1, FlagSymbols = 2;
    private const int LanguageRows = 2;

    private ItemPicker<AllianceJoinConditionConfig> _joinType = null!, _minCups = null!, _minLevel = null!;
    private ItemPicker<NationalityLanguageSettingConfig> _language = null!;
    private ItemPicker<AllianceHeadListConfig> _flagBackground = null!, _flagSymbol = null!;
    private byte[] _originalInput = [];
    private int _originalAllianceId;

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    private static int CreationPrice => ConfigDataMgr.Instance.GetCoefficient("AllianceCreateConsume");

    protected override void OnBuilt()
    {
        m_InputAllianceName.Changed.Add(_ => LimitNameLength());
        m_InputAllianceDeclaration.Changed.Add(_ => LimitDeclarationLength());
        m_CreateAllianceBtn.Clicked.Set(ConfirmCreation);
        m_SaveAllianceSetting.Clicked.Set(SaveSettings);

        _joinType = CreateConditionPicker(
            JoinTypeCondition, m_RecruitmentModeChoose, m_RecruitmentModeLeftBtn, m_RecruitmentModeRightBtn);
        _minCups = CreateConditionPicker(CupCondition, m_NeedCupChoose, m_NeedCupLeftBtn, m_NeedCupRightBtn);
        _minLevel = CreateConditionPicker(LevelCondition, m_NeedLevelChoose, m_NeedLevelLeftBtn, m_NeedLevelRightBtn);
        _language = CreateLanguagePicker();

        _flagBackground = CreateFlagPicker(
            FlagBackgrounds, m_FlagBgChoose, m_FlagBgLeftBtn, m_FlagBgRightBtn, PathUtil.GetAllianceFlagBg);
        _flagSymbol = CreateFlagPicker(
            FlagSymbols, m_FlagIconChoose, m_FlagIconLeftBtn, m_FlagIconRightBtn, PathUtil.GetAllianceFlagIcon);
        _flagBackground.Changed = ShowFlag;
        _flagSymbol.Changed = ShowFlag;
    }

    /// <summary>Whether there are unsaved changes to the alliance's settings.</summary>
    public bool HasUnsavedChanges
    {
        get
        {
            SetAllianceSetup savedSettings = Model.CreateSettingsRequest();
            bool canSave = Model.CanManage && savedSettings.allianceId == _originalAllianceId;
            if (!canSave) return false;

            bool hasEdited = !SerializedInput.SequenceEqual(_originalInput);
            if (!hasEdited) return false;

            // The player may have saved the changes already, so compare the form with the saved settings.
            byte[] saved = ProtocolSerializer.Write(savedSettings);
            byte[] edited = ProtocolSerializer.Write(CopyInputTo(Model.CreateSettingsRequest()));
            return !edited.SequenceEqual(saved);
        }
    }

    private byte[] SerializedInput => ProtocolSerializer.Write(CopyInputTo(new()));

    /// <summary>Shows the default settings for a new alliance, with a random flag.</summary>
    public void ShowNewAlliance()
    {
        SetFormMode(isNew: true);
        m_InputAllianceName.PlainText = "";
        LimitNameLength(); // Also updates the character counter
        m_InputAllianceDeclaration.Editable = true;
        m_InputAllianceDeclaration.PlainText = Localize(Texts.DefaultAllianceRecruiting);
        LimitDeclarationLength(); // Also updates the character counter
        ShowPrice();

        _joinType.SelectAt(0);
        _minCups.SelectAt(0);
        _minLevel.SelectAt(0);
        _language.Select(row => row.Sort == PlayerContext.UserBase.Language);

        SelectRandomFlag();
        ShowFlag();
    }

    private void SelectRandomFlag()
    {
        // Choose one of the first backgrounds. If the configured number is 10, only the first 9 are used.
        int backgroundCount = ConfigDataMgr.Instance.GetCoefficient("AllianceHeadRandomTop", 10) - 1;
        _flagBackground.SelectAt(Random.Shared.Next(backgroundCount));

        // Leave out the first option, which is a flag without a symbol, and the last symbol.
        const int firstSymbol = 1;
        int lastSymbol = Math.Max(_flagSymbol.Count - 1, firstSymbol);
        _flagSymbol.SelectAt(Random.Shared.Next(firstSymbol, lastSymbol));
    }

    /// <summary>Shows the settings of the player's alliance.</summary>
    public void ShowOwnAlliance()
    {
        Alliance? alliance = Model.MyAllianceInfoData.alliance;
        if (alliance == null) return;

        SetFormMode(isNew: false);
        m_SaveAllianceSetting.Visible = Model.CanManage;
        m_InputAllianceDeclaration.Editable = Model.CanManage;
        m_AllianceNameText.PlainText = alliance.allianceName;
        m_InputAllianceDeclaration.PlainText = alliance.allianceMessage;
        LimitDeclarationLength(); // Also updates the character counter

        // For the join type, an alliance stores the option's value. For everything else, it stores the option's number (Sort).
        _joinType.Select(row => row.Value == (int)alliance.joinType);
        _minCups.Select(row => row.Sort == alliance.joinCup);
        _minLevel.Select(row => row.Sort == alliance.joinLevel);
        _language.Select(row => row.Sort == alliance.allianceflag);
        _flagBackground.Select(row => row.Sort == alliance.flagBG);
        _flagSymbol.Select(row => row.Sort == alliance.flagDP);
        ShowFlag();

        // Remember what the form contains now, so that changes can be detected later.
        _originalAllianceId = alliance.allianceId;
        _originalInput = SerializedInput;
    }

    /// <summary>Shows the price, in red if the player doesn't have enough diamonds.</summary>
    public void ShowPrice()
    {
        bool canPay = PlayerContext.UserBase.Diamond >= CreationPrice;
        m_Price.Text = $"{CreationPrice}";
        m_Price.Color = canPay ? SKColors.White : Theme.Color("bad");
    }

    private static ItemPicker<AllianceJoinConditionConfig> CreateConditionPicker(int type, List pages, Button left, Button right)
    {
        IEnumerable<AllianceJoinConditionConfig>? rows =
            ConfigDataMgr.Instance.AllianceJoinConditionConfigs.Value?[type]?.Values;
        return new(pages, left, right, rows, ShowPage);

        void ShowPage(Node page, AllianceJoinConditionConfig row)
        {
            string text = type == JoinTypeCondition ? GetJoinTypeName(row.Value) : $"{row.Value}";
            ((UI_NormalPageTurnItem)page).Show(text);
        }
    }

    private ItemPicker<NationalityLanguageSettingConfig> CreateLanguagePicker()
    {
        IEnumerable<NationalityLanguageSettingConfig>? rows =
            ConfigDataMgr.Instance.getLanguageOrNationalByType(LanguageRows)?.Values;
        return new(m_LanguageChoose, m_LanguageLeftBtn, m_LanguageRightBtn, rows, ShowPage);

        static void ShowPage(Node page, NationalityLanguageSettingConfig row) =>
            ((UI_NormalPageTurnItem)page).Show(row.Name, PathUtil.GetLanguageIconById(row.Sort));
    }

    private static string GetJoinTypeName(int joinType) =>
        joinType == (int)ALLIANCE_JOIN_TYPE.PUBLIC_JOIN ? Texts.OpenToAll : Texts.ByApproval;

    /// <param name="getIcon">Returns the icon for the ID of a background or symbol.</param>
    private static ItemPicker<AllianceHeadListConfig> CreateFlagPicker(
        int type, List pages, Button left, Button right, Func<int, string> getIcon)
    {
        IEnumerable<AllianceHeadListConfig>? rows = ConfigDataMgr.Instance.AllianceHeadListConfigs.Value?[type]?.Values;
        return new(pages, left, right, rows, ShowPage, enlargesSelection: true);

        void ShowPage(Node page, AllianceHeadListConfig row) =>
            ((UI_FlagPageTurnItem)page).m_image.Icon = row.Sort == 0 ? "" : getIcon(row.Sort);
    }

    private void SetFormMode(bool isNew)
    {
        m_AllianceNameTips.Visible = isNew;
        m_CreateAllianceBtn.Visible = isNew;
        m_AllianceNameBg.Visible = !isNew;
        m_SaveAllianceSetting.Visible = !isNew;
        m_Gray.Visible = false;
    }

    private void ShowFlag()
    {
        int background = _flagBackground.Selected.Sort;
        int symbol = _flagSymbol.Selected.Sort;
        m_FlagBg.Icon = PathUtil.GetAllianceFlagBg(background);
        m_FlagIcon.Visible = symbol != 0;
        if (symbol != 0)
            m_FlagIcon.Icon = PathUtil.GetAllianceFlagIcon(symbol);
    }

    /// <summary>
    /// Shortens a name that's too long, and grays out the button for creating the alliance if the name is too short.
    /// </summary>
    private void LimitNameLength()
    {
        int length = InputLimits.LimitLength(m_InputAllianceName, MaxNameLength, m_AllianceNameWordNumber);
        m_Gray.Visible = length < MinNameLength;
    }

    private void LimitDeclarationLength() =>
        InputLimits.LimitLength(m_InputAllianceDeclaration, MaxDeclarationLength, m_AllianceDeclarationWordNumber);

    private void ConfirmCreation()
    {
        if (!InputLimits.CheckForbiddenWords(m_InputAllianceDeclaration)) return;
        if (!InputLimits.CheckForbiddenWords(m_InputAllianceName)) return;

        string name = m_InputAllianceName.Text.Trim();
        if (Encoding.UTF8.GetByteCount(name) < MinNameLength)
            TipsUtil.OpenTips(name == "" ? Texts.EnterNameFirst : Texts.AllianceNameLength);
        else if (PlayerContext.CheckDiamonds(CreationPrice))
            PopUpUtil.Confirm(Texts.AskCreateAlliance, () => SendCreationRequest(name), Texts.CreateAlliance);
    }

    private void SendCreationRequest(string name)
    {
        SetAllianceCreate request = ProtocolSerializer.ConvertTo<SetAllianceCreate>(CopyInputTo(new()));
        request.allianceName = name;
        request.allianceNotice = Localize(Texts.DefaultAllianceNotice);
        Model.SetAllianceCreate(request);
    }

    private void SaveSettings()
    {
        if (!InputLimits.CheckForbiddenWords(m_InputAllianceDeclaration)) return;
        Model.SetAllianceSetup(CopyInputTo(Model.CreateSettingsRequest()));
    }

    /// <summary>Copies everything but the name from the form to a request, and returns the request.</summary>
    private SetAllianceSetup CopyInputTo(SetAllianceSetup request)
    {
        request.allianceMessage = m_InputAllianceDeclaration.Text;
        // For the join type, the server expects the option's value. For everything else, it expects the option's number (Sort).
        request.joinType = (ALLIANCE_JOIN_TYPE)_joinType.Selected.Value;
        request.joinCup = _minCups.Selected.Sort;
        request.joinLevel = _minLevel.Selected.Sort;
        request.allianceFlag = _language.Selected.Sort;
        request.flagBG = _flagBackground.Selected.Sort;
        request.flagDP = _flagSymbol.Selected.Sort;
        return request;
    }
}

public partial class UI_NormalPageTurnItem
{
    public void Show(string text, string icon = "")
    {
        m_Icon.Icon = icon;
        m_text.Text = text;
    }
}
