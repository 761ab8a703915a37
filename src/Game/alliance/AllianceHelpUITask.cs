/*
 * Lists the help requests held by the alliance model and lets the player answer one or all of
 * them. Clicks only call the model's SetAllianceHelp; the rows, the daily coin counter and the
 * buttons change when Refresh reads the model again.
 */
using Common;
using UIPrefab;

namespace VelkGame
{
    /// <summary>The other members' requests for help.</summary>
    [Screen(ComDef.AllianceHelpUI, ResourceBar = ResourceLabShowType.Alliance)]
    public sealed class AllianceHelpUITask(string name) : PanelTask<UI_Canvas_AllianceHelp>(name)
    {
        protected override Node CloseButton => panel.m_BackBtn;

        public override void Refresh() => panel.Refresh();
    }
}

namespace UIPrefab
{
    public partial class UI_Canvas_AllianceHelp
    {
        private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

        protected override void OnBuilt()
        {
            m_HelpAllBtn.Clicked.Set(() => Model.SetAllianceHelp(AllianceModuleData.AllRequests));
            // Rows read the model's current list by index, so ItemCount has to be set again
            // whenever that list changes.
            m_ListScro.SetRowRenderer<UI_AllianceHelpItem>((index, row) => row.Show(Model.AllianceHelps[index]));
        }

        public void Refresh()
        {
            m_AllianceCurrency.Text = $"{Model.DailyRewardCount}/{ConfigDataMgr.Instance.MaxDailyHelpCoins}";
            m_ListScro.ItemCount = Model.AllianceHelps.Count;
            m_HelpAllBtn.Visible = m_ListScro.ItemCount > 0;
            // The hint takes the button's place when there is nothing to help with.
            m_Tips.Visible = !m_HelpAllBtn.Visible;
        }
    }

    public partial class UI_AllianceHelpItem : IMemberAvatar
    {
        private const string BuildingHelp = "1";

        public void Show(AllianceHelp help)
        {
            this.ShowAvatar(help.avatar, help.avatarFrame);
            m_MemberLevelText.Text = $"{help.userLevel}";
            m_MemberNameText.PlainText = help.userName;

            // Any type other than "1" is worded as research.
            string format = help.helpType == BuildingHelp ? Texts.Upgrading : Texts.Researching;
            m_HelpContent.Text = Localize(format, AllianceModuleData.GetHelpTargetName(help.helpType, help.showId));

            // The bar shows the help still needed, so it shrinks: with 3 of 10 times done, it
            // stands at 7 and reads "7/10".
            int timesLeft = help.maxTimes - help.helpTimes;
            m_HelpProgress.Max = help.maxTimes;
            m_HelpProgress.Value = timesLeft;
            m_HelpCount.Text = $"{timesLeft}/{help.maxTimes}";
            m_HelpBtn.Clicked.Set(() => PlayerContext.Instance.AllianceModuleData.SetAllianceHelp(help.helpId));
        }
    }
}
