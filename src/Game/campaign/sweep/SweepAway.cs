using Common;
using SkiaSharp;

namespace PVE;

/// <summary>
/// Shows the results of sweeps. The loot is revealed one sweep at a time, unless the player skips the animation. If the player is
/// tracking an item, the screen also shows how many of that item the player has.
/// </summary>
public partial class UI_SweepAway
{
    private const double RowInterval = 1.5, ItemInterval = 0.15;

    private IReadOnlyList<List<Item>> _rows = [];
    private Scope _animationScope = new();
    private int _revealedRows;

    public Action OnClose { get; set; } = () => { };

    private static IntIntInt? TrackedItem => PlayerContext.Instance.BackPackData.TrackedItem;

    /// <summary>Whether all rows have been revealed.</summary>
    private bool IsFullyRevealed => _revealedRows == _rows.Count;

    /// <summary>The loot of the individual sweeps, without the total at the end.</summary>
    private IEnumerable<List<Item>> SweepRows => _rows.Count > 1 ? _rows.SkipLast(1) : _rows;

    protected override void OnBuilt()
    {
        m_ResultLab.SetRowRenderer<UI_FightResult>((index, row) =>
        {
            // The last row shows the total. After a single sweep, it's the only row.
            bool isLastRow = index == _rows.Count - 1;
            row.Refresh(_rows[index], sweepNumber: isLastRow ? null : index + 1);
        });
        m_Sure.Clicked.Set(CloseOrSkip);
        m_CloseYellow.Clicked.Set(CloseOrSkip);
    }

    public void ShowPanel(IReadOnlyList<List<Item>> rows)
    {
        _animationScope.Dispose();
        _animationScope = Scope.Own(new Scope());
        _rows = rows;
        _revealedRows = 0;

        m_Finished.Visible = false;
        m_wanted.SelectedPage = TrackedItem == null ? "nothing" : "something";
        m_Sure.Title = Texts.Skip;
        m_ResultLab.TouchScrolls = false;
        m_ResultLab.ItemCount = rows.Count;
        for (int i = 0; i < rows.Count; i++) GetRow(i).HideItems();
        ShowTrackedItemCount();

        if (IsFullyRevealed)
            Finish();
        else
            RevealNextRow();
    }

    private UI_FightResult GetRow(int index) => (UI_FightResult)m_ResultLab.Item(index)!;

    private void RevealNextRow()
    {
        int row = _revealedRows;
        bool isFirstRow = row == 0;
        m_ResultLab.ScrollTo(row, animated: !isFirstRow, alignToTop: true);
        GetRow(row).RevealItems(ItemInterval, _animationScope);
        _revealedRows++;

        // If the player is tracking an item, this row may contain more of it.
        ShowTrackedItemCount();
        if (IsFullyRevealed)
            Finish();
        else
            App.Current.After(RowInterval, RevealNextRow, _animationScope);
    }

    private void CloseOrSkip()
    {
        if (IsFullyRevealed)
            OnClose();
        else
            Skip();
    }

    private void Skip()
    {
        _animationScope.Dispose();
        for (int i = 0; i < _rows.Count; i++) GetRow(i).ShowItems();
        _revealedRows = _rows.Count;
        ShowTrackedItemCount();
        Finish();
    }

    /// <summary>Finishes the animation, and announces a new player level if there is one.</summary>
    private void Finish()
    {
        m_ResultLab.TouchScrolls = true;
        m_ResultLab.ScrollToBottom(animated: true);
        m_Finished.Visible = true;
        m_Sure.Title = Texts.BoxOk;

        AnnounceNewLevel();
        AddLootToTrackedItem();
    }

    private static void AnnounceNewLevel()
    {
        int levelBeforeSweeps = FightUtil.Session.playLevel;
        int level = PlayerContext.UserBase.Level;
        if (level > levelBeforeSweeps)
            EventManager.Brocast(EventNameConstant.EventOnUpdatePlayerLvSpecial, level, levelBeforeSweeps);
    }

    /// <summary>Adds the loot to the stored amount of the tracked item, so that the next sweep continues from there.</summary>
    private void AddLootToTrackedItem()
    {
        if (TrackedItem is not { } tracked) return;

        ref int ownedCount = ref tracked.m_Key2;
        ownedCount += CountTrackedLoot(_rows.Count);
    }

    /// <summary>Shows how many of the tracked item the player has, including the loot in the revealed rows.</summary>
    private void ShowTrackedItemCount()
    {
        if (TrackedItem is not { } tracked) return;

        int itemId = tracked.m_Key1;
        int countBeforeSweeps = tracked.m_Key2;
        int neededCount = tracked.m_Value;
        int count = countBeforeSweeps + CountTrackedLoot(_revealedRows);
        m_FollowUpItem.Refresh(itemId, count: 0, showCount: false, showName: false);
        m_Compose.Text = neededCount < 1 ? $"{count}" : $"{count}/{neededCount}";
        m_Compose.Color = count < neededCount ? Theme.Color("bad") : SKColors.White;
    }

    private int CountTrackedLoot(int rows)
    {
        IEnumerable<Item> loot = SweepRows.Take(rows).SelectMany(row => row);
        return loot.Where(item => item.configId == TrackedItem?.m_Key1).Sum(item => item.count);
    }
}

/// <summary>A row of the results, with the loot of one sweep or the total loot.</summary>
public partial class UI_FightResult
{
    private const int MaxCurrencyId = 1000, Experience = (int)CURRENCY_TYPE.CURRENCY_TYPE_EXP;

    /// <summary>Height of a row that has a single line of items, and the height of that line alone.</summary>
    private float _baseHeight, _lineHeight;

    protected override void OnBuilt()
    {
        _baseHeight = Height;
        _lineHeight = m_ItemList.Height;
    }

    /// <param name="sweepNumber">Number of the sweep; null for the total.</param>
    public void Refresh(List<Item> loot, int? sweepNumber)
    {
        m_Number.Text = sweepNumber == null ? Texts.SweepTotal : Localize(Texts.Battle, sweepNumber);

        List<Item> currencies = loot.FindAll(item => item.configId is <= MaxCurrencyId and not Experience);
        m_ResList.SetRowRenderer<UI_ResCell>((index, cell) => cell.Refresh(index, currencies[index]));
        m_ResList.ItemCount = currencies.Count;

        List<Item> items = loot.FindAll(item => item.configId > MaxCurrencyId);
        m_ItemList.SetRowRenderer<UI_ItemCell2>((index, cell) =>
            cell.m_Btn_ItemCell.Refresh(index, items[index], showCount: true, showName: true));
        m_ItemList.ItemCount = items.Count;

        ResizeToFitItems();
        ShowItems();
    }

    private void ResizeToFitItems()
    {
        m_ItemList.ResizeToFit();
        m_ItemList.Height = Math.Max(m_ItemList.Height, _lineHeight);
        Height = _baseHeight + m_ItemList.Height - _lineHeight;
    }

    public void HideItems() => SetAlpha(0);

    public void ShowItems() => SetAlpha(1);

    /// <summary>Reveals the items one after another.</summary>
    public void RevealItems(double interval, Scope scope)
    {
        for (int i = 0; i < m_ItemList.ItemCount; i++)
        {
            var cell = (UI_ItemCell2)m_ItemList.Item(i)!;
            App.Current.After(interval * (i + 1), () =>
            {
                cell.Alpha = 1;
                cell.m_t0.Play();
            }, scope);
        }
    }

    private void SetAlpha(float alpha)
    {
        for (int i = 0; i < m_ItemList.ItemCount; i++) m_ItemList.Item(i)!.Alpha = alpha;
    }
}
