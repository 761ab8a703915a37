using Common;
using SkiaSharp;

namespace PVE;

/// <summary>
/// The loot of each sweep, revealed one after another. A tap skips the animation. Also counts the item that the player is
/// tracking.
/// </summary>
public partial class UI_SweepAway
{
    private const double RowSeconds = 1.5, CellSeconds = 0.15;

    private IReadOnlyList<List<Item>> _rows = [];
    private Scope _revealing = new();
    private int _shown;

    public Action Done { get; set; } = () => { };

    private static IntIntInt? Followed => PlayerContext.Instance.BackPackData.TrackedItem;

    /// <summary>Whether all rows have been revealed.</summary>
    private bool IsOver => _shown == _rows.Count;

    /// <summary>The rows of the individual fights, without the total that follows if there are several.</summary>
    private IEnumerable<List<Item>> Fights => _rows.Count > 1 ? _rows.SkipLast(1) : _rows;

    protected override void OnBuilt()
    {
        m_ResultLab.SetRowRenderer<UI_FightResult>((index, row) =>
            row.Refresh(_rows[index], index == _rows.Count - 1 ? null : index + 1));
        foreach (Button button in (Button[])[m_Sure, m_CloseYellow]) button.Clicked.Set(() =>
        {
            if (IsOver) Done();
            else Skip();
        });
    }

    public void ShowPanel(IReadOnlyList<List<Item>> rows)
    {
        _revealing.Dispose();
        _revealing = Scope.Own(new Scope());
        (_rows, _shown) = (rows, 0);
        m_Finished.Visible = false;
        m_wanted.SelectedPage = Followed == null ? "nothing" : "something";
        m_Sure.Title = Texts.Skip;
        m_ResultLab.TouchScrolls = false;
        m_ResultLab.ItemCount = rows.Count;
        for (int i = 0; i < rows.Count; i++) Row(i).HideItems();
        Count(0);
        if (IsOver) End();
        else Reveal();
    }

    private UI_FightResult Row(int index) => (UI_FightResult)m_ResultLab.Item(index)!;

    private void Reveal()
    {
        m_ResultLab.ScrollTo(_shown, animated: _shown > 0, alignToTop: true);
        Row(_shown).Reveal(CellSeconds, _revealing);
        _shown++;
        Count(_shown);
        if (IsOver) End();
        else App.Current.After(RowSeconds, Reveal, _revealing);
    }

    private void Skip()
    {
        _revealing.Dispose();
        for (int i = 0; i < _rows.Count; i++) Row(i).ShowItems();
        _shown = _rows.Count;
        Count(_shown);
        End();
    }

    /// <summary>Finishes the animation, and announces a new player level if there is one.</summary>
    private void End()
    {
        m_ResultLab.TouchScrolls = true;
        m_ResultLab.ScrollToBottom(animated: true);
        m_Finished.Visible = true;
        m_Sure.Title = Texts.BoxOk;
        int before = FightUtil.Session.playLevel, level = PlayerContext.UserBase.Level;
        if (before < level) EventManager.Brocast(EventNameConstant.EventOnUpdatePlayerLvSpecial, level, before);
        if (Followed is { } followed) followed.m_Key2 += Gained(_rows.Count);
    }

    /// <summary>Shows how many of the tracked item the player has after the given number of rows.</summary>
    private void Count(int rows)
    {
        if (Followed is not { } followed) return;
        int count = followed.m_Key2 + Gained(rows);
        m_FollowUpItem.Refresh(followed.m_Key1, 0, showCount: false, showName: false);
        m_Compose.Text = followed.m_Value < 1 ? $"{count}" : $"{count}/{followed.m_Value}";
        m_Compose.Color = count < followed.m_Value ? Theme.Color("bad") : SKColors.White;
    }

    private int Gained(int rows) =>
        Fights.Take(rows).SelectMany(row => row).Where(item => item.configId == Followed?.m_Key1).Sum(item => item.count);
}

/// <summary>The loot of one sweep, or the total.</summary>
public partial class UI_FightResult
{
    private const int LastCurrency = 1000, Experience = (int)CURRENCY_TYPE.CURRENCY_TYPE_EXP;

    /// <summary>Height of the row with a single line of items, and of one line.</summary>
    private float _height, _line;

    protected override void OnBuilt() => (_height, _line) = (Height, m_ItemList.Height);

    /// <param name="number">Number of the sweep; null for the total.</param>
    public void Refresh(List<Item> gains, int? number)
    {
        m_Number.Text = number == null ? Texts.SweepTotal : Localize(Texts.Battle, number);
        List<Item> currencies = gains.FindAll(item => item.configId is <= LastCurrency and not Experience);
        List<Item> items = gains.FindAll(item => item.configId > LastCurrency);
        m_ResList.SetRowRenderer<UI_ResCell>((index, cell) => cell.Refresh(index, currencies[index]));
        m_ResList.ItemCount = currencies.Count;
        m_ItemList.SetRowRenderer<UI_ItemCell2>((index, cell) =>
            cell.m_Btn_ItemCell.Refresh(index, items[index], showCount: true, showName: true));
        m_ItemList.ItemCount = items.Count;
        m_ItemList.ResizeToFit();
        m_ItemList.Height = Math.Max(m_ItemList.Height, _line);
        Height = _height + m_ItemList.Height - _line;
        ShowItems();
    }

    public void HideItems() => SetAlpha(0);

    public void ShowItems() => SetAlpha(1);

    /// <summary>Reveals the items one after another.</summary>
    public void Reveal(double interval, Scope scope)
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
