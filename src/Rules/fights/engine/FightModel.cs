namespace VelkGame;

/// <summary>Tap mode: a tap clears a group of adjacent items of the same color. Up to three quick taps form a combo.</summary>
public sealed class FightModel(FightTables tables) : FightModelBase(tables)
{
    /// <summary>Maximum time between two taps of a combo, in seconds.</summary>
    public const double ComboWindow = 0.69;

    private ItemCellData? _tappedItem;

    public override float SoldierHurtRatio => 0.1511f;
    public override int ElementEnergy => 621;

    /// <summary>Time at which the board is locked unless the combo continues.</summary>
    public double lockTime { get; private set; }

    /// <summary>Whether the tutorial keeps the board open.</summary>
    public bool pauseCombo { get; private set; }

    /// <summary>The items of the last group that was tapped.</summary>
    internal List<ItemCellData> LastTappedGroup { get; private set; } = [];

    protected override AutoPlayer Auto => field ??= new TapAutoPlayer(this);

    /// <summary>Returns whether tapping the item would clear anything.</summary>
    public bool IsEliminate(ItemCellData item) =>
        item.IsSpecialType || (item.IsNormChange && Board.GetNeighbors(item).Any(next =>
            next is { currType: EMElementType.Norm, currActive: EMItemActive.Norm } && next.currColor == item.currColor));

    internal override bool SettleBoard() => Board.Items.Exists(IsEliminate);

    protected override List<ItemCellData> FindHint() => Board.Items
        .Where(item => item.currType == EMElementType.Norm && IsEliminate(item))
        .Select(Board.GetColorGroup)
        .MaxBy(group => group.Count) ?? [];

    protected override string GetColorWeights(FightEnterData data) => data.ModPro_1;

    protected override void OnComboPaused(bool isPaused) => pauseCombo = isPaused;

    protected override void UpdateOpenBoard()
    {
        if (pauseCombo) lockTime = Clock.Now + ComboWindow;
        if (comboNum > 0 && Clock.Now >= lockTime) Lock();
    }

    protected override void OnItemClick(string key) => Tap(key);

    internal void Tap(string key)
    {
        ItemCellData? item = Board.Find(key);
        int refusal = item is null ? 5
            : gridType != EMGridType.Select ? 1
            : item.currActive == EMItemActive.Del ? 2
            : item.currType == EMElementType.None ? 3
            : !IsEliminate(item) ? 4
            : 0;
        if (refusal != 0)
        {
            Refuse(key, refusal);
            return;
        }

        AcceptInput(key);
        _tappedItem = item!;
        lockTime = Clock.Now;
        View?.FightEvent(EmFightEvent.Change_Ok);
        if (item!.IsSpecialType)
        {
            comboNum = comboNum == 2 ? 3 : 1;
            if (comboNum == 3) View?.Combo(comboNum);
            ActivateOrFuse(item);
        }
        else
        {
            comboNum++;
            View?.Combo(comboNum);
            if (comboNum <= 2) lockTime += ComboWindow;
            ClearGroup(item);
        }
    }

    protected override float GetClearTime(ItemCellData first) => _tappedItem!.DelAllTime;

    protected override void OnSoldierFinished()
    {
        if (AreMonstersDead) BoutEnd();
        if (HaveSoldiersFinished) View?.FightEvent(EmFightEvent.SoldierAtkOver);
    }

    protected override Role? SelectTaunter(IEnumerable<Role> taunters) => taunters.LastOrDefault(role => !role.isDie);

    private void ClearGroup(ItemCellData tapped)
    {
        BeginClear();
        tapped.isClick = true;
        List<ItemCellData> group = Board.GetColorGroup(tapped).FindAll(item => item.currActive == EMItemActive.Norm);
        foreach (ItemCellData item in group) item.currActive = EMItemActive.Del;
        LastTappedGroup = [.. group];
        ClearItems(EMEliminateType.Norm, group, tapped.DelAllTime, () =>
        {
            CreateSoldiers(group);
            if (group.Count >= 5)
            {
                ReplaceWithSpecial(tapped, group.Count switch
                {
                    >= 9 => EMElementType.Element,
                    >= 7 => EMElementType.Bomb,
                    _ => GetRocketType(tapped),
                });
                View?.UpdateItems([tapped.GetSnapshot()]);
            }
            EndClear();
        });
    }
}
