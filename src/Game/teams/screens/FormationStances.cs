using SkiaSharp;

namespace UIPrefab;

public partial class UI_Canvas_Formation
{
    private UI_FormationAdjustView? _stanceView;

    /// <summary>Opens the stance selection, which covers the team.</summary>
    public void ShowStances()
    {
        if (_stanceView == null)
        {
            _stanceView = UI_FormationAdjustView.CreateInstance();
            Add(_stanceView);
            _stanceView.Init(m_view, onClose: HideStances);
        }
        _stanceView.Visible = true;
        _stanceView.SetData();
    }

    public void Refresh()
    {
        m_view.Refresh();
        if (_stanceView is { Visible: true }) _stanceView.SetData();
    }

    public void HideStances()
    {
        if (_stanceView is not { Visible: true }) return;

        _stanceView.Visible = false;
        m_view.UpdateView();
    }
}

public partial class UI_FormationAdjustView
{
    private static FormationModel Teams => PlayerContext.Instance.formationModel;

    internal void Init(UI_FormationView view, Action onClose)
    {
        m_paging.PageTurnRequested = pages =>
        {
            int team = Teams.currPageIndex + pages;
            if (team is >= 1 and <= FormationData.TeamCount) view.GoToTeam(team);
        };
        m_formatinModelPanel.HeroesSwapped = UpdateModelView;
        m_BackBtn.Clicked.Set(onClose);
        m_SureBtn.Clicked.Set(() =>
        {
            bool isSaved = view.SaveTeam();
            if (isSaved) onClose();
        });
    }

    /// <summary>Shows the current team and all stances.</summary>
    public void SetData()
    {
        m_paging.SetPage(Teams.currPageIndex);
        List<FormationPreData> stances = Teams.GetPreFormationList();
        m_formatinList.SetRowRenderer<UI_FormatinPreItem>((index, row) =>
        {
            FormationPreData stance = stances[index];
            row.SetData(stance, onSelect: () => SelectStance(stance.embattleID));
        });
        m_formatinList.ItemCount = stances.Count;
        UpdateModelView();
    }

    private void SelectStance(int stance)
    {
        Teams.UpdateFormationNum(stance);
        SetData();
    }

    private void UpdateModelView()
    {
        FormationData team = Teams.GetCurrFormationData();
        m_FightNum.Text = $"{team.power}";
        m_formatinModelPanel.SetData(team);
    }
}

public partial class UI_FormatinPreItem
{
    public void SetData(FormationPreData stance, Action onSelect)
    {
        FormationData team = PlayerContext.Instance.formationModel.GetCurrFormationData();
        bool isUnlocked = stance.isUnLock;
        bool isSelected = isUnlocked && team.EmbattleID == stance.embattleID;

        string[] description = stance.DescriptionLines;
        m_FormationName.Text = stance.config.Name;
        m_AddText1.Text = description[0];
        m_AddText2.Text = description[1];
        m_formation12.Visible = stance.IsSpearhead;
        m_formation13.Visible = !stance.IsSpearhead;

        m_SelectIcon.Visible = isSelected;
        m_SelectBg.Visible = isSelected;
        m_UnSelectIcon.Visible = isUnlocked && !isSelected;
        m_LockBg.Visible = !isUnlocked;
        if (!isUnlocked)
        {
            string technology = PlayerContext.Instance.cityData.GetResearchConfigByID(stance.scienceId)?.m_Name ?? "";
            m_Text.Text = Localize(Texts.NeedsLevel, technology, stance.scienceLevel);
        }

        Clicked.Set(() =>
        {
            if (isUnlocked) onSelect();
            else TipsUtil.OpenTips(m_Text.Text);
        });
    }
}

/// <summary>
/// Shows the team in the layout of its stance. Dragging a hero to a different slot swaps the heroes in the two slots.
/// </summary>
public partial class UI_FormationModelPanel
{
    /// <summary>How close a dragged hero has to be to the center of a slot to be dropped there.</summary>
    private const float DropDistance = 80;

    /// <summary>How far a dragged hero's feet are below the player's finger.</summary>
    private const float FeetOffset = 80;

    private const float DraggedScale = 1.1f;
    private const double AnimationSeconds = 0.18;

    private FormationData? _team;
    private Node? _draggedFigure;
    private int _sourceIndex;
    private int _targetIndex = -1;

    /// <summary>Called when two heroes have been swapped.</summary>
    internal Action HeroesSwapped { get; set; } = () => { };

    private Node Slots => m_Formation_12.Visible ? m_Formation_12 : m_Formation_13;

    protected override void OnBuilt()
    {
        // There are two layouts of the team, each with its own slots. Only one of them is visible.
        foreach (Node slots in (Node[])[m_Formation_12, m_Formation_13])
        {
            for (int i = 0; i < slots.ChildCount; i++)
            {
                int index = i;
                Node touchArea = GetHeroSlot(slots, index).m_MouseBg;
                touchArea.TouchBegan.Add(() => StartDrag(index));
                touchArea.TouchMoved.Add(e => MoveDraggedHero(e.X, e.Y));
                touchArea.TouchEnded.Add(EndDrag);
            }
        }
    }

    public void SetData(FormationData team)
    {
        // Don't replace the figures while the player is dragging one of them.
        if (_draggedFigure != null && team == _team) return;

        _team = team;
        bool isSpearhead = team.preData?.IsSpearhead ?? true;
        m_Formation_12.Visible = isSpearhead;
        m_Formation_13.Visible = !isSpearhead;
        for (int i = 0; i < FormationData.SlotCount; i++)
        {
            PlayerContext.Instance.m_DevelopData.GetHero(team.GetHeroByIndex(i), out HeroDevelopData? hero);
            GetHeroSlot(Slots, i).SetData(hero);
        }
    }

    // Find the slots by name, because dragging a hero changes the order of the slots.
    private static UI_FormationModelItem GetHeroSlot(Node slots, int index) => (UI_FormationModelItem)slots.Child($"{index}")!;

    private void StartDrag(int index)
    {
        bool hasHero = _team != null && _team.GetHeroByIndex(index) > 0;
        if (_draggedFigure != null || !hasHero) return;

        UI_FormationModelItem slot = GetHeroSlot(Slots, index);
        slot.SetInFront(true);
        _draggedFigure = slot.m_Model;
        _sourceIndex = index;
        _targetIndex = -1;
        _draggedFigure.ScaleTo(slot.ModelScale * DraggedScale, AnimationSeconds);
    }

    private void MoveDraggedHero(float x, float y)
    {
        if (_draggedFigure == null) return;

        (_draggedFigure.X, _draggedFigure.Y) = _draggedFigure.Parent!.GlobalToLocal(x, y + FeetOffset);
        (float feetX, float feetY) = _draggedFigure.LocalToNode(this, 0, 0);
        _targetIndex = FindDropTarget(feetX, feetY);
        for (int i = 0; i < FormationData.SlotCount; i++) GetHeroSlot(Slots, i).DoSelect(isTarget: i == _targetIndex);
    }

    /// <summary>Returns the index of the slot where the dragged hero would be dropped, or -1 if there's none.</summary>
    private int FindDropTarget(float feetX, float feetY)
    {
        for (int i = 0; i < FormationData.SlotCount; i++)
        {
            if (i != _sourceIndex && IsNearSlot(GetHeroSlot(Slots, i), feetX, feetY)) return i;
        }
        return -1;
    }

    private bool IsNearSlot(UI_FormationModelItem slot, float x, float y)
    {
        (float centerX, float centerY) = slot.LocalToNode(this, slot.Width / 2, slot.GroundY);
        return MathF.Abs(x - centerX) < DropDistance && MathF.Abs(y - centerY) < DropDistance;
    }

    private void EndDrag()
    {
        if (_draggedFigure == null) return;

        Node figure = _draggedFigure;
        _draggedFigure = null;
        UI_FormationModelItem slot = GetHeroSlot(Slots, _sourceIndex);
        slot.SetInFront(false);
        (float x, float y) = slot.ModelPosition;

        bool hasTarget = _targetIndex >= 0;
        if (hasTarget)
        {
            // Return the dragged node to its original position, because the slot's new hero will be shown there.
            figure.SetPosition(x, y);
            figure.SetScale(slot.ModelScale, slot.ModelScale);
            SwapHeroes();
        }
        else
        {
            figure.MoveTo(x, y, AnimationSeconds).Ease(Ease.OutBack);
            figure.ScaleTo(slot.ModelScale, AnimationSeconds);
        }
    }

    private void SwapHeroes()
    {
        GetHeroSlot(Slots, _targetIndex).DoSelect(false);
        PlayerContext.Instance.formationModel.ChangeHeroIndex(_sourceIndex, _targetIndex);
        App.Current.Sound.Play("sc_chip_move");
        HeroesSwapped();
    }
}

public partial class UI_FormationModelItem
{
    private static readonly SKColor Yellow = new(0xF8, 0xD0, 0x6B);

    private readonly FigureSlot _figure = new();
    private HeroDevelopData? _hero;

    /// <summary>The figure's scale and position in the layout, no matter how it's currently animated.</summary>
    public float ModelScale { get; private set; }
    public (float X, float Y) ModelPosition { get; private set; }
    public float GroundY => m_bg.Y + m_bg.Height / 2;

    protected override void OnBuilt()
    {
        ModelScale = m_Model.ScaleX;
        ModelPosition = (m_Model.X, m_Model.Y);
    }

    public void SetData(HeroDevelopData? hero)
    {
        _hero = hero;
        m_AtkText.Visible = hero != null;
        m_StarGroup.Visible = hero != null;
        if (hero != null)
        {
            m_AtkText.Text = $"{Localize(Texts.Power)}: {hero.m_Power}";
            m_StarGroup.ShowStars(hero.m_Stars, hero.m_TopStars);
        }
        DoSelect(false);

        bool isNew = _figure.UpdateFigure(hero?.m_Uid ?? 0, hero?.m_ModelListConfig?.Resource, m_Model);
        if (!isNew) return;

        m_Model.SetScale(ModelScale, ModelScale);
        m_Model.PunchScale(x: ModelScale * 0.1f, y: -ModelScale * 0.12f, seconds: 0.3, vibrations: 3);
    }

    /// <summary>Highlights the slot if a dragged hero would be dropped there, or removes the highlight.</summary>
    public void DoSelect(bool isTarget)
    {
        m_bg.Visible = isTarget || _hero != null;
        m_bg.Tint = isTarget ? Yellow : ElementLook.GetLightColor(_hero?.m_Element ?? 0);
    }

    /// <summary>
    /// Moves the hero in front of the others while it's being dragged, so that they don't cover it. Afterward, moves it back.
    /// </summary>
    public void SetInFront(bool isInFront) => SortingOrder = isInFront ? 1 : 0;
}
