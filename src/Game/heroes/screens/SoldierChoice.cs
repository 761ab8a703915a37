using Develop;

namespace VelkGame;

/// <summary>Lets the player select soldiers to use up.</summary>
/// <param name="mayTurn">Returns whether a soldier can be selected or deselected now.</param>
/// <param name="changed">Called after every change.</param>
internal sealed class SoldierChoice(List list, Node emptyTips, Func<SoldierDevelopData, bool> mayTurn, Action changed)
{
    private List<SoldierDevelopData> _offered = [];

    public List<SoldierDevelopData> Chosen { get; } = [];

    /// <summary>Whether there are any soldiers to select.</summary>
    public bool HasOffers => _offered.Count > 0;

    public List<int> Uids => [.. Chosen.Select(soldier => soldier.m_Uid)];

    public void Begin() => Chosen.Clear();

    public void Show(IEnumerable<SoldierDevelopData> offered)
    {
        _offered = [.. offered];
        Chosen.RemoveAll(soldier => !_offered.Contains(soldier));
        emptyTips.Visible = _offered.Count == 0;
        list.Virtual = true;
        list.SetRowRenderer<UI_SoldierCardSmall>((index, card) =>
        {
            SoldierDevelopData soldier = _offered[index];
            card.Refresh(soldier, () => Turn(card, soldier));
            card.m_Mark.Visible = Chosen.Contains(soldier);
        });
        list.ItemCount = _offered.Count;
        changed();
    }

    private void Turn(UI_SoldierCardSmall card, SoldierDevelopData soldier)
    {
        if (soldier.m_FormationList.Count > 0)
        {
            TipsUtil.OpenTips(Texts.SoldierInTeam);
            return;
        }
        if (!mayTurn(soldier)) return;
        if (!Chosen.Remove(soldier)) Chosen.Add(soldier);
        card.m_Mark.Visible = Chosen.Contains(soldier);
        changed();
    }
}
