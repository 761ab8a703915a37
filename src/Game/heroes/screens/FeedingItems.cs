/*
 * Keeps one cell per item with the count chosen for it, and turns these counts into a level
 * preview and finally into a use of the items. Show builds the cells through Fill, or only
 * recounts them if a selection can be kept. Choose makes one cell current and Change alters its
 * count, after which Preview recalculates the level and the price that Use relies on. The counts
 * live only in the cells. Show has to run before the controls are used, because their handlers
 * need a current cell, a pupil and a preview.
 */
using Common;

namespace VelkGame;

/// <summary>The controls for selecting items that give experience.</summary>
internal sealed record FeedingParts(
    List Books, Text NoBooks, List Others, Text NoOthers, Node Chooser, Slider Slider, Text Count, Button Add, Button Minus,
    Button Use, Button Get, Button Fast, Node CostIcon, LevelParts Level);

/// <summary>Lets the player select items that give experience to a hero or draug, and previews their effect.</summary>
internal sealed class FeedingItems
{
    private readonly FeedingParts _parts;
    /// <summary>
    /// Books come first, then other items by rising worth, as Show fills the two lists in that
    /// order.
    /// </summary>
    private readonly List<PackagePanelPropItem> _cells = [];
    private Pupil _pupil = null!;
    private LevelPreview _preview = null!;
    private PackagePanelPropItem? _chosen;

    public FeedingItems(FeedingParts parts)
    {
        _parts = parts;
        parts.Add.Clicked.Set(() => Change(_chosen!.m_CurrCount + 1));
        parts.Minus.Clicked.Set(() => Change(_chosen!.m_CurrCount - 1));
        parts.Slider.Changed.Add(slider => Change((int)slider.Value));
        // Puts the grip back on the accepted count, which may be lower than where the player let
        // go.
        parts.Slider.GripReleased.Add(_ => ShowChosen());
        parts.Use.Clicked.Set(Use);
        parts.Get.Clicked.Set(() => PlayerContext.Instance.developModel.OpenGetItem(_chosen!.m_Config!.ItemID, -1));
    }

    /// <summary>Called with the available items when the player taps the button for a quick level-up.</summary>
    public Action<List<PackagePanelPropItem>> Quick { get; set; } = _ => { };

    /// <summary>Called with the level that the selected items lead to.</summary>
    public Action<int> Previewed { get; set; } = _ => { };

    /// <summary>Clears the selection.</summary>
    public void Open()
    {
        _cells.Clear();
        _chosen = null;
    }

    /// <summary>
    /// Shows the available items. The selection is kept unless the experience or the maximum level has changed.
    /// </summary>
    public void Show(Pupil pupil)
    {
        // The test for a selection must come first: before the first Show there are no cells and
        // _pupil is still null.
        if (_cells.Exists(cell => cell.m_CurrCount > 0) && (pupil.Exp, pupil.Top) == (_pupil.Exp, _pupil.Top))
        {
            Recount();
            return;
        }
        // Remembered before the cells are rebuilt, so that the same item can be chosen again at
        // the end.
        ItemListConfig? before = _chosen?.m_Config;
        _pupil = pupil;
        _preview = new LevelPreview(_parts.Level, pupil.Levels, pupil.Top, pupil.Exp);
        _cells.Clear();
        PlayerContext player = PlayerContext.Instance;
        Fill(_parts.Books, pupil.Books, row => player.GetItemByConfigID(row.ItemID));
        List<ItemBase> others =
            player.AllItems.FindAll(item => !pupil.Books.Contains(item.Config) && pupil.Worth(item.Config) > 0);
        // The player may have several stacks with the same config. ToDictionary would throw on
        // them, so the first one stands for all.
        Dictionary<ItemListConfig, ItemBase> held = others.DistinctBy(item => item.Config).ToDictionary(item => item.Config);
        Fill(_parts.Others, [.. held.Keys.OrderBy(pupil.Worth)], row => held[row]);
        _parts.NoBooks.Visible = pupil.Books.Count == 0;
        _parts.NoOthers.Visible = others.Count == 0;
        _parts.Fast.Clicked.Set(() =>
        {
            if (_cells.Exists(cell => cell.m_TotalCount > 0)) Quick(_cells);
            else TipsUtil.OpenTips(Texts.NoItemsToUse);
        });
        // Runs even without cells, so that the preview is reset and the use button locked.
        Preview();
        if (_cells.Count == 0) return;
        Choose(_cells.Find(cell => cell.m_Config == before) ?? _cells.Find(cell => cell.m_TotalCount > 0) ?? _cells[0]);
    }

    private void Recount()
    {
        foreach (PackagePanelPropItem cell in _cells)
        {
            int chosen = cell.m_CurrCount;
            cell.InitItemValue(PlayerContext.Instance.GetItemByConfigID(cell.m_Config!.ItemID));
            // If 5 were chosen and only 3 are left, the count becomes 3.
            cell.UpdateCount(Math.Min(chosen, cell.m_TotalCount));
        }
        Choose(_chosen!);
        Preview();
    }

    private void Fill(List list, List<ItemListConfig> rows, Func<ItemListConfig, ItemBase?> held)
    {
        list.SetRowRenderer<UI_ItemCell>((index, node) =>
        {
            var cell = new PackagePanelPropItem(node);
            cell.Clear();
            cell.InitItem(rows[index], Choose);
            cell.InitItemValue(held(rows[index]));
            cell.ShowFunction($"{_pupil.Worth(rows[index])}");
            _cells.Add(cell);
        });
        // Rendering the rows is what adds them to _cells, and Show reads _cells right after this,
        // so the renderer has to be in place before the count is set.
        list.ItemCount = rows.Count;
    }

    private void Choose(PackagePanelPropItem cell)
    {
        // Hide first, then show: if the same cell is chosen again, its mark has to remain.
        _chosen?.HideMark();
        _chosen = cell;
        cell.ShowMark();
        bool held = cell.m_TotalCount > 0;
        _parts.Chooser.Visible = _parts.Use.Visible = _parts.Level.Price.Visible = _parts.CostIcon.Visible = held;
        _parts.Get.Visible = !held;
        ShowChosen();
    }

    private void ShowChosen()
    {
        if (_chosen == null) return;
        // Keeps a usable range on the slider if the player has none of the item.
        _parts.Slider.Max = Math.Max(_chosen.m_TotalCount, 1);
        _parts.Slider.Value = _chosen.m_CurrCount;
        _parts.Count.Text = $"{_chosen.m_CurrCount}/{_chosen.m_TotalCount}";
        _parts.Minus.Enabled = _chosen.m_CurrCount > 0;
    }

    /// <summary>Selects a number of the current item, but not more than it takes to reach the maximum level.</summary>
    private void Change(int count)
    {
        int worth = Math.Max(_pupil.Worth(_chosen!.m_Config!), 1), now = _chosen.m_CurrCount;
        // Room is what is still missing on top of the current selection, so the count already
        // chosen is added. With 2 chosen, Room 250 and worth 100, that is 2 + 349 / 100 = 5. If
        // only 4 are held, the next line limits it to 4.
        int most = now + (_preview.Room + worth - 1) / worth;
        count = Math.Clamp(count, 0, Math.Min(most, _chosen.m_TotalCount));
        if (count != now)
        {
            _chosen.UpdateCount(count);
            Preview();
        }
        ShowChosen();
    }

    private void Preview()
    {
        // Has to come first, because Gain and Level below are read from its result.
        _preview.Show(_cells.Sum(cell => cell.m_CurrCount * _pupil.Worth(cell.m_Config!)));
        _parts.Use.SetLockReason(_preview.Gain > 0 ? null : Texts.ChooseFirst);
        Previewed(_preview.Level);
    }

    private void Use()
    {
        if (!PlayerContext.Instance.developModel.CheckCanPay(_preview.Price)) return;
        // Change limits counts to what is held, so a cell with a count above zero is expected to
        // have m_Data.
        _pupil.Feed(
            _cells.Where(cell => cell.m_CurrCount > 0).ToDictionary(cell => cell.m_Data!.InstanceId, cell => cell.m_CurrCount));
    }
}
