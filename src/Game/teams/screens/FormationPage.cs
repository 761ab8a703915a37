/*
 * Shows one team as a page of hero and soldier slots, and defines the helper slots, which the page
 * itself doesn't fill. Init has to run first, because it gives the page its team number and each
 * slot its index. Refresh then reads the team from the FormationModel, looks up the owned heroes
 * and soldiers by ID and hands them to the slots. UpdateHighlights uses what the slots stored in
 * SetData, so call it after Refresh when the team has changed. The slots don't change the team
 * themselves: clicks go to the view's OpenPicker and ClearSlot.
 */
namespace UIPrefab;

public partial class UI_FormationPage
{
    /// <summary>
    /// Team numbers start at 1, so this isn't a list index. It's 0 until Init has run.
    /// </summary>
    private int _team;

    /// <summary>
    /// Looked up on each access, so the page keeps only the number and no team data that could
    /// become outdated.
    /// </summary>
    private FormationData Team => PlayerContext.Instance.formationModel.GetFormationData(_team);
    /// <summary>
    /// The order of the children defines the slot index, so reordering them would show heroes in
    /// the wrong slots.
    /// </summary>
    private IEnumerable<UI_FormationHeroItem> Heroes => m_HeroPanel.Children.Cast<UI_FormationHeroItem>();
    private IEnumerable<UI_FormationSoldierItem> Soldiers => m_SoldierPanel.Children.Cast<UI_FormationSoldierItem>();

    internal void Init(UI_FormationView view, int team)
    {
        _team = team;
        // Both panels need at least SlotCount children. The lookups below return null for a
        // missing slot, and the call to Init would then fail.
        for (int i = 0; i < FormationData.SlotCount; i++)
        {
            GetHeroSlot(i)!.Init(view, i);
            GetSoldierSlot(i)!.Init(view, i);
        }
    }

    /// <summary>
    /// An index outside the panel, even a negative one, gives null instead of an exception.
    /// </summary>
    public UI_FormationHeroItem? GetHeroSlot(int index) => Heroes.ElementAtOrDefault(index);
    public UI_FormationSoldierItem? GetSoldierSlot(int index) => Soldiers.ElementAtOrDefault(index);

    /// <summary>Shows the team's current heroes and soldiers, and plays an animation for new ones.</summary>
    public void Refresh()
    {
        // A team without stance data is shown in the spearhead layout.
        bool isSpearhead = Team.preData?.IsSpearhead ?? true;
        // The pages are named after the IDs of the two layouts.
        m_stance.SelectedPage = isSpearhead ? "12" : "13";
        DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
        for (int i = 0; i < FormationData.SlotCount; i++)
        {
            // The team stores only IDs. Without a matching hero, the variable is null and the slot
            // is shown as empty.
            owned.GetHero(Team.GetHeroByIndex(i), out HeroDevelopData? hero);
            owned.GetSoldier(Team.GetSoldierByIndex(i), out SoldierDevelopData? soldier);
            GetHeroSlot(i)!.SetData(hero);
            // Soldiers can't fight without a hero.
            GetSoldierSlot(i)!.SetData(hero == null ? null : soldier, hasHero: hero != null);
        }
    }

    /// <summary>Highlights the slot for which a picker is open.</summary>
    public void UpdateHighlights(EmFormationOpeation operation, int position)
    {
        // For any other operation, such as SelectHelpHero or None, both values are false, so the
        // loops below remove old highlights.
        bool isSelectingHero = operation == EmFormationOpeation.SelectHero;
        bool isSelectingSoldier = operation == EmFormationOpeation.SelectSoldier;
        foreach (UI_FormationHeroItem hero in Heroes) hero.UpdateHighlight(isSelectingHero, position);
        foreach (UI_FormationSoldierItem soldier in Soldiers) soldier.UpdateHighlight(isSelectingSoldier, position);
    }
}

public partial class UI_FormationHeroItem
{
    private readonly FigureSlot _figure = new();
    private HeroDevelopData? _hero;
    private int _index;

    internal void Init(UI_FormationView view, int index)
    {
        _index = index;
        m_ClickBg.Clicked.Set(() => view.OpenPicker(EmFormationOpeation.SelectHero, index));
        // This area is visible only while the slot is empty, and it opens the same picker as
        // m_ClickBg.
        m_SelectBg.Clicked.Set(() => view.OpenPicker(EmFormationOpeation.SelectHero, index));
        m_DelectIcon.Clicked.Set(() => view.ClearSlot(EmFormationOpeation.SelectHero, index));
        // Set here because the card reads its look in SetData, which runs later.
        m_item.m_look.SelectedPage = "plate";
    }

    public void SetData(HeroDevelopData? hero)
    {
        bool hasHero = hero != null;
        _hero = hero;
        m_SelectBg.Visible = !hasHero;
        m_Place.Visible = hasHero;
        m_Place.Tint = ElementLook.GetLightColor(hero?.m_Element ?? 0);
        m_item.Visible = hasHero;
        if (hero != null) m_item.SetData(hero, showInfo: true);

        // An empty slot passes ID 0, which removes the old figure and returns false. The arrival
        // animation therefore plays only when a different hero appears, not on each refresh.
        bool isNew = _figure.UpdateFigure(hero?.m_Uid ?? 0, hero?.m_ModelListConfig?.Resource, m_Model);
        if (isNew) m_arrive.Play();
    }

    public void UpdateHighlight(bool isSelecting, int position)
    {
        bool isSelected = isSelecting && position == _index;
        m_Select.Visible = isSelected && _hero != null;
        m_SelectBg_Select.Visible = isSelected;
        // While a hero is being picked, every filled slot offers removal, not only the selected
        // one.
        m_DelectIcon.Visible = isSelecting && _hero != null;
    }
}

public partial class UI_FormationSoldierItem
{
    private readonly FigureSlot _figure = new();
    private SoldierDevelopData? _soldier;
    private int _index;

    internal void Init(UI_FormationView view, int index)
    {
        _index = index;
        m_ClickBg.Clicked.Set(() => view.OpenPicker(EmFormationOpeation.SelectSoldier, index));
    }

    /// <param name="hasHero">Whether there's a hero in this slot. Soldiers can't fight without a hero.</param>
    public void SetData(SoldierDevelopData? soldier, bool hasHero)
    {
        _soldier = soldier;
        m_ClickBg.Visible = hasHero;
        // There are three cases: without a hero the slot can't be clicked, with only a hero it
        // invites the player to add a soldier, and with both it shows the soldier's card.
        m_SelectBg.Visible = hasHero && soldier == null;
        m_item.Visible = soldier != null;
        if (soldier != null)
        {
            m_item.SetData(soldier);
            m_NameText.Text = soldier.m_Name;
            m_listComponent.ShowBonuses(soldier);
        }
        else
        {
            // UpdateHighlight is what shows the bonuses, so hide them here in case the soldier is
            // removed while they're visible.
            m_PropertyBg.Visible = false;
        }

        // Without a soldier, the figure name is just "soldier-", but it's never used because the
        // ID is 0.
        bool isNew = _figure.UpdateFigure(soldier?.m_Uid ?? 0, $"soldier-{soldier?.m_SoldierID}", m_Model);
        if (isNew) m_arrive.Play();
    }

    public void UpdateHighlight(bool isSelecting, int position)
    {
        m_Select.Visible = isSelecting && position == _index;
        m_PropertyBg.Visible = isSelecting && _soldier != null;
    }
}

public partial class UI_FormationHelpHeroItem
{
    private HeroDevelopData? _hero;

    public int Index { get; private set; }
    /// <summary>
    /// Compared with the player's level on each access, so a slot unlocks without another call to
    /// Init. Index must be set first.
    /// </summary>
    public bool IsLocked => PlayerContext.UserBase.Level < FormationData.HelperUnlockLevels[Index];

    internal void Init(UI_FormationView view, int index)
    {
        Index = index;
        m_LockText.Text = Localize(Texts.TeamUnlocksAtLevel, FormationData.HelperUnlockLevels[index]);
        m_ClickBg.Clicked.Set(() =>
        {
            if (IsLocked) TipsUtil.OpenTips(m_LockText.Text);
            else view.OpenPicker(EmFormationOpeation.SelectHelpHero, index);
        });
        m_DelectIcon.Clicked.Set(() => view.ClearSlot(EmFormationOpeation.SelectHelpHero, index));
    }

    public void SetData(HeroDevelopData? hero, bool showsUnlockLevel)
    {
        _hero = hero;
        m_SelectBg.Visible = hero == null;
        m_item.Visible = hero != null;
        if (hero != null) m_item.SetData(hero);
        m_LockBg.Visible = IsLocked;
        // The text may be hidden on a locked slot, but a click still shows it as a tip.
        m_LockText.Visible = IsLocked && showsUnlockLevel;
    }

    public void UpdateHighlight(bool isSelecting, int position)
    {
        m_Select.Visible = isSelecting && position == Index;
        m_DelectIcon.Visible = isSelecting && _hero != null;
    }
}

/// <summary>The figure of a hero or soldier in a slot.</summary>
internal sealed class FigureSlot
{
    private int _uid;

    /// <summary>Shows a figure, or nothing if the ID is 0. Returns whether a new figure has appeared.</summary>
    public bool UpdateFigure(int uid, string? figure, Node parent)
    {
        // Only the IDs are compared. Starting from 0, ID 7 adds a figure and returns true, 7 again
        // returns false and keeps it, and 0 removes it and returns false.
        if (uid == _uid) return false;

        _uid = uid;
        // This removes all children, so the parent node must hold nothing except the figure.
        parent.RemoveAll(dispose: true);
        if (uid < 1 || figure == null) return false;

        parent.Add(new Figure(figure));
        return true;
    }
}
