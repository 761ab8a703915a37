/*
 * Lists languages or flags, depending on the page of m_c1, and asks before changing the current
 * one. Refresh loads cfgList, and RenderRow fills the cells from it by index. Clicking a row other
 * than the current one highlights it and opens a popup, whose OK action passes the row to
 * InfoSettingData.
 */
using Common;

namespace Set;

/// <summary>Lets the player select the language, or the clan whose flag is shown on the profile.</summary>
public partial class UI_LanguageNtionality
{
    private List<NationalityLanguageSettingConfig> cfgList = [];
    private NationalityLanguageSettingConfig? _clicked;

    private static InfoSettingData Settings => PlayerContext.Instance.InfoSettingData;

    private bool ShowsLanguages => m_c1.SelectedPage == "languages";

    public void Refresh()
    {
        _clicked = null;
        int type = ShowsLanguages ? InfoSettingData.LanguageType : InfoSettingData.FlagType;
        var rows = ConfigDataMgr.Instance.getLanguageOrNationalByType(type);
        // Hidden rows are dropped, so an index in cfgList isn't the row's Sort number. A missing
        // table gives an empty list.
        cfgList = rows?.Values.Where(row => row.IsShow == 1).ToList() ?? [];
        RedrawRows();
    }

    // Setting the count fills all rows again, even if it stays the same.
    private void RedrawRows() => m_LanguageList.ItemCount = cfgList.Count;

    protected override void OnBuilt()
    {
        m_c1.Changed.Add(Refresh);
        m_BtnBack.Clicked.Set(() => Visible = false);
        m_LanguageList.SetRowRenderer<UI_SelectFlag>(RenderRow);
        // Redraws without reloading, which keeps the highlighted row. Refresh would clear it.
        UIManager.Instance.SubscribeToRefresh(RedrawRows, Scope);
    }

    private void RenderRow(int index, UI_SelectFlag cell)
    {
        NationalityLanguageSettingConfig row = cfgList[index];
        int current = ShowsLanguages ? PlayerContext.UserBase.Language : PlayerContext.UserBase.NationalFlag;
        // With Language 3, the row whose Sort is 3 gets the check mark, and clicking it only
        // closes the picker.
        bool isCurrent = row.Sort == current;
        cell.m_Flag.Url = PathUtil.GetCommonIconURL(row.Icon);
        cell.m_Language.Text = row.Name;
        // The current row has a check mark, and the row that was clicked last is highlighted.
        cell.m_Gou.Visible = isCurrent;
        cell.m_SelectLight.Visible = row == _clicked;
        cell.Clicked.Set(() =>
        {
            if (isCurrent)
                Visible = false;
            else
                OnClickItem(row);
        });
    }

    private void OnClickItem(NationalityLanguageSettingConfig row)
    {
        _clicked = row;
        RedrawRows();
        PopUpUtil.OpenPopUp(
            fromPackage: false, row.SwitchTitle, row.SwitchPrompt, MessageBoxStyleType.OK_CANCLE,
            okTitle: row.SwitchConfirm, okAction: Change, cancleTitle: row.SwitchCancel);

        void Change()
        {
            // Decided by the row itself, so the page shown when the player confirms doesn't
            // matter.
            if (row.Type == InfoSettingData.FlagType)
                Settings.ChangeFlag(row);
            else
                Settings.ChangeLanguage(row);
        }
    }
}
