namespace VelkGame.FightLab;

/// <summary>
/// Plays like a person: looks for the move that sends the most soldiers to monsters, and makes three taps per round in tap mode.
/// In contrast, auto-battle makes the first move that it finds.
/// </summary>
sealed class HumanPlayer(FightModelBase fight)
{
    private const double ThinkingTime = 1.2;
    private const double TapInterval = 0.5;

    private double _nextMoveTime;

    public void Update()
    {
        if (fight.gridType != EMGridType.Select || fight.Clock.Now < _nextMoveTime) return;
        if (fight.Roles.GetHeroCanUseSkill() is { } hero)
        {
            fight.HeroClick(hero);
            _nextMoveTime = fight.Clock.Now + hero.GetAtkTime + 0.1;
            return;
        }
        if (fight is FightModel tap) Tap(tap);
        else Swap();
    }

    private void Tap(FightModel tap)
    {
        ItemCellData? best = fight.Board.Items.Where(item => item.currActive == EMItemActive.Norm && tap.IsEliminate(item))
            .MaxBy(item => item.IsSpecialType ? fight.comboNum == 2 ? 20 : 0 : GetValue(fight.Board.GetColorGroup(item)));
        if (best is not null) fight.ItemClick(best.key);
        _nextMoveTime = fight.Clock.Now + TapInterval;
    }

    private void Swap()
    {
        (ItemCellData? One, ItemCellData? Other, double Worth) best = default;
        foreach (ItemCellData one in fight.Board.Items)
        {
            if (!one.IsNormChange) continue;
            foreach (ItemCellData other in fight.Board.GetNeighbors(one))
            {
                if (!other.IsNormChange || one.Kind == other.Kind) continue;
                fight.Board.Swap(one, other);
                double worth = new[] { one, other }.Select(fight.Board.GetLines).Where(line => line.Count >= 3).Sum(GetValue);
                fight.Board.Swap(one, other);
                if (worth > best.Worth) best = (one, other, worth);
            }
        }
        if (fight.Board.Items.Find(item => item.IsSpecialType) is { } special && best.Worth < 5) fight.ItemClick(special.key);
        else if (best is ({ } from, { } to, _)) fight.ItemDown(from.key, to.key);
        _nextMoveTime = fight.Clock.Now + ThinkingTime;
    }

    private double GetValue(List<ItemCellData> items) => items.Sum(item => fight.Roles.isAtkMonster(item.column) ? 1 : 0.3);
}
