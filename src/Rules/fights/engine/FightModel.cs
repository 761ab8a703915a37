namespace VelkGame;

/// <summary>Tap mode: a tap clears a group of adjacent items of the same color. Up to three quick taps form a combo.</summary>
public sealed class FightModel(FightTables tables) : FightModelBase(tables)
{
    /// <summary>Maximum time between two taps of a combo, in seconds.</summary>
    public const double ComboWindow = 0.69;

    public const int MaxComboTaps = 3;

    /// <summary>Smallest group that leaves a special item.</summary>
    private const int MinGroupForSpecial = 5;

    private ItemCellData? _tappedItem;

    public override float SoldierHurtRatio => 0.1511f;
    public override int ElementEnergy => 621;

    /// <summary>Time at which the board is locked unless the combo continues.</summary>
    public double lockTime { get; private set; }

    /// <summary>
    /// Whether the tutorial keeps the board unlocked, so that the player has unlimited time for the next tap of a combo.
    /// </summary>
    public bool pauseCombo { get; private set; }

    /// <summary>The items of the last group that was tapped.</summary>
    internal List<ItemCellData> LastTappedGroup { get; private set; } = [];

    protected override AutoPlayer Auto => field ??= new TapAutoPlayer(this);

    /// <summary>Returns whether tapping the item would clear anything.</summary>
    public bool IsEliminate(ItemCellData item)
    {
        if (item.IsSpecialType) return true;
        if (!item.IsNormChange) return false;

        foreach (ItemCellData next in Board.GetNeighbors(item))
        {
            bool isClearable = next is { currType: EMElementType.Norm, currActive: EMItemActive.Norm };
            if (isClearable && next.currColor == item.currColor) return true;
        }
        return false;
    }

    internal override bool HasPossibleMove() => Board.Items.Exists(IsEliminate);

    protected override bool CanTapOrSwap(ItemCellData item) => IsEliminate(item);

    protected override List<ItemCellData> FindPossibleMove() => Board.Items
        .Where(item => item.currType == EMElementType.Norm && IsEliminate(item))
        .Select(Board.GetColorGroup)
        .MaxBy(group => group.Count) ?? [];

    protected override string GetColorWeights(FightEnterData data) => data.ModPro_1;

    protected override void OnComboPaused(bool isPaused) => pauseCombo = isPaused;

    protected override void LockIfComboHasEnded()
    {
        if (pauseCombo) lockTime = Clock.Now + ComboWindow;
        if (comboNum > 0 && Clock.Now >= lockTime) Lock();
    }

    protected override void OnItemClick(string key) => TapItem(key);

    internal void TapItem(string key)
    {
        ItemCellData? item = Board.Find(key);
        RefusalReason refusal = GetRefusalReason(item);
        if (item is null || refusal != RefusalReason.None)
        {
            View?.HandleRefusedMove(key, refusal);
            return;
        }

        LogInputAndHideHint(key);
        _tappedItem = item;
        // The combo ends now, unless TapGroup gives the player time for another tap.
        lockTime = Clock.Now;
        View?.ReportFightEvent(EmFightEvent.Change_Ok);
        if (item.IsSpecialType) TapSpecialItem(item);
        else TapGroup(item);
    }

    protected override float GetClearTime(ItemCellData first) => _tappedItem!.DelAllTime;

    protected override void OnSoldierFinished()
    {
        if (AreMonstersDead) BoutEnd();
        if (HaveSoldiersFinished) View?.ReportFightEvent(EmFightEvent.SoldierAtkOver);
    }

    protected override Role? SelectTaunterToAttack(IEnumerable<Role> taunters) => taunters.LastOrDefault(role => !role.isDie);

    /// <summary>
    /// Activates a special item, which ends the combo. The combo counter only shows this tap if it's the third one.
    /// </summary>
    private void TapSpecialItem(ItemCellData item)
    {
        bool isLastTap = comboNum == MaxComboTaps - 1;
        comboNum = isLastTap ? MaxComboTaps : 1;
        if (isLastTap) View?.ShowCombo(comboNum);
        ActivateOrFuseSpecialItem(item);
    }

    private void TapGroup(ItemCellData item)
    {
        comboNum++;
        View?.ShowCombo(comboNum);
        if (comboNum < MaxComboTaps) lockTime += ComboWindow;
        ClearGroup(item);
    }

    private void ClearGroup(ItemCellData tapped)
    {
        BeginClear();
        tapped.isClick = true;
        List<ItemCellData> group = Board.GetColorGroup(tapped).FindAll(item => item.currActive == EMItemActive.Norm);
        foreach (ItemCellData item in group) item.currActive = EMItemActive.Del;
        LastTappedGroup = [.. group];
        ClearItems(EMEliminateType.Norm, group, tapped.DelAllTime, () => FinishGroupClear(tapped, group));
    }

    private void FinishGroupClear(ItemCellData tapped, List<ItemCellData> group)
    {
        CreateSoldiers(group);
        if (group.Count >= MinGroupForSpecial)
        {
            ReplaceWithSpecialItem(tapped, GetSpecialItemType(tapped, group.Count));
            View?.UpdateItems([tapped.GetSnapshot()]);
        }
        EndClear();
    }

    private EMElementType GetSpecialItemType(ItemCellData tapped, int groupSize) => groupSize switch
    {
        >= 9 => EMElementType.Element,
        >= 7 => EMElementType.Bomb,
        _ => GetRocketType(tapped),
    };
}
