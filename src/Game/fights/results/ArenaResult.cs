/*
 * Fills the arena's victory and defeat screens through an interface that both implement, so that
 * one set of helpers serves them. When the banner's animation reaches its label, Refresh reveals
 * the content, calls ShowResult and, except for a victory between seasons, runs the score from its
 * old to its new value. The arena data must already hold the new score by then, because the old
 * one is calculated from it. Confirming leaves the fight; after a victory, it also broadcasts
 * OpenMain.
 */
using Common;

namespace Common
{
    /// <summary>The controls that the victory and defeat screens of the arena have in common.</summary>
    internal interface IArenaResult
    {
        UI_SimpleHead m_SimpleHead { get; }
        Text m_UserName { get; }
        Text m_Score { get; }
        Text m_JiaBeishu { get; }
        Text m_nquanqiu { get; }
        Text m_GlobalRank { get; }
        Text m_LianMengName { get; }
        UI_FlagCell m_Flag { get; }
        List m_ResList { get; }
        Text m_NoLoot { get; }
    }

    public partial class UI_PvpWin : IArenaResult
    {
        protected override void OnBuilt()
        {
            m_Wings.m_t0.SetHook(FightResult.BannerShown, Refresh);
            m_Confirm.Clicked.Set(Close);
        }

        private void Refresh()
        {
            PlayerContext.ArenaData arena = PlayerContext.Instance.arenaData;
            this.SetContentVisible(true);
            m_arrive.Play();
            // Has to run before the season check: it shows m_NoLoot if there are no rewards, and
            // the check hides that label again between seasons.
            this.ShowResult(arena.WinScore, WorldMap.Instance.DynamicDrop);

            // Between seasons, a victory gives no cups and no rewards.
            bool isSeasonRunning = arena.seasoning;
            Text cups = m_JiaBeishu;
            cups.Visible = isSeasonRunning;
            m_ResList.Visible = isSeasonRunning;
            m_Resulting.Visible = !isSeasonRunning;
            if (isSeasonRunning) this.AnimateScore(arena.WinScore);
            else m_NoLoot.Visible = false;
        }

        private static void Close()
        {
            // LeaveFight looks up the screen by name to keep a snapshot of it, so the screen must
            // still be open here.
            FightResult.LeaveFight(ComDef.PvpWinUITask);
            EventManager.BrocastT(ComDef.EMArenaEventType.OpenMain);
        }
    }

    public partial class UI_PvpLose : IArenaResult
    {
        protected override void OnBuilt()
        {
            m_Wings.m_t0.SetHook(FightResult.BannerShown, Refresh);
            m_Confirm.Clicked.Set(() => FightResult.LeaveFight(ComDef.PvpLoseUITask));
        }

        private void Refresh()
        {
            PlayerContext.ArenaData arena = PlayerContext.Instance.arenaData;
            this.SetContentVisible(true);
            m_arrive.Play();

            // Entries with a count of 0 are left out, so a list of nothing else ends up empty and
            // m_NoLoot appears.
            List<Item> rewards = WorldMap.Instance.DynamicDrop.FindAll(reward => reward.count != 0);
            this.ShowResult(arena.LoseScore, rewards);
            if (arena.gradeSafe == GRADESAFE.GRADE_SAFE)
            {
                // Replaces the cup change that ShowResult has just written to this control, so it
                // must come after that call.
                Text cups = m_JiaBeishu;
                cups.Text = Texts.LeagueProtected;
                cups.Color = Theme.Color("gold");
            }
            this.AnimateScore(arena.LoseScore);
        }
    }
}

namespace VelkGame
{
    internal static class ArenaResult
    {
        private const float ScoreSeconds = 2;

        /// <summary>Shows the player's score before the fight, the cups that were won or lost, and the rewards.</summary>
        public static void ShowResult(this IArenaResult screen, int gainedCups, List<Item> rewards)
        {
            PlayerContext.ArenaData arena = PlayerContext.Instance.arenaData;
            screen.m_SimpleHead.ShowPlayer();
            screen.m_UserName.PlainText = PlayerContext.UserBase.Nickname ?? "";
            ShowAlliance(screen, PlayerContext.Instance.AllianceModuleData.MyAllianceInfoData.alliance);

            // Subtracting the change gives the score before the fight: 1020 after gaining 20 shows
            // 1000, and 985 after a change of −15 also shows 1000.
            screen.m_Score.Text = $"{arena.Score - gainedCups}";
            Text cups = screen.m_JiaBeishu;
            VelkUtil.SetText4Value(gainedCups, cups);
            Text worldRankLabel = screen.m_nquanqiu;
            worldRankLabel.Visible = arena.IsRanked;
            screen.m_GlobalRank.Visible = arena.IsRanked;
            screen.m_GlobalRank.Text = $"{arena.GlobalRank}";

            // The renderer indexes this call's rewards, so ItemCount mustn't exceed their number.
            screen.m_ResList.SetRowRenderer<UI_ResCell>((index, item) => item.Refresh(index, rewards[index]));
            screen.m_ResList.ItemCount = rewards.Count;
            screen.m_NoLoot.Visible = rewards.Count == 0;
        }

        /// <summary>
        /// Starts at the value that ShowResult put in m_Score, so the number doesn't jump.
        /// </summary>
        public static void AnimateScore(this IArenaResult screen, int gainedCups)
        {
            int score = PlayerContext.Instance.arenaData.Score;
            VelkUtil.PlayTextAnim3(screen.m_Score, score - gainedCups, score, ScoreSeconds, "{0}");
        }

        /// <summary>
        /// Without an alliance, hides the name and flag and returns before reading its data.
        /// </summary>
        private static void ShowAlliance(IArenaResult screen, Alliance? alliance)
        {
            screen.m_LianMengName.Visible = alliance != null;
            screen.m_Flag.Visible = alliance != null;
            if (alliance == null) return;

            screen.m_LianMengName.PlainText = alliance.allianceName;
            screen.m_Flag.Show(alliance.flagBG, alliance.flagDP);
        }
    }
}
