using Common;

namespace Common
{
    /// <summary>The controls that both result screens of a Titan fight have in common.</summary>
    internal interface ITitanResult
    {
        Text m_TitanName { get; }
        List m_star { get; }
        ProgressBar m_BloodStrip { get; }
        RichText m_DamageOnce { get; }
        RichText m_DamageTotal { get; }
        RichText m_Rank { get; }
        List m_PayNamelist { get; }
    }

    /// <summary>Shown when the Titan has been killed.</summary>
    public partial class UI_TitanWin : ITitanResult
    {
        protected override void OnBuilt()
        {
            m_Wings.m_t0.SetHook("Jiemian", Refresh);
            m_Wings.ShowWord(victory: true);
            m_Confirm.Clicked.Set(() => FightResult.Leave(ComDef.TitanWinUITask));
            m_ResetColdDown.Visible = m_n61.Visible = false;
        }

        private void Refresh()
        {
            this.ShowContent(true);
            m_arrive.Play();
            this.Show();
        }
    }

    /// <summary>Shown when the Titan has survived. The player can try again while there's time left.</summary>
    public partial class UI_TitanLose : ITitanResult
    {
        private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

        protected override void OnBuilt()
        {
            m_Wings.m_t0.SetHook("Jiemian", Refresh);
            m_Wings.ShowWord(victory: false);
            m_Confirm.Clicked.Set(() => FightResult.Leave(ComDef.TitanLoseUITask));
            m_Again.Clicked.Set(() =>
            {
                FightResult.Leave(ComDef.TitanLoseUITask);
                Model.ChallengeTitan();
            });
        }

        /// <summary>
        /// Shows the player's Titan vigor and the time left, and enables the button for another fight if both are sufficient.
        /// </summary>
        public void ShowChance()
        {
            m_Price.Text = $"{PlayerContext.UserBase.TaiTanStrength}/{PlayerContext.Instance.GetCap(Regeneration.TitanVigor)}";
            int rest = Model.lastTime;
            m_ResetColdDown.Text = rest < 1 ? Texts.TimeIsUp
                : Localize(Texts.TitanTimeLeft, Duration.Short(rest));
            m_Again.SetLockReason(Model.CanFightTitan ? null : $"{RESULT.ALLIANCE_FAIL_TITAN}");
        }

        private void Refresh()
        {
            this.ShowContent(true);
            m_arrive.Play();
            this.Show();
            ShowChance();
        }
    }

    public partial class UI_TitanRankCell
    {
        public void Refresh(int rank, string name, string damage)
        {
            m_RowLeft.PlainText = $"{rank}. {name}";
            m_RowRight.PlainText = damage;
        }
    }
}

namespace VelkGame
{
    internal static class TitanResult
    {
        /// <summary>Shows the Titan, the player's damage and the ranking of the alliance.</summary>
        public static void Show(this ITitanResult screen)
        {
            AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
            screen.m_TitanName.Text = NameOfTitan(alliance.dungeonId);
            screen.m_star.ItemCount = alliance.star;
            screen.m_BloodStrip.Max = alliance.tiTanMaxHp;
            screen.m_BloodStrip.Value = alliance.tiTanHp;
            Write(screen.m_DamageOnce, Texts.ThisBattle, alliance.onceDamage);
            Write(screen.m_DamageTotal, Texts.TotalDamage, alliance.MyTitanRank?.attackDamage ?? 0);
            Write(screen.m_Rank, Texts.TitanRank, alliance.MyTitanRank?.rankNumber ?? 0);
            List<AllianceTitanRank> ranks = alliance.AllianceTitanRanks;
            screen.m_PayNamelist.SetRowRenderer<UI_TitanRankCell>((index, item) => item.Refresh(
                ranks[index].rankNumber, ranks[index].allianceMember?.userName ?? "", $"{ranks[index].attackDamage}"));
            screen.m_PayNamelist.ItemCount = ranks.Count;
        }

        private static void Write(Text line, string label, int number) =>
            line.Text = $"{Localize(label)}: [color=#E1CB7F]{number}[/color]";

        private static string NameOfTitan(int dungeonId)
        {
            ConfigDataMgr config = ConfigDataMgr.Instance;
            int group = config.NewSceneNodeListConfigs.Value?[dungeonId]?.Values.FirstOrDefault()?.MonsterGroupID ?? 0;
            SceneDungeonMonsterConfig? titan = config.GetSceneDungeonMonstersConfig4GroupId(group).FirstOrDefault();
            return titan == null ? "" : config.GetItemNameByID(titan.MonsterID) ?? "";
        }
    }
}
