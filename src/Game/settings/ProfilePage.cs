/*
 * Fills the profile page and opens the pickers that belong to it. Init wires the buttons and row
 * renderers, and has to run before Refresh, which copies the current user data into the controls
 * and sets the list counts. The pickers are created on demand and kept in one shared list, so
 * CloseDialogs can hide them all without knowing their types. The name dialog is a separate screen
 * opened through UIManager, so it isn't in that list.
 */
namespace Set;

public partial class UI_PlayerInfo
{
    /// <summary>The pickers and dialogs that have been used so far.</summary>
    private readonly List<Node> _dialogs = [];

    private static InfoSettingData Settings => PlayerContext.Instance.InfoSettingData;
    private static UserBase User => PlayerContext.UserBase;

    /// <param name="page">The component to which the pickers are added when they open.</param>
    public void Init(Component page)
    {
        Action openPortraits = CreateOpenAction(page, UI_HeadPicModify.CreateInstance, picker => picker.Refresh());
        Action openLanguages = CreateOpenAction(page, UI_LanguageNtionality.CreateInstance, picker => picker.Refresh());
        Action openGiftCode = CreateOpenAction(page, UI_GiftBag.CreateInstance, dialog => dialog.Refresh());
        Action openAccounts = CreateOpenAction(page, UI_AccountBinding.CreateInstance, accounts => accounts.Refresh());

        m_Player.m_Select.Clicked.Set(openPortraits);
        m_Player.m_Btn_ModifyName.Clicked.Set(() => UIManager.Instance.Open(ComDef.ChangeNameUITask, push: false));
        m_DetailedInf.m_Language.Clicked.Set(openLanguages);
        m_DetailedInf.m_ExchangeCode.Clicked.Set(openGiftCode);
        m_DetailedInf.m_Accounts.Clicked.Set(openAccounts);
        m_DetailedInf.m_Invite.Clicked.Set(() => TipsUtil.OpenTips(Texts.InvitingNotPossible));

        m_DetailedInf.m_ListLab1.SetRowRenderer<UI_InfoContent>((index, row) => row.UpdateCell(Settings.InfoList[index]));
        m_DetailedInf.m_ListLab2.SetRowRenderer<UI_InfoContent>((index, row) => row.UpdateCell(Settings.InfoList2[index]));
    }

    public void Refresh()
    {
        m_Player.m_Head.Show(User.Avatar, User.AvatarFrame, User.Level);
        m_Player.m_Name.PlainText = User.Nickname ?? "";
        m_Player.m_Vip.m_Vip_2.Text = $"{PlayerContext.Instance.vipData.m_VIPLevel}";
        if (Settings.getNationalitySettingConfig(User.NationalFlag) is { } flag)
            m_Player.m_Flag.Url = PathUtil.GetCommonIconURL(flag.Icon);

        // A requirement of 0 means the top level. It's tested before the division below, which
        // would otherwise have a zero divisor.
        int neededExp = Settings.getUpLevelExp();
        bool isMaxLevel = neededExp == 0;
        m_Player.m_ExpSlider.m_Experience.Text = isMaxLevel ? "MAX" : $"{User.Exp}/{neededExp}";
        m_Player.m_ExpSlider.Max = 1;
        // The bar's range is 0 to 1, so this is a fraction: 150 of 600 gives 0.25. Without the
        // cast, integer division would give 0 until the level is complete.
        m_Player.m_ExpSlider.Value = isMaxLevel ? 1 : (double)User.Exp / neededExp;

        m_Player.m_RedPoint.Visible = Settings.CheckPlayerInfoRedPoint();
        // Setting the counts redraws all rows.
        m_DetailedInf.m_ListLab1.ItemCount = Settings.InfoList.Count;
        m_DetailedInf.m_ListLab2.ItemCount = Settings.InfoList2.Count;
    }

    public void CloseDialogs()
    {
        // Hides the panels but keeps them, so the next click shows the same instance again.
        foreach (Node dialog in _dialogs) dialog.Visible = false;
    }

    /// <summary>Returns an action that opens a panel in front of the page. The panel is created on first use.</summary>
    private Action CreateOpenAction<T>(Component page, Func<T> create, Action<T> refresh) where T : Component
    {
        // Captured by the returned action, so each call of this method has its own panel, which
        // lives as long as the action does.
        T? panel = null;
        return () =>
        {
            if (panel == null)
            {
                panel = create();
                page.Add(panel);
                panel.Center();
                _dialogs.Add(panel);
            }
            panel.Visible = true;
            // Runs on every opening, not just the first, so a reused panel doesn't show old data.
            refresh(panel);
        };
    }
}

public partial class UI_InfoContent
{
    public void UpdateCell(InfoData info)
    {
        m_Head.Text = info.key;

        // There are two controls for the value, one of them with an icon. Show the one that's needed.
        m_Foot1.Visible = !info.icon;
        m_Foot2.Visible = info.icon;
        string value = info.value == "" ? "–" : info.value;
        m_Foot1.m_Foot.PlainText = value;
        m_Foot2.m_Foot.PlainText = value;
    }
}
