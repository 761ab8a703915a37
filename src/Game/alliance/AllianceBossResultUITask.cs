using Common;
using Server;
using UIPrefab;

namespace VelkGame
{
    /// <summary>The result of the fight against the last Titan, with the player's rewards.</summary>
    [Screen(ComDef.AllianceBossResultUI, Modal = true)]
    public sealed class AllianceBossResultUITask(string name) : PanelTask<UI_Canvas_AllianceBossResult>(name)
    {
        protected override void OnOpened() => panel.m_BackBtn.Clicked.Set(Close);

        protected override void StartUpdateView()
        {
            if (PlayerContext.Instance.AllianceModuleData.LastTitanResult is { } titan) panel.Show(titan);
        }
    }
}

namespace UIPrefab
{
    public partial class UI_Canvas_AllianceBossResult : ITitanControls
    {
        private const int MaxItemsPerRow = 6;

        public void Show(GetAllianceTitanRewardReply titan)
        {
            m_BossResult_Fail.Visible = titan.titanState == ALLIANCE_TITAN_STATE.TITAN_ALIVE;
            m_BossResult_Suc.Visible = !m_BossResult_Fail.Visible;
            if (AllianceModuleData.GetTitan(titan.dungeonId) is { } monster)
            {
                ConfigDataMgr config = ConfigDataMgr.Instance;
                TitanControls.Show(this, monster, titan.titanLevel, titan.titanHp, titan.titanMaxHp);
                m_BossHead.Icon = PathUtil.GetCommonIconURL(config.GetItemListConfig(monster.MonsterID)?.Icon ?? "");
                m_BossHeadBox.Icon = ElementLook.GetFrame(config.GetRoleListConfig4ID(monster.MonsterID)?.Element ?? 0);
            }

            int place = titan.myRank?.rankNumber ?? 0;
            TitanRankRow.ShowRankControl(place, m_Rank1, m_Rank2, m_Rank3, m_Rank4);
            m_InjuryRankText.Text = $"{place}";
            m_InjuryText.Text = $"{titan.myRank?.attackDamage ?? 0}";
            m_ListScro.SetRowRenderer<UI_InjuryRankItem>((index, row) =>
                TitanRankRow.Show(row, index + 1, titan.titanRank[index], titan.titanLevel));
            m_ListScro.ItemCount = titan.titanRank.Count;

            m_RewardParent.RemoveAll(dispose: true);
            List<Item> gained = titan.itemList?.item ?? [];
            m_rewards.SelectedPage = gained.Count > MaxItemsPerRow ? "many" : "few";
            foreach (Item item in gained)
                PropItemCell.Create(m_RewardParent, isRep: true).UpdateCell(item.configId, item.count, null);
        }
    }
}
