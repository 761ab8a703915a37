using UIPrefab;

namespace Develop;

public partial class UI_HeroInfoPanel
{
    private const double FlightInterval = 0.1;

    private readonly UI_StageLight _light = UI_StageLight.CreateInstance();
    private Node[] _partsForOwnedHeroes = [];
    private List<HeroDevelopData> _heroes = [];
    private bool _isAnimating;

    private static DevelopModel Model => PlayerContext.Instance.developModel;

    /// <summary>The hero on this page. The hero's ID is -1 if the player doesn't have the hero.</summary>
    public HeroDevelopData? Hero { get; private set; }

    public UI_ShowModelToUI Stage { get; } = UI_ShowModelToUI.CreateInstance();

    protected override void OnBuilt()
    {
        // Insert the light behind the pedestal that the hero stands on, but in front of the background.
        Stage.AddAt(_light, 1);
        m_graph.SetContent(Stage);
        _partsForOwnedHeroes =
        [
            m_BtnGroupBG, m_BtnGroup, m_InfoBG, m_BtnGroupLine, m_InformationPanel, m_SkillListPanel, m_RiseStarPanel,
            m_DraugListPanel, m_EquipmentList, m_BtnExtend,
        ];
        m_BtnExtend.Clicked.Set(() => Model.OpenHeroExtend(Hero!.m_Uid));
        m_BtnSkill.Clicked.Add(m_SkillListPanel.MarkNewSkills);
        m_BtnSkill.Clicked.Add(() => m_BtnSkill.m_New.Visible = false);

        // Tapping four times shows the attributes that are normally hidden. Another four taps hide them again.
        int taps = 0;
        m_HeroInfo.m_BtnTest.Clicked.Add(() =>
        {
            taps++;
            if (taps % 4 == 0) Model.m_IsInfoTest = !Model.m_IsInfoTest;
        });
    }

    /// <summary>
    /// Shows a hero, starting with the first tab. The order in which the player can browse the heroes stays the same until the
    /// page is opened again.
    /// </summary>
    public void Open(HeroDevelopData hero)
    {
        _heroes = PlayerContext.Instance.m_DevelopData.SortedHeroes;
        m_c1.SelectedPage = "information";
        m_BtnSkill.m_New.Visible = false;
        m_DraugListPanel.SelectFirstDraug();
        Show(hero, playGreeting: true);
    }

    /// <summary>Shows the same hero again, without any running animations.</summary>
    public void ShowHeroAgain()
    {
        if (Hero != null) Show(Hero);
    }

    /// <summary>Shows the current state of the hero. Does nothing while an animation blocks the page.</summary>
    public void Refresh()
    {
        if (Hero == null || _isAnimating) return;

        m_Mask.Visible = NetworkManager.Instance.IsPlayerBlocked;
        m_HeroInfo.Show(Hero);
        bool isMissing = Hero.m_Uid < 0;
        if (isMissing) return;

        ShowEquipmentSlots();
        m_InformationPanel.Show(Hero);
        m_SkillListPanel.Show(Hero);
        m_RiseStarPanel.SetHeroData(Hero, needAnim: false);
        m_DraugListPanel.Show(Hero);

        m_BtnDraug.UpdateLock(ProgressionRules.DraugsFunction);
        m_BtnRiseStar.UpdateLock(ProgressionRules.HeroStarsFunction);
        m_BtnSkill.UpdateLock(ProgressionRules.SkillsFunction);
        bool canGetStar = Hero.m_Stars < Hero.m_TopStars && Hero.FragmentEnough;
        // m_Read is the button's notification badge.
        m_BtnRiseStar.m_Read.Visible = m_BtnRiseStar.Enabled && canGetStar;
    }

    /// <summary>Shows the next hero in the list, or the previous one if the step is -1.</summary>
    public void SwitchHero(int step)
    {
        if (Hero is { m_Uid: > 0 })
        {
            int index = _heroes.IndexOf(Hero);
            if (_heroes.Count > 1) Show(GetNeighboringHero(_heroes, index, step), playGreeting: true);
        }
        else
        {
            // On the page of a missing hero, the player browses the other missing heroes.
            List<NotOwnedHeroData> missingHeroes = PlayerContext.Instance.m_DevelopData.SortedNotOwnedHeroes;
            int index = missingHeroes.FindIndex(other => other.m_Config.RoleID == Hero?.m_RoleID);
            if (missingHeroes.Count > 0) Model.OpenNoHeroInfo(GetNeighboringHero(missingHeroes, index, step));
        }
    }

    /// <summary>Returns the next or previous hero. The first hero comes after the last one.</summary>
    private static T GetNeighboringHero<T>(List<T> heroes, int index, int step) =>
        heroes[(index + step + heroes.Count) % heroes.Count];

    public UI_EquipmentItem? GetEquipmentSlot(int index) =>
        m_EquipmentList.Children.ElementAtOrDefault(index) as UI_EquipmentItem;

    /// <summary>The first equipment slot that can be filled, or simply the first slot if none can be filled.</summary>
    public UI_EquipmentItem? NextSlotToFill =>
        m_EquipmentList.Children.OfType<UI_EquipmentItem>().FirstOrDefault(slot => slot.CanFill) ?? GetEquipmentSlot(0);

    /// <summary>Plays an effect on the slot that was filled, and shows what the hero has gained.</summary>
    public void ShowEquipmentEffects(EquipmentData slot)
    {
        GetEquipmentSlot(Hero!.m_EquipmentList.IndexOf(slot))?.PlayEquipEffect();
        DevelopTexts.ShowFloatingGains(m_FloatItem, DevelopDataMgr.DescribeGains(slot.m_EquipmentPropList));
    }

    /// <summary>
    /// Plays the animation in which all equipment flies into the hero before a promotion. The page can't be used until the
    /// animation is finished.
    /// </summary>
    public void PlayPromotionAnimation()
    {
        _isAnimating = m_Mask.Visible = true;

        // The equipment flies to the middle of the text above the hero.
        float slotX = (m_FloatItem.Width - GetEquipmentSlot(0)!.Width) / 2;
        (float x, float y) = m_FloatItem.LocalToGlobal(slotX, 0);
        for (int i = 0; i < Hero!.m_EquipmentList.Count; i++)
        {
            if (GetEquipmentSlot(i) is not { } slot) continue;

            // A quick promotion crafts the missing equipment, so show all slots as filled.
            slot.Show(Hero.m_EquipmentList[i], isEquipped: true);
            slot.PlayEquipEffect();
            App.Current.After(i * FlightInterval, () => slot.FlyItemTo(x, y), slot.Scope);
        }
    }

    /// <summary>Blocks the page while an animation is playing. A tap skips the rest of the animation.</summary>
    public void BlockInputDuringAnimation(double seconds, Action onFinished, Scope scope)
    {
        IDisposable? timer = null;
        timer = App.Current.After(seconds, UnblockInput, scope);
        m_Mask.Clicked.Set(UnblockInput);
        _isAnimating = m_Mask.Visible = true;

        void UnblockInput()
        {
            // If the player has skipped the animation, the timer is still running.
            timer?.Dispose();
            EndAnimation();
            Refresh();
            onFinished();
        }
    }

    /// <summary>Marks a skill as new, along with the button that opens the skills tab.</summary>
    public void MarkSkillAsNew(HeroSkillData skill)
    {
        m_BtnSkill.m_New.Visible = true;
        m_SkillListPanel.NewSkills.Add(skill.m_SkillID);
    }

    private void Show(HeroDevelopData hero, bool playGreeting = false)
    {
        Hero = hero;
        bool isOwned = hero.m_Uid > 0;
        foreach (Node part in _partsForOwnedHeroes) part.Visible = isOwned;
        EndAnimation();
        m_FloatItem.m_Info.Text = "";
        m_FloatItem.Data = hero;
        if (hero.m_ModelListConfig is { } model) Stage.ShowModel(model, bIdle: !playGreeting);
        _light.m_element.SelectedIndex = hero.m_Element - 1;

        if (isOwned) hero.SetIsNew(false);
        Refresh();
    }

    /// <summary>Lets <see cref="Refresh"/> update the page again.</summary>
    private void EndAnimation()
    {
        _isAnimating = false;
        m_Mask.Clicked.Clear();
    }

    private void ShowEquipmentSlots()
    {
        for (int i = 0; i < m_EquipmentList.ChildCount; i++)
        {
            EquipmentData? slot = Hero!.m_EquipmentList.ElementAtOrDefault(i);
            UI_EquipmentItem node = GetEquipmentSlot(i)!;
            node.Visible = slot != null;
            if (slot != null) node.Refresh(Hero.m_Uid, slot);
        }
    }
}

/// <summary>A slot for equipment, with the item that belongs there.</summary>
public partial class UI_EquipmentItem
{
    private const double FlightSeconds = 0.5;

    private (float X, float Y)? _startPosition;

    /// <summary>Whether the slot shows that the player has the item or can craft it.</summary>
    public bool CanFill => m_EquipmengIcon.m_state.SelectedPage is "compose" or "equip";

    public void Refresh(int heroUid, EquipmentData slot)
    {
        _startPosition ??= (m_EquipmengIcon.X, m_EquipmengIcon.Y);
        (m_EquipmengIcon.X, m_EquipmengIcon.Y) = _startPosition.Value;
        m_BG.Alpha = 0;
        m_EquipmengIcon.Visible = true;
        Show(slot, slot.m_Equiped);
        m_EquipmengIcon.Clicked.Set(() => PlayerContext.Instance.developModel.OpenEquipmentInfo(heroUid, slot));
    }

    public void Show(EquipmentData slot, bool isEquipped)
    {
        m_EquipmengIcon.m_Icon.Url = PathUtil.GetCommonIconURL(slot.m_Icon);
        m_EquipmengIcon.m_state.SelectedPage = isEquipped ? "worn" : GetPageNameForState(slot.m_State);
        m_EquipmengIcon.m_StarList.ShowStars(slot.m_Star);
        m_EquipmengIcon.m_BG.Style = Theme.Get(Common.UI_ItemCell.GetFrameStyle(isEquipped ? slot.m_Star : 0));
    }

    private static string GetPageNameForState(EMEquipmentState state) => state switch
    {
        EMEquipmentState.HasCompose => "compose",
        EMEquipmentState.HasEquipment => "equip",
        _ => "missing",
    };

    public void PlayEquipEffect()
    {
        FXManager.ShowEffectAtPackage("fx_UI_zhuangbei", m_EquipmengIcon.m_graph);
        SoundManager.Instance.Play2DSound("ui_equip");
    }

    /// <summary>Moves the item to a position on the canvas, where it disappears.</summary>
    public void FlyItemTo(float x, float y)
    {
        m_BG.Alpha = 1;
        m_EquipmengIcon.MoveToGlobal(x, y, FlightSeconds).OnComplete(() => m_EquipmengIcon.Visible = false);
    }
}
