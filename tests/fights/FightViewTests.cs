namespace VelkGame.Tests;

public class FightViewTests
{
    [Theory]
    [InlineData(EmOperation.Click)]
    [InlineData(EmOperation.Slide)]
    public void View_is_notified_of_every_change_to_the_board_and_fighters(EmOperation mode)
    {
        int[] boards = [.. Fights.Config.SceneDungeonChessboardConfigs.Value!.Keys];
        Parallel.For(0, 40, seed =>
        {
            FightModelBase fight = Fights.Create(mode);
            var view = new CopyingView();
            fight.Enter(Fights.CreateData(boards[seed % boards.Length], monsterLife: 1500), seed, view);

            int checkedRound = -1;
            fight.TickUntil(() => fight.gridType == EMGridType.ClearIng, beforeTick: () =>
            {
                // Turn off auto-battle while the board is locked. Otherwise, it would make a move in the same tick in which the
                // board opens.
                if (fight.gridType == EMGridType.Lock) fight.SetAutoBattleMode(EmAutoFightWay.None);

                if (fight.gridType == EMGridType.Select && fight.currBout != checkedRound)
                {
                    Compare(fight, view);
                    checkedRound = fight.currBout;
                    fight.SetAutoBattleMode(EmAutoFightWay.All);
                }
            });
        });
    }

    private static void Compare(FightModelBase fight, CopyingView view)
    {
        IEnumerable<ItemCellData> items = fight.Board.Items.Where(item => item.currActive != EMItemActive.Del);
        Assert.All(items, item => Assert.Equal(item.GetSnapshot(), view.Items[item.key]));
        Assert.All(fight.Roles.GetRoles(), role => Assert.Equal(CopyingView.Describe(role), view.Fighters[role]));
        Assert.False(view.IsDimmed);
    }

    /// <summary>
    /// Keeps a copy of every item and fighter that the fight reports, to compare it with the fight's own state.
    /// </summary>
    private sealed class CopyingView : IFightView
    {
        public Dictionary<string, ItemSnapshot> Items { get; } = [];
        public Dictionary<Role, string> Fighters { get; } = [];

        /// <summary>Whether the board is dimmed, because the monsters are attacking.</summary>
        public bool IsDimmed { get; private set; }

        /// <summary>Returns everything about a fighter that players can see, as text.</summary>
        public static string Describe(Role role)
        {
            string buffs = string.Join(' ', role.buffs.Select(buff => buff.m_config.ID));
            return $"{role.data.Uid}: {role.currHp} {role.currMp} {role.currAtkFreq} {buffs}";
        }

        void IFightView.InitHero(IReadOnlyList<HeroData> heroes) => Copy(heroes);
        void IFightView.InitMonster(IReadOnlyList<MonsterData> monsters) => Copy(monsters);
        void IFightView.UpdateRole(Role role) => Copy([role]);
        void IFightView.ShowAttack(AttackEvent attack) => IsDimmed |= attack.Attacker is MonsterData;
        void IFightView.MonsterAtkAllOver() => IsDimmed = false;
        void IFightView.PlaySrtikeShow(Role role, HurtData hurt) => Copy([role]);
        void IFightView.HandleBuffStart(BuffBase buff) => Copy([buff.mounter]);
        void IFightView.HandleBuffEnd(BuffBase buff) => Copy([buff.mounter]);

        // Remove movements and sounds, which are only reported once.
        void IFightView.UpdateItems(IReadOnlyList<ItemSnapshot> items)
        {
            foreach (ItemSnapshot item in items) Items[item.Key] = item with { MoveFrom = null, Sound = "" };
        }

        void IFightView.UpdateNearSpecialShow(IReadOnlyList<ItemSnapshot> items)
        {
            foreach (ItemSnapshot item in items) Items[item.Key] = Items[item.Key] with { NearSpecial = item.NearSpecial };
        }

        private void Copy(IEnumerable<Role> roles)
        {
            foreach (Role role in roles) Fighters[role] = Describe(role);
        }
    }
}
