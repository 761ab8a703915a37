using System.Text;
using Client;
using Common;
using SkiaSharp;

namespace UIPrefab;

/// <summary>The form for creating an alliance or changing the settings of the player's own.</summary>
public partial class UI_Panel_AllianceChangeInfo
{
    private const int ShortestName = 2, LongestName = 20, LongestDeclaration = 140;
    private const int Cups = 1, Level = 2, Joining = 3;
    private const int Grounds = 1, Signs = 2;
    private const int Languages = 2;

    private ItemPicker<AllianceJoinConditionConfig> _joining = null!, _cups = null!, _level = null!;
    private ItemPicker<NationalityLanguageSettingConfig> _language = null!;
    private ItemPicker<AllianceHeadListConfig> _ground = null!, _sign = null!;
    private byte[] _unchanged = [];
    private int _alliance;

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    private static int Cost => ConfigDataMgr.Instance.GetCoefficient("AllianceCreateConsume");

    protected override void OnBuilt()
    {
        m_InputAllianceName.Changed.Add(_ => ShowNameLength());
        m_InputAllianceDeclaration.Changed.Add(_ => ShowDeclarationLength());
        m_CreateAllianceBtn.Clicked.Set(Create);
        m_SaveAllianceSetting.Clicked.Set(Save);

        _joining = Condition(Joining, m_RecruitmentModeChoose, m_RecruitmentModeLeftBtn, m_RecruitmentModeRightBtn);
        _cups = Condition(Cups, m_NeedCupChoose, m_NeedCupLeftBtn, m_NeedCupRightBtn);
        _level = Condition(Level, m_NeedLevelChoose, m_NeedLevelLeftBtn, m_NeedLevelRightBtn);
        _language = new(
            m_LanguageChoose, m_LanguageLeftBtn, m_LanguageRightBtn,
            ConfigDataMgr.Instance.getLanguageOrNationalByType(Languages)?.Values,
            (page, row) => ((UI_NormalPageTurnItem)page).Show(row.Name, PathUtil.GetLanguageIconById(row.Sort)));
        _ground = Part(Grounds, m_FlagBgChoose, m_FlagBgLeftBtn, m_FlagBgRightBtn, PathUtil.GetAllianceFlagBg);
        _sign = Part(Signs, m_FlagIconChoose, m_FlagIconLeftBtn, m_FlagIconRightBtn, PathUtil.GetAllianceFlagIcon);
        _ground.Changed = _sign.Changed = ShowFlag;
    }

    /// <summary>Whether there are unsaved changes to the alliance's settings.</summary>
    public bool IsChanged => Model.MayManage && _alliance == Model.Settings().allianceId && !Written.SequenceEqual(_unchanged)
        && !ProtocolSerializer.Write(Fill(Model.Settings())).AsSpan().SequenceEqual(ProtocolSerializer.Write(Model.Settings()));

    private byte[] Written => ProtocolSerializer.Write(Fill(new()));

    /// <summary>Shows the default settings for a new alliance, with a random flag.</summary>
    public void Found()
    {
        Switch(founds: true);
        m_InputAllianceName.PlainText = "";
        ShowNameLength();
        m_InputAllianceDeclaration.Editable = true;
        m_InputAllianceDeclaration.PlainText = Localize(Texts.DefaultAllianceRecruiting);
        ShowDeclarationLength();
        ShowPrice();
        _joining.SelectAt(0);
        _cups.SelectAt(0);
        _level.SelectAt(0);
        _language.Select(row => row.Sort == PlayerContext.UserBase.Language);
        _ground.SelectAt(Random.Shared.Next(ConfigDataMgr.Instance.GetCoefficient("AllianceHeadRandomTop", 10) - 1));
        // Start at 1 to skip the flag without a symbol.
        _sign.SelectAt(Random.Shared.Next(1, Math.Max(_sign.Count - 1, 1)));
        ShowFlag();
    }

    /// <summary>Shows the settings of the player's alliance.</summary>
    public void Change()
    {
        if (Model.MyAllianceInfoData.alliance is not { } alliance) return;
        Switch(founds: false);
        m_SaveAllianceSetting.Visible = m_InputAllianceDeclaration.Editable = Model.MayManage;
        m_AllianceNameText.PlainText = alliance.allianceName;
        m_InputAllianceDeclaration.PlainText = alliance.allianceMessage;
        ShowDeclarationLength();
        _joining.Select(row => row.Value == (int)alliance.joinType);
        _cups.Select(row => row.Sort == alliance.joinCup);
        _level.Select(row => row.Sort == alliance.joinLevel);
        _language.Select(row => row.Sort == alliance.allianceflag);
        _ground.Select(row => row.Sort == alliance.flagBG);
        _sign.Select(row => row.Sort == alliance.flagDP);
        ShowFlag();
        (_alliance, _unchanged) = (alliance.allianceId, Written);
    }

    /// <summary>Shows the price, in red if the player doesn't have enough diamonds.</summary>
    public void ShowPrice()
    {
        m_Price.Text = $"{Cost}";
        m_Price.Color = PlayerContext.UserBase.Diamond < Cost ? Theme.Color("bad") : SKColors.White;
    }

    private static ItemPicker<AllianceJoinConditionConfig> Condition(int type, List pages, Button left, Button right) => new(
        pages, left, right, ConfigDataMgr.Instance.AllianceJoinConditionConfigs.Value?[type]?.Values,
        (page, row) => ((UI_NormalPageTurnItem)page).Show(
            type != Joining ? $"{row.Value}"
            : row.Value == (int)ALLIANCE_JOIN_TYPE.PUBLIC_JOIN ? Texts.OpenToAll
            : Texts.ByApproval));

    private static ItemPicker<AllianceHeadListConfig> Part(
        int type, List pages, Button left, Button right, Func<int, string> picture) => new(
        pages, left, right, ConfigDataMgr.Instance.AllianceHeadListConfigs.Value?[type]?.Values,
        (page, row) => ((UI_FlagPageTurnItem)page).m_image.Icon = row.Sort == 0 ? "" : picture(row.Sort),
        enlargesSelection: true);

    private void Switch(bool founds)
    {
        m_AllianceNameBg.Visible = m_SaveAllianceSetting.Visible = !founds;
        m_AllianceNameTips.Visible = m_CreateAllianceBtn.Visible = founds;
        m_Gray.Visible = false;
    }

    private void ShowFlag()
    {
        m_FlagBg.Icon = PathUtil.GetAllianceFlagBg(_ground.Selected.Sort);
        m_FlagIcon.Visible = _sign.Selected.Sort != 0;
        if (m_FlagIcon.Visible) m_FlagIcon.Icon = PathUtil.GetAllianceFlagIcon(_sign.Selected.Sort);
    }

    private void ShowNameLength() =>
        m_Gray.Visible = InputLimits.LimitLength(m_InputAllianceName, LongestName, m_AllianceNameWordNumber) < ShortestName;

    private int ShowDeclarationLength() =>
        InputLimits.LimitLength(m_InputAllianceDeclaration, LongestDeclaration, m_AllianceDeclarationWordNumber);

    private void Create()
    {
        if (!InputLimits.CheckForbiddenWords(m_InputAllianceDeclaration) || !InputLimits.CheckForbiddenWords(m_InputAllianceName))
            return;
        string name = m_InputAllianceName.Text.Trim();
        if (Encoding.UTF8.GetByteCount(name) < ShortestName)
            TipsUtil.OpenTips(name == "" ? Texts.EnterNameFirst : Texts.AllianceNameLength);
        else if (PlayerContext.CheckDiamonds(Cost))
            PopUpUtil.Confirm(Texts.AskCreateAlliance, Send, Texts.CreateAlliance);

        void Send()
        {
            SetAllianceCreate form = ProtocolSerializer.As<SetAllianceCreate>(Fill(new()));
            form.allianceName = name;
            form.allianceNotice = Localize(Texts.DefaultAllianceNotice);
            Model.SetAllianceCreate(form);
        }
    }

    private void Save()
    {
        if (!InputLimits.CheckForbiddenWords(m_InputAllianceDeclaration)) return;
        Model.SetAllianceSetup(Fill(Model.Settings()));
    }

    private SetAllianceSetup Fill(SetAllianceSetup form)
    {
        form.allianceMessage = m_InputAllianceDeclaration.Text;
        form.joinType = (ALLIANCE_JOIN_TYPE)_joining.Selected.Value;
        form.joinCup = _cups.Selected.Sort;
        form.joinLevel = _level.Selected.Sort;
        form.allianceFlag = _language.Selected.Sort;
        form.flagBG = _ground.Selected.Sort;
        form.flagDP = _sign.Selected.Sort;
        return form;
    }
}

public partial class UI_NormalPageTurnItem
{
    public void Show(string words, string icon = "")
    {
        m_Icon.Icon = icon;
        m_text.Text = words;
    }
}
