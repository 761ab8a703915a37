using Develop;

namespace VelkGame;

/// <summary>Lets the player select soldiers to use up.</summary>
/// <param name="canToggle">Returns whether a soldier can be selected or deselected now.</param>
/// <param name="onChanged">Called after every change to the selection.</param>
internal sealed class SoldierSelector(List list, Node emptyTips, Func<SoldierDevelopData, bool> canToggle, Action onChanged)
{
    private List<SoldierDevelopData> _available = [];

    public List<SoldierDevelopData> Selected { get; } = [];

    /// <summary>Whether there are any soldiers to select.</summary>
    public bool HasSoldiers => _available.Count > 0;

    public List<int> SelectedUids => [.. Selected.Select(soldier => soldier.m_Uid)];

    public void Clear() => Selected.Clear();

    public void Show(IEnumerable<SoldierDevelopData> available)
    {
        _available = [.. available];
        Selected.RemoveAll(soldier => !_available.Contains(soldier));
        emptyTips.Visible = _available.Count == 0;
        list.Virtual = true;
        list.SetRowRenderer<UI_SoldierCardSmall>((index, card) =>
        {
            SoldierDevelopData soldier = _available[index];
            card.Refresh(soldier, () => Toggle(card, soldier));
            card.m_Mark.Visible = Selected.Contains(soldier);
        });
        list.ItemCount = _available.Count;
        onChanged();
    }

    private void Toggle(UI_SoldierCardSmall card, SoldierDevelopData soldier)
    {
        if (soldier.m_FormationList.Count > 0)
        {
            TipsUtil.OpenTips(Texts.SoldierInTeam);
            return;
        }
        if (!canToggle(soldier)) return;

        bool wasSelected = Selected.Remove(soldier);
        if (!wasSelected) Selected.Add(soldier);
        card.m_Mark.Visible = !wasSelected;
        onChanged();
    }
}
