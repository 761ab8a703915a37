/*
 * Lists PvP fights in one of two modes: the battle log or the defense report.
 * FightLogUITask.Refresh reads the "type" parameter and calls ShowByType, which takes its data
 * from PlayerContext and has ListFights bind each row to a UI_FightLogItem. Rows read from the
 * list that was current at that moment, and PlayerContext replaces its lists when it loads new
 * ones, so new data needs another Refresh. Closing the panel marks the attacks as seen in
 * PlayerContext.
 */
using Common;
using PVP;

namespace PVP
{
    /// <summary>The arena's battle log, or the report of attacks while the player was away.</summary>
    public partial class UI_FightLog : IClosablePanel
    {
        public const int AllFights = 0;

        private const float LongList = 820, ShortList = 560;

        private static PlayerContext Player => PlayerContext.Instance;

        public void Init(Action close)
        {
            Button[] closeButtons = [m_closeButton, m_Def.m_Close, m_Any];
            foreach (Button button in closeButtons)
                button.Clicked.Set(CloseLog);

            void CloseLog()
            {
                close();
                // Clears the new marks in both logs. Unless a daily gift is waiting, it also
                // requests another defense report, which won't pop up.
                Player.MarkAttacksAsSeen();
            }
        }

        /// <param name="type">0 for the battle log, anything else for the defense report.</param>
        public void ShowByType(int type)
        {
            bool isReport = type != AllFights;
            m_BoxName.Text = isReport ? Texts.DefenseReport : Texts.BattleLog;
            m_LogList.Height = isReport ? ShortList : LongList;

            m_Def.Visible = isReport;
            // A total of exactly 0 gets the title for lost cups.
            m_Def.m_Title.Text = Player.DefDeltaCup > 0 ? Texts.CupsGained : Texts.CupsLost;
            VelkUtil.SetText4Value(Player.DefDeltaCup, m_Def.m_Cup);

            ListFights(isReport ? Player.DefLogList : Player.WarLogList);
            // Don't say that there are no fights while the log is still loading.
            bool isLoaded = isReport || Player.IsWarLogLoaded;
            m_Tip.Visible = isLoaded && m_LogList.ItemCount == 0;
        }

        /// <summary>Lists the fights, newest first.</summary>
        private void ListFights(IReadOnlyList<PlayerContext.WarLogData> fights)
        {
            // The index is mirrored because the log is stored oldest first: with 5 fights, row 0
            // shows fights[4] and row 4 shows fights[0].
            m_LogList.SetRowRenderer<UI_FightLogItem>((index, row) => row.Show(fights[fights.Count - 1 - index]));
            m_LogList.ItemCount = fights.Count;
        }
    }

    public partial class UI_FightLogItem
    {
        public void Show(PlayerContext.WarLogData fight)
        {
            PvpLog log = fight.log;
            m_New.Visible = fight.isNew;
            m_Time.Text = VelkUtil.GetTimeStringNormal(log.createtime);
            ShowOpponent(log.UserInfo ?? new());
            ShowResult(log);

            m_FightBack.Visible = log.isShowRevenge != 0;
            // The handler holds this fight's ID, so it has to be set again whenever the row shows
            // another fight.
            m_FightBack.Clicked.Set(() => PlayerContext.Instance.GetPvpRevenge(log.pvpId));
        }

        private void ShowOpponent(UserSummary opponent)
        {
            m_UserName.PlainText = opponent.name;
            // IDs of 0 or less skip the icon lookup.
            m_Head.Url = opponent.avatar > 0 ? PathUtil.GetHeadIconById(opponent.avatar) : "";
            m_ElementFr.Url = opponent.avatarFrame > 0 ? PathUtil.GetHeadIconById(opponent.avatarFrame) : "";
        }

        private void ShowResult(PvpLog log)
        {
            bool isAttack = log.isAttack != 0;
            bool won = log.isWin != 0;
            string side = Localize(isAttack ? Texts.Attack : Texts.Defense);
            string reason = Localize(log.isRevenge != 0 ? Texts.RevengeAttack : Texts.NormalAttack);
            m_Type.Text = $"{side} {reason}";
            m_ChangeColor.SelectedPage = won ? "won" : "lost";
            m_State.Text = won ? Texts.Victory : Texts.Defeat;

            VelkUtil.SetText4Value(log.addCup, m_DeltaCup);
            VelkUtil.SetText4Value(log.addFood, m_Foodstuff);
            VelkUtil.SetText4Value(log.addOre, m_Mineral);

            // Resources are only plundered if the attacker wins.
            bool hasAttackerWon = isAttack == won;
            // The win flag is from the player's side, so the attacker has won when both flags
            // match: an attack that was won, or a defense that was lost. A successful defense
            // gives false == true and hides food and ore.
            m_Foodstuff.Visible = hasAttackerWon;
            m_Icon3.Visible = hasAttackerWon;
            m_Mineral.Visible = hasAttackerWon;
            m_Icon4.Visible = hasAttackerWon;
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.FightLog, Group = 3, Order = 2, Modal = true)]
    public sealed class FightLogUITask(string name) : PanelTask<UI_FightLog>(name)
    {
        public override void Refresh() => panel.ShowByType(GetStructParam("type", UI_FightLog.AllFights));
    }
}
