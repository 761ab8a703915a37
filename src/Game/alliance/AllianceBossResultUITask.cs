/*
 * Presents the outcome of the alliance's last Titan fight from a single stored reply.
 * StartUpdateView takes LastTitanResult from the alliance model and hands it to the panel's Show,
 * which fills in the outcome, the Titan, the ranking and the rewards. If the model holds no reply,
 * the panel is left as it is.
 */
using Common;
using Server;
using UIPrefab;

namespace VelkGame
{
    /// <summary>Shows whether the alliance defeated the last Titan, and which rewards the player gets.</summary>
    [Screen(ComDef.AllianceBossResultUI, Modal = true)]
    public sealed class AllianceBossResultUITask(string name) : PanelTask<UI_Canvas_AllianceBossResult>(name)
    {
        protected override void OnOpened() => panel.m_BackBtn.Clicked.Set(Close);

        protected override void StartUpdateView()
        {
            GetAllianceTitanRewardReply? result = PlayerContext.Instance.AllianceModuleData.LastTitanResult;
            if (result != null)
                panel.Show(result);
        }
    }
}

namespace UIPrefab
{
    public partial class UI_Canvas_AllianceBossResult : ITitanControls
    {
        private const int MaxItemsPerRow = 6;

        public void Show(GetAllianceTitanRewardReply result)
        {
            // Only TITAN_ALIVE counts as an escape; any other state shows the success picture.
            bool hasEscaped = result.titanState == ALLIANCE_TITAN_STATE.TITAN_ALIVE;
            m_BossResult_Fail.Visible = hasEscaped;
            m_BossResult_Suc.Visible = !hasEscaped;

            SceneDungeonMonsterConfig? titan = AllianceModuleData.GetTitan(result.dungeonId);
            // A dungeon without a configured Titan only skips the Titan's health and picture; the
            // ranking and rewards still appear.
            if (titan != null)
            {
                TitanControls.Show(this, titan, result.titanLevel, result.titanHp, result.titanMaxHp);
                ShowTitanPicture(titan.MonsterID);
            }
            ShowRanking(result);
            ShowRewards(result.itemList?.item ?? []);
        }

        private void ShowTitanPicture(int titanId)
        {
            ConfigDataMgr config = ConfigDataMgr.Instance;
            string icon = config.GetItemListConfig(titanId)?.Icon ?? "";
            int element = config.GetRoleListConfig4ID(titanId)?.Element ?? 0;
            m_BossHead.Icon = PathUtil.GetCommonIconURL(icon);
            m_BossHeadBox.Icon = ElementLook.GetFrame(element);
        }

        private void ShowRanking(GetAllianceTitanRewardReply result)
        {
            // Without an own entry in the ranking, both the rank and the damage are shown as 0.
            int rank = result.myRank?.rankNumber ?? 0;
            int damage = result.myRank?.attackDamage ?? 0;
            TitanRankRow.ShowRankControl(rank, m_Rank1, m_Rank2, m_Rank3, m_Rank4);
            m_InjuryRankText.Text = $"{rank}";
            m_InjuryText.Text = $"{damage}";

            // The rank shown comes from the row's position, so titanRank must already be in
            // ranking order: index 0 becomes rank 1.
            m_ListScro.SetRowRenderer<UI_InjuryRankItem>((index, row) =>
                TitanRankRow.Show(row, index + 1, result.titanRank[index], result.titanLevel));
            m_ListScro.ItemCount = result.titanRank.Count;
        }

        private void ShowRewards(List<Item> rewards)
        {
            // The loop below only adds cells, so without this a second call would append to the
            // earlier rewards.
            m_RewardParent.RemoveAll(dispose: true);
            // Six rewards still select "few"; the seventh switches to "many".
            m_rewards.SelectedPage = rewards.Count > MaxItemsPerRow ? "many" : "few";
            foreach (Item item in rewards)
            {
                PropItemCell cell = PropItemCell.Create(m_RewardParent, isRep: true);
                cell.UpdateCell(item.configId, item.count, onClickItem: null);
            }
        }
    }
}
