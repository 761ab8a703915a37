/*
 * Fills a reward window with two pages, one for arena grades and one for bands of ranks.
 * RankRewardUITask drives it: Refresh binds both lists to the config tables, then ShowByType picks
 * the page and scrolls the grade list. Each list's renderer hands a row its config entry and
 * whether that entry is the player's own. Both kinds of rows draw their items through
 * Rewards.ShowReward. The player's grade and rank are read anew from PlayerContext on each
 * refresh.
 */
using Common;
using PVP;

namespace PVP
{
    /// <summary>The rewards for each grade and rank in the arena. The player's own grade and rank are highlighted.</summary>
    public partial class UI_RankReward : IClosablePanel
    {
        public const int GradePage = 0, RankPage = 1;

        public void Init(Action close)
        {
            m_closeButton.Clicked.Set(close);
            m_levelBtn.Clicked.Set(() => ShowPage(GradePage));
            m_rankBtn.Clicked.Set(() => ShowPage(RankPage));
        }

        /// <summary>
        /// Call this after Refresh, because it scrolls to a row that must already be in the list.
        /// </summary>
        public void ShowByType(int page)
        {
            ShowPage(page);
            // Grades start at 1 and rows at 0, so grade 5 scrolls to row 4. This happens on the
            // rank page too, so the position is ready when the player switches.
            m_LevelRewardList.m_LevelRewardList.ScrollTo(PlayerContext.Instance.arenaData.Grade - 1);
        }

        public void Refresh()
        {
            ShowGrades();
            ShowRanks();
        }

        private void ShowGrades()
        {
            int ownGrade = PlayerContext.Instance.arenaData.Grade;
            List<ArenaDanGradingConfig> grades = ConfigDataMgr.Instance.GetArenaLevelConfigList();
            List list = m_LevelRewardList.m_LevelRewardList;
            // Relies on the config list being in grade order without gaps: row 0 must be grade 1.
            list.SetRowRenderer<UI_LevlItem>((index, row) => row.Show(grades[index], isOwn: index + 1 == ownGrade));
            list.ItemCount = grades.Count;
        }

        private void ShowRanks()
        {
            PlayerContext.ArenaData arena = PlayerContext.Instance.arenaData;
            IReadOnlyList<ArenaRankingConfig> bands = ConfigDataMgr.Instance.GetArenaRankingBands();
            // Without a rank, this stays null and no band equals it, so no row is highlighted.
            ArenaRankingConfig? ownBand = arena.IsRanked ? ConfigDataMgr.Instance.GetArenaRankingBand(arena.GlobalRank) : null;
            List list = m_RankRewardList.m_RankRewardList;
            list.SetRowRenderer<UI_RankItem>((index, row) =>
                row.m_Child.Show(index, bands[index], isOwn: bands[index] == ownBand));
            list.ItemCount = bands.Count;
        }

        private void ShowPage(int page)
        {
            bool isRank = page == RankPage;
            m_LevelRoot.Visible = !isRank;
            m_RankRoot.Visible = isRank;
            m_levelBtn.Selected = !isRank;
            m_rankBtn.Selected = isRank;
        }
    }

    public partial class UI_LevlItem
    {
        public void Show(ArenaDanGradingConfig grade, bool isOwn)
        {
            m_LevelValue.Text = $"{grade.Integral}+";
            // Icon numbers are one below the grade: DanGrading 1 uses the icon ending in 0.
            m_LevelIcon.Url = $"{ArenaDefine.Preffix}dan_grading_{grade.DanGrading - 1}";
            m_rewardList.ShowReward(grade.Award, grade.IsHint, showName: true);
            // The player's own row has an animated gold background.
            m_DiTu1.Visible = isOwn;
            m_DiTu2.Visible = !isOwn;
            m_t0.Paused = !isOwn;
        }
    }

    public partial class UI_RankItemChild
    {
        /// <param name="band">A range of ranks with the same reward. The first ranges have a medal instead of numbers.</param>
        public void Show(int index, ArenaRankingConfig band, bool isOwn)
        {
            // The medal follows the row's position, not the band's limits, so the first bands must
            // stay in rank order.
            string? medal = PathUtil.GetMedal(index + 1);
            m_rank1.Visible = medal != null;
            if (medal != null)
                m_rank1.Url = medal;

            // The lower limit isn't part of the range. The last range has no upper limit.
            int firstRank = band.RankLow + 1;
            // A RankLow of 10 and RankUpper of 20 give "11 - 20"; a RankLow of 100 with a negative
            // RankUpper gives "101+".
            bool isOpenEnded = band.RankUpper < 0;
            m_rank.Visible = medal == null;
            m_rank.Text = isOpenEnded ? $"{firstRank}+" : $"{firstRank} - {band.RankUpper}";

            m_rewardList.ShowReward(band.Award, band.IsHint, showName: false);
            // The player's own row has an animated gold background.
            m_DiTu1.Visible = isOwn;
            m_DiTu2.Visible = !isOwn;
            m_t0.Paused = !isOwn;
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.RankRewardUITask, Group = 3, Order = 2, Modal = true)]
    public sealed class RankRewardUITask(string name) : PanelTask<UI_RankReward>(name)
    {
        protected override void StartUpdateView()
        {
            Refresh();
            // Opens on the grades unless the caller passes a "type", as the season header does for
            // ranks.
            panel.ShowByType(GetStructParam("type", UI_RankReward.GradePage));
        }

        /// <summary>
        /// Rebinds the lists but leaves the selected page alone.
        /// </summary>
        public override void Refresh() => panel.Refresh();
    }

    internal static class Rewards
    {
        /// <summary>Shows the items of a reward.</summary>
        /// <param name="highlighted">Number of the highlighted item, starting at 1; 0 for none.</param>
        public static void ShowReward(this List list, string? reward, int highlighted, bool showName)
        {
            List<ItemBase> items = VelkUtil.GetItem4ConfigStr(reward);
            // With highlighted at 2, the cell at index 1 gets the effect; 0 matches no cell, since
            // index + 1 is at least 1.
            list.SetRowRenderer<UI_ItemCell>((index, cell) => cell.Refresh(
                items[index].ConfigId, items[index].Count, showCount: true, showName, showSwapEffect: index + 1 == highlighted));
            list.ItemCount = items.Count;
        }
    }
}
