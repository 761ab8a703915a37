/*
 * Fills the win and lose screens of a Titan fight from the player's AllianceModuleData. On both,
 * OnBuilt registers Refresh as the hook for FightResult.BannerShown and then shows the title;
 * Refresh reveals the content, plays m_arrive and calls ShowResult. That extension method sees
 * only ITitanResult, so one implementation serves both screens. The lose screen also refreshes its
 * retry button afterwards.
 */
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

    /// <summary>The result screen after the Titan has been killed.</summary>
    public partial class UI_TitanWin : ITitanResult
    {
        protected override void OnBuilt()
        {
            // Nothing is filled in here: the content waits for the hook, so the alliance data is
            // read when Refresh runs, not when the screen is built.
            m_Wings.m_t0.SetHook(FightResult.BannerShown, Refresh);
            m_Wings.ShowTitle(isVictory: true);
            m_Confirm.Clicked.Set(() => FightResult.LeaveFight(ComDef.TitanWinUITask));
            m_ResetColdDown.Visible = m_n61.Visible = false;
        }

        private void Refresh()
        {
            this.SetContentVisible(true);
            m_arrive.Play();
            this.ShowResult();
        }
    }

    /// <summary>The result screen if the Titan has survived. The player can try again while there's time left.</summary>
    public partial class UI_TitanLose : ITitanResult
    {
        private static AllianceModuleData Alliance => PlayerContext.Instance.AllianceModuleData;

        protected override void OnBuilt()
        {
            m_Wings.m_t0.SetHook(FightResult.BannerShown, Refresh);
            m_Wings.ShowTitle(isVictory: false);
            m_Confirm.Clicked.Set(() => FightResult.LeaveFight(ComDef.TitanLoseUITask));
            m_Again.Clicked.Set(() =>
            {
                // The finished fight is left before the next challenge is requested.
                FightResult.LeaveFight(ComDef.TitanLoseUITask);
                Alliance.ChallengeTitan();
            });
        }

        /// <summary>
        /// Shows the player's Titan vigor and the time left, and enables the button for another fight if both are sufficient.
        /// </summary>
        public void RefreshRetryButton()
        {
            // Vigor and time are only displayed here; neither value is compared to decide whether
            // the button is locked.
            int vigor = PlayerContext.UserBase.TaiTanStrength;
            int maxVigor = PlayerContext.Instance.GetCap(Regeneration.TitanVigor);
            m_Price.Text = $"{vigor}/{maxVigor}";

            int secondsLeft = Alliance.lastTime;
            // Zero and negative values count as expired, while 1 is still shown as a remaining
            // time.
            m_ResetColdDown.Text = secondsLeft < 1
                ? Texts.TimeIsUp
                : Localize(Texts.TitanTimeLeft, Duration.Short(secondsLeft));
            // CanFightTitan alone decides the lock. A null reason means the button isn't locked.
            string? lockReason = Alliance.CanFightTitan ? null : $"{RESULT.ALLIANCE_FAIL_TITAN}";
            m_Again.SetLockReason(lockReason);
        }

        private void Refresh()
        {
            this.SetContentVisible(true);
            m_arrive.Play();
            this.ShowResult();
            RefreshRetryButton();
        }
    }

    public partial class UI_TitanRankCell
    {
        public void Refresh(int rank, string name, string damage)
        {
            // Uses PlainText, unlike the lines with color tags in ShowNumber. Rank 3 gives "3. "
            // followed by the name.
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
        public static void ShowResult(this ITitanResult screen)
        {
            AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
            screen.m_TitanName.Text = GetTitanName(alliance.dungeonId);
            screen.m_star.ItemCount = alliance.star;
            screen.m_BloodStrip.Max = alliance.tiTanMaxHp;
            screen.m_BloodStrip.Value = alliance.tiTanHp;

            ShowNumber(screen.m_DamageOnce, Texts.ThisBattle, alliance.onceDamage);
            // MyTitanRank may be null, in which case both the total damage and the rank are shown
            // as 0.
            ShowNumber(screen.m_DamageTotal, Texts.TotalDamage, alliance.MyTitanRank?.attackDamage ?? 0);
            ShowNumber(screen.m_Rank, Texts.TitanRank, alliance.MyTitanRank?.rankNumber ?? 0);

            List<AllianceTitanRank> ranks = alliance.AllianceTitanRanks;
            // The renderer is set before the item count, so that it's in place when rows are
            // needed. The index only picks the list entry; the number shown comes from rankNumber,
            // so the list's order must already be right.
            screen.m_PayNamelist.SetRowRenderer<UI_TitanRankCell>((index, item) => ShowRank(item, ranks[index]));
            screen.m_PayNamelist.ItemCount = ranks.Count;
        }

        /// <summary>
        /// An entry without an alliance member keeps its row and damage, but with an empty name.
        /// </summary>
        private static void ShowRank(UI_TitanRankCell cell, AllianceTitanRank rank) =>
            cell.Refresh(rank.rankNumber, rank.allianceMember?.userName ?? "", $"{rank.attackDamage}");

        private static void ShowNumber(Text line, string label, int number) =>
            line.Text = $"{Localize(label)}: [color=#E1CB7F]{number}[/color]";

        /// <summary>Returns the name of the first monster in a Titan's dungeon, which is the Titan itself.</summary>
        private static string GetTitanName(int dungeonId)
        {
            ConfigDataMgr config = ConfigDataMgr.Instance;
            // Only the first node is used. A null table, a null entry for the dungeon or an entry
            // without nodes leads to an empty name.
            NewSceneNodeListConfig? node = config.NewSceneNodeListConfigs.Value?[dungeonId]?.Values.FirstOrDefault();
            if (node == null) return "";

            List<SceneDungeonMonsterConfig> monsters = config.GetSceneDungeonMonstersConfig4GroupId(node.MonsterGroupID);
            // Guards the access to the first monster below.
            if (monsters.Count == 0) return "";

            return config.GetItemNameByID(monsters[0].MonsterID) ?? "";
        }
    }
}
