using Develop;

namespace VelkGame;

/// <summary>Lets the player choose soldiers who will be used up.</summary>
/// <param name="mayTurn">Whether a soldier may be taken or given back now.</param>
/// <param name="changed">Runs after every change.</param>
internal sealed class SoldierChoice(List list, Node emptyTips, Func<SoldierDevelopData, bool> mayTurn, Action changed)
{
    private List<SoldierDevelopData> _offered = [];

    public List<SoldierDevelopData> Chosen { get; } = [];

    /// <summary>There are some to choose from.</summary>
    public bool HasOffers => _offered.Count > 0;

    public List<int> Uids => [.. Chosen.Select(soldier => soldier.m_Uid)];

    /// <summary>Begins with nobody chosen.</summary>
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
