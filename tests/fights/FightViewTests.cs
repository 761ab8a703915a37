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
            var view = new Mirror();
            fight.Enter(Fights.CreateData(boards[seed % boards.Length], monsterLife: 1500), seed, view);
            for (int checkedBout = -1; fight.gridType != EMGridType.ClearIng; fight.Tick())
            {
                // Auto-battle would make its move in the same tick in which the board opens.
                if (fight.gridType == EMGridType.Lock) fight.SetFightWay(EmAutoFightWay.None);
                if (fight.gridType != EMGridType.Select || fight.currBout == checkedBout) continue;
                checkedBout = fight.currBout;
                fight.SetFightWay(EmAutoFightWay.All);
                IEnumerable<ItemCellData> standing = fight.Board.Items.Where(item => item.currActive != EMItemActive.Del);
                Assert.All(standing, item => Assert.Equal(item.GetSnapshot(), view.Squares[item.key]));
                Assert.All(fight.Roles.GetRoles(), role => Assert.Equal(Mirror.Look(role), view.Fighters[role]));
                Assert.False(view.IsDimmed);
            }
        });
    }

    private sealed class Mirror : IFightView
    {
        public Dictionary<string, ItemSnapshot> Squares { get; } = [];
        public Dictionary<Role, string> Fighters { get; } = [];

        /// <summary>Whether the board is dimmed, because the monsters are attacking.</summary>
        public bool IsDimmed { get; private set; }

        public static string Look(Role role) =>
            $"{role.data.Uid}: {role.currHp} {role.currMp} {role.currAtkFreq} {string.Join(' ', role.buffs.Select(buff => buff.m_config.ID))}";

        void IFightView.InitHero(IReadOnlyList<HeroData> heroes) => See(heroes);
        void IFightView.InitMonster(IReadOnlyList<MonsterData> monsters) => See(monsters);
        void IFightView.UpdateRole(Role role) => See([role]);
        void IFightView.RoleAtkShow(AttackEvent attack) => IsDimmed |= attack.Attacker is MonsterData;
        void IFightView.MonsterAtkAllOver() => IsDimmed = false;
        void IFightView.PlaySrtikeShow(Role role, HurtData hurt) => See([role]);
        void IFightView.HandleBuffStart(BuffBase buff) => See([buff.mounter]);
        void IFightView.HandleBuffEnd(BuffBase buff) => See([buff.mounter]);

        // Movements and sounds are only reported once.
        void IFightView.UpdateItems(IReadOnlyList<ItemSnapshot> items)
        {
            foreach (ItemSnapshot item in items) Squares[item.Key] = item with { MoveFrom = null, Sound = "" };
        }

        void IFightView.UpdateNearSpecialShow(IReadOnlyList<ItemSnapshot> items)
        {
            foreach (ItemSnapshot item in items) Squares[item.Key] = Squares[item.Key] with { NearSpecial = item.NearSpecial };
        }

        private void See(IEnumerable<Role> roles)
        {
            foreach (Role role in roles) Fighters[role] = Look(role);
        }
    }
}
