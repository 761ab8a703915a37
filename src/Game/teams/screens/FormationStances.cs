using SkiaSharp;

namespace UIPrefab;

public partial class UI_Canvas_Formation
{
    private UI_FormationAdjustView? _stanceView;

    /// <summary>Opens the selection of stances, which covers the team.</summary>
    public void ShowStances()
    {
        if (_stanceView == null)
        {
            Add(_stanceView = UI_FormationAdjustView.CreateInstance());
            _stanceView.Init(m_view, HideStances);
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
        m_paging.TurnRequested = pages =>
        {
            int team = Teams.currPageIndex + pages;
            if (team is >= 1 and <= FormationData.TeamCount) view.GoTo(team);
        };
        m_formatinModelPanel.HeroesSwapped = UpdateModelView;
        m_BackBtn.Clicked.Set(onClose);
        m_SureBtn.Clicked.Set(() =>
        {
            if (view.SaveTeam()) onClose();
        });
    }

    /// <summary>Shows the team and the stances that it can use.</summary>
    public void SetData()
    {
        m_paging.SetPage(Teams.currPageIndex);
        List<FormationPreData> stances = Teams.GetPreFormationList();
        m_formatinList.SetRowRenderer<UI_FormatinPreItem>((index, row) => row.SetData(stances[index], () =>
        {
            Teams.UpdateFormationNum(stances[index].embattleID);
            SetData();
        }));
        m_formatinList.ItemCount = stances.Count;
        UpdateModelView();
    }

    private void UpdateModelView()
    {
        m_FightNum.Text = $"{Teams.GetCurrFormationData().power}";
        m_formatinModelPanel.SetData(Teams.GetCurrFormationData());
    }
}

public partial class UI_FormatinPreItem
{
    public void SetData(FormationPreData stance, Action onSelect)
    {
        bool isUnlocked = stance.isUnLock;
        bool isSelected = isUnlocked && PlayerContext.Instance.formationModel.GetCurrFormationData().EmbattleID == stance.embattleID;
        m_FormationName.Text = stance.config.Name;
        (m_formation12.Visible, m_formation13.Visible) = (stance.IsSpearhead, !stance.IsSpearhead);
        string[] words = stance.DescriptionLines;
        (m_AddText1.Text, m_AddText2.Text) = (words[0], words[1]);
        m_SelectIcon.Visible = m_SelectBg.Visible = isSelected;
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

/// <summary>Shows the team in the layout of its stance. The player can drag a hero to a different slot to swap the two.</summary>
public partial class UI_FormationModelPanel
{
    private const float DropDistance = 80, DraggedScale = 1.1f;
    private const double ReturnSeconds = 0.18;

    private FormationData? _team;
    private Node? _dragged;
    private int _draggedIndex, _targetIndex = -1;
    private float _originalX, _originalY;

    /// <summary>Called when two heroes have been swapped.</summary>
    internal Action HeroesSwapped { get; set; } = () => { };

    private Node Slots => m_Formation_12.Visible ? m_Formation_12 : m_Formation_13;

    protected override void OnBuilt()
    {
        foreach (Node places in (Node[])[m_Formation_12, m_Formation_13])
        {
            for (int i = 0; i < places.ChildCount; i++)
            {
                int index = i;
                Node touched = GetSlot(places, i).m_MouseBg;
                touched.TouchBegan.Add(() => StartDrag(index));
                touched.TouchMoved.Add(e => MoveDragged(e.X, e.Y));
                touched.TouchEnded.Add(EndDrag);
            }
        }
    }

    public void SetData(FormationData team)
    {
        // Don't take a hero away that the player is dragging.
        if (_dragged != null && team == _team) return;
        _team = team;
        bool spearhead = team.preData?.IsSpearhead ?? true;
        (m_Formation_12.Visible, m_Formation_13.Visible) = (spearhead, !spearhead);
        for (int i = 0; i < FormationData.SlotCount; i++)
        {
            PlayerContext.Instance.m_DevelopData.GetHero(team.GetHeroByIndex(i), out HeroDevelopData? hero);
            GetSlot(Slots, i).SetData(hero);
        }
    }

    // Find slots by name, because dragging a hero changes their order.
    private static UI_FormationModelItem GetSlot(Node slots, int index) => (UI_FormationModelItem)slots.Child($"{index}")!;

    private void StartDrag(int index)
    {
        if (_dragged != null || _team?.GetHeroByIndex(index) is not > 0) return;
        UI_FormationModelItem place = GetSlot(Slots, index);
        place.SetInFront(true);
        _dragged = place.m_Model;
        (_draggedIndex, _targetIndex) = (index, -1);
        (_originalX, _originalY) = (_dragged.X, _dragged.Y);
        _dragged.ScaleTo(place.ModelScale * DraggedScale, ReturnSeconds);
    }

    private void MoveDragged(float x, float y)
    {
        if (_dragged == null) return;
        (_dragged.X, _dragged.Y) = _dragged.Parent!.GlobalToLocal(x, y + DropDistance);
        (float footX, float footY) = _dragged.LocalToNode(this, 0, 0);
        _targetIndex = -1;
        for (int i = 0; i < FormationData.SlotCount; i++)
        {
            UI_FormationModelItem place = GetSlot(Slots, i);
            (float placeX, float placeY) = place.LocalToNode(this, place.Width / 2, place.GroundY);
            bool near = i != _draggedIndex && _targetIndex < 0 && MathF.Abs(footX - placeX) < DropDistance && MathF.Abs(footY - placeY) < DropDistance;
            if (near) _targetIndex = i;
            place.DoSelect(near);
        }
    }

    private void EndDrag()
    {
        if (_dragged is not { } figure) return;
        _dragged = null;
        UI_FormationModelItem place = GetSlot(Slots, _draggedIndex);
        place.SetInFront(false);
        if (_targetIndex >= 0)
        {
            GetSlot(Slots, _targetIndex).DoSelect(false);
            (figure.X, figure.Y) = (_originalX, _originalY);
            figure.SetScale(place.ModelScale, place.ModelScale);
            PlayerContext.Instance.formationModel.ChangeHeroIndex(_draggedIndex, _targetIndex);
            App.Current.Sound.Play("sc_chip_move");
            HeroesSwapped();
            return;
        }
        figure.MoveTo(_originalX, _originalY, ReturnSeconds).Ease(Ease.OutBack);
        figure.ScaleTo(place.ModelScale, ReturnSeconds);
    }
}

public partial class UI_FormationModelItem
{
    private static readonly SKColor Yellow = new(0xF8, 0xD0, 0x6B);

    private readonly FigureSlot _figure = new();
    private HeroDevelopData? _hero;
    private float? _scale;

    public float ModelScale => _scale ??= m_Model.ScaleX;
    public float GroundY => m_bg.Y + m_bg.Height / 2;

    public void SetData(HeroDevelopData? hero)
    {
        _hero = hero;
        _ = ModelScale;
        m_AtkText.Visible = m_StarGroup.Visible = hero != null;
        if (hero != null)
        {
            m_AtkText.Text = $"{Localize(Texts.Power)}: {hero.m_Power}";
            m_StarGroup.ShowStarsOf(hero.m_Stars, hero.m_TopStars);
        }
        DoSelect(false);
        if (!_figure.ShowFigure(hero?.m_Uid ?? 0, hero?.m_ModelListConfig?.Resource, m_Model)) return;
        float scale = ModelScale;
        m_Model.SetScale(scale, scale);
        m_Model.PunchScale(scale * 0.1f, -scale * 0.12f, 0.3, vibrations: 3);
    }

    /// <summary>Updates the highlight of the slot where a dragged hero would be put.</summary>
    public void DoSelect(bool isTarget)
    {
        m_bg.Visible = isTarget || _hero != null;
        m_bg.Tint = isTarget ? Yellow : ElementLook.GetLightColor(_hero?.m_Element ?? 0);
    }

    /// <summary>Keeps a hero that's being dragged in front of the others.</summary>
    public void SetInFront(bool isInFront) => SortingOrder = isInFront ? 1 : 0;
}
