namespace Develop;

/// <summary>
/// The first tab of a hero's page. It shows the level, attributes and bonds, and offers the next possible improvement.
/// </summary>
public partial class UI_Information
{
    private HeroDevelopData? _hero;
    private LevelProgressBar _levelBar = null!;
    private AnimatedNumber _power = null!;
    private AnimatedNumber _attack = null!;
    private AnimatedNumber _defense = null!;
    private AnimatedNumber _life = null!;
    private int _lastHeroUid;

    private static DevelopModel Model => PlayerContext.Instance.developModel;

    protected override void OnBuilt()
    {
        _levelBar = new(m_ExpSlider, m_Experience);
        _power = new(m_PowerValue);
        _attack = new(m_ATKValue);
        _defense = new(m_DEFValue);
        _life = new(m_HPValue);

        m_BtnUpgrade.Clicked.Set(() => Model.OnClickHeroAddExp(_hero!.m_Uid));
        m_BtnQualityUp.Clicked.Set(() => Model.HeroUpQuality(_hero!.m_Uid));
        m_BtnQualityUp.IgnoresHastyClicks = true;
        m_BtnDesc.Clicked.Set(() => Model.OpenHeroDesc(_hero!.m_Uid));
        m_BtnRelation.Clicked.Set(() => Model.OpenHeroRelation(_hero!.m_Uid));
    }

    public void Show(HeroDevelopData hero)
    {
        _hero = hero;
        m_Level.Text = $"Lv.  {hero.m_Level}/{hero.m_TopLevel}";
        ShowExp(hero);
        m_RelationInfo.Text = string.Join('\n', hero.m_RelationList.Select(DevelopTexts.FormatBondName));
        ShowAttributes(hero);
        ShowNextImprovement(hero);
    }

    private void ShowExp(HeroDevelopData hero)
    {
        int exp = hero.m_Exp - hero.m_LevelStartExp;
        int expForLevel = hero.m_LevelUpExp - hero.m_LevelStartExp;
        // Don't animate the bar when a promotion resets the level. It isn't animated if its owner changes, so treat each quality
        // as a different owner.
        (int Uid, int Quality) owner = (hero.m_Uid, hero.m_Quality);
        _levelBar.Show(owner, hero.m_Level, exp, expForLevel, hero.AtTopLevel);
    }

    public void ShowAttributes(HeroDevelopData hero)
    {
        bool isSameHero = hero.m_Uid == _lastHeroUid;
        _lastHeroUid = hero.m_Uid;
        _power.Show(hero.m_Power, isSameHero);
        _attack.Show(GetValue(FightPropertyType.Attack), isSameHero);
        _defense.Show(GetValue(FightPropertyType.Defense), isSameHero);
        _life.Show(GetValue(FightPropertyType.Life), isSameHero);

        int GetValue(FightPropertyType type) => (int)(hero.GetPorp(type)?._value ?? 0);
    }

    public void ShowNextImprovement(HeroDevelopData hero)
    {
        bool hasTopQuality = hero.m_Quality == hero.m_TopQuality;
        m_QualityMax.Visible = hasTopQuality;
        m_BtnQualityUp.Visible = !hasTopQuality;

        bool canPromote = !hasTopQuality && hero.AtTopLevel
            && PlayerContext.Instance.m_DevelopData.GetHeroEquipmentAllHas(hero, out _);
        if (canPromote)
        {
            m_next.SelectedPage = "quality";
            FXManager.ShowEffectAtPackage("fx_UI_shengjie", m_EffctCanQuality);
        }
        else
        {
            m_next.SelectedPage = hero.AtTopLevel ? "none" : "level";
            FXManager.HideEffectAtPackage(m_EffctCanQuality);
        }
    }
}

/// <summary>The second tab of a hero's page. It shows the skills, and the points for leveling them up.</summary>
public partial class UI_SkillList
{
    private HeroDevelopData? _hero;

    /// <summary>IDs of the skills that have been unlocked since the player last opened this tab.</summary>
    public HashSet<int> NewSkills { get; } = [];

    protected override void OnBuilt() =>
        m_SkillList.SetRowRenderer<UI_Skill>((index, row) => row.Show(_hero!.m_SkillList[index]));

    public void Show(HeroDevelopData hero)
    {
        _hero = hero;
        m_SkillList.ItemCount = hero.m_SkillList.Count;
        ShowSkillPoints();
    }

    public void ShowSkillPoints()
    {
        DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
        long secondsLeft = owned.m_NextSkillPointTime - EngineUtil.GetServerTime();
        bool isWaiting = owned.m_SkillPoint < owned.m_SkillPointTotal && secondsLeft > 0;
        string timeLeft = isWaiting ? $"({Duration.Full(secondsLeft)})" : "";
        m_SkillPoint.Text = $"{owned.m_SkillPoint} {timeLeft}";
    }

    /// <summary>Updates all skills, and plays an effect if the given skill has leveled up.</summary>
    public void ShowLevelUpEffects(HeroSkillData skill)
    {
        foreach (UI_Skill row in m_SkillList.Children.Cast<UI_Skill>())
        {
            bool hasLeveledUp = row.Skill == skill && row.ShownLevel < skill.m_Level;
            row.Show(row.Skill!);
            if (hasLeveledUp) row.ShowLevelUpEffects();
        }
    }

    /// <summary>Marks the skills that have been unlocked since the player last opened this tab.</summary>
    public void MarkNewSkills()
    {
        foreach (UI_Skill row in m_SkillList.Children.Cast<UI_Skill>())
        {
            bool isNew = row.Skill != null && NewSkills.Remove(row.Skill.m_SkillID);
            row.m_New.Visible = isNew;
        }
    }
}

public partial class UI_Skill
{
    private const string LockedColor = "A2AAAF";
    private const double HoldInterval = 0.35;

    private double _lastHoldLevelUp;

    public HeroSkillData? Skill { get; private set; }
    public int ShownLevel { get; private set; }

    public void Show(HeroSkillData skill)
    {
        // If the row now shows a different skill, remove the previous skill's "new" mark and gains.
        if (Skill != skill)
        {
            m_New.Visible = false;
            m_FloatItem.m_Info.Text = "";
            m_FloatItem.Data = skill;
        }
        Skill = skill;
        ShownLevel = skill.m_Level;

        UI_SkillCellIcon icon = m_SkillCell.m_SkillCellIcon;
        icon.Refresh(skill);
        icon.m_UnlockTips.Visible = false;
        icon.Clicked.Set(OpenDetails);
        m_BtnBG.Clicked.Set(OpenDetails);

        m_Name.Text = skill.m_Name;
        m_Name.Color = ColorUtil.StringToColor(skill.m_UnlockState ? DevelopTexts.NormalColor : LockedColor);
        m_Brings.Text = DescribeNextSkillGain(skill);
        m_UnlockTips.Visible = !skill.m_UnlockState;
        m_UnlockTips.Text = Localize(Texts.UnlocksAtStars, skill.m_UnlockStar);
        UpdateLevelHints(skill);
        UpdateLevelUpButton(skill);

        void OpenDetails() => PlayerContext.Instance.developModel.OpenSkillDesc(skill);
    }

    /// <summary>
    /// Shows the level-up button, or a hint if the skill has its maximum level. The hint depends on whether a promotion would
    /// raise the maximum.
    /// </summary>
    private void UpdateLevelHints(HeroSkillData skill)
    {
        bool isMaxLevel = skill.m_UnlockState && skill.m_Level >= skill.m_TopLevel;
        bool canPromoteHero = PlayerContext.Instance.m_DevelopData.GetHero(skill.m_HeroUID, out HeroDevelopData? hero)
            && hero.m_Quality < hero.m_TopQuality;
        m_NeedQualityUpTips.Visible = isMaxLevel && canPromoteHero;
        m_FullLevelTips.Visible = isMaxLevel && !canPromoteHero;
        m_LevelUpGroup.Visible = skill.m_UnlockState && !isMaxLevel;
    }

    private void UpdateLevelUpButton(HeroSkillData skill)
    {
        bool isAffordable = PlayerContext.UserBase.Coin >= skill.m_LevelUpCost;
        m_Price.Text = skill.m_LevelUpCost == 0 ? Texts.Free : DevelopTexts.FormatPrice(skill.m_LevelUpCost);
        m_BtnLevelUp.m_Normal.Visible = isAffordable;
        m_BtnLevelUp.m_Gray.Visible = !isAffordable;

        m_BtnLevelUp.Clicked.Set(() => LevelUpSkill(skill));
        m_BtnLevelUp.Held.Set(() =>
        {
            if (isAffordable) LevelUpSkillWhileHeld(skill);
        });
    }

    /// <summary>
    /// Levels up a skill repeatedly while its button is held, but slowly enough for the player to read each price. Unlike a tap,
    /// this never offers to buy skill points.
    /// </summary>
    private void LevelUpSkillWhileHeld(HeroSkillData skill)
    {
        double now = App.Current.Clock.UnscaledTime;
        bool isTooSoon = now - _lastHoldLevelUp < HoldInterval;
        bool hasPoints = PlayerContext.Instance.m_DevelopData.m_SkillPoint > 0;
        if (isTooSoon || !hasPoints) return;

        _lastHoldLevelUp = now;
        LevelUpSkill(skill);
    }

    private static void LevelUpSkill(HeroSkillData skill) =>
        PlayerContext.Instance.developModel.HeroSkillLevelUp(skill.m_HeroUID, skill.m_SkillID);

    public void ShowLevelUpEffects()
    {
        FXManager.ShowEffectAtPackage("fx_UI_SkillIcon", m_SkillCell.m_Effect);
        SoundManager.Instance.Play2DSound("ui-he_skillup");
        DevelopTexts.ShowFloatingGains(m_FloatItem, [.. Skill!.AttributeGains, .. Skill.m_SkillUpTip]);
    }

    /// <summary>Describes what the skill gains at the next level that improves it.</summary>
    private static string DescribeNextSkillGain(HeroSkillData skill)
    {
        (int level, List<StringString> gains) = skill.NextImprovement;
        string text = DevelopTexts.JoinGains(gains);
        bool isNextLevel = level == skill.m_Level + 1;
        return text == "" || isNextLevel ? text : Localize(Texts.SkillLater, level, text);
    }
}

/// <summary>The fourth tab of a hero's page. It shows the hero's draugs, and details of the selected one.</summary>
public partial class UI_DraugList
{
    private HeroDevelopData? _hero;
    private LevelProgressBar _levelBar = null!;
    private int _selectedIndex;

    private static DevelopModel Model => PlayerContext.Instance.developModel;
    private HeroDraugData Selected => _hero!.m_HeroDraugList[_selectedIndex];

    protected override void OnBuilt()
    {
        _levelBar = new(m_ExpSlider, m_Experience);
        m_DraugList.SetRowRenderer<UI_DraugCell>((index, cell) =>
        {
            cell.Refresh(_hero!.m_HeroDraugList[index]);
            cell.m_DraugIcon.m_Mark.Visible = index == _selectedIndex;
            cell.m_DraugIcon.Clicked.Set(() => Select(index));
        });
        m_BtnLevelUp.Clicked.Set(() => Model.OpenDraugAddExp(Selected));
        m_BtnLevelUpAlone.Clicked.Set(() => Model.OpenDraugAddExp(Selected));
        m_BtnRinse.Clicked.Set(() => Model.OpenDraugRinse(Selected));
        m_BtnUnlock.Clicked.Set(() => Model.OpenDraugRinse(Selected));
        m_BtnInfo.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.DraugsHelp));
    }

    public void Show(HeroDevelopData hero)
    {
        if (_hero?.m_Uid != hero.m_Uid) _selectedIndex = 0;
        _hero = hero;
        ShowDraugSlots();
    }

    public void SelectFirstDraug() => _selectedIndex = 0;

    public void PlayLevelUpEffect(HeroDraugData slot)
    {
        if (m_DraugList.Item(_hero!.m_HeroDraugList.IndexOf(slot)) is UI_DraugCell cell)
            FXManager.ShowEffectAtPackage("fx_UI_DraugIcon", cell.m_DraugIcon.m_EffBG);
    }

    private void Select(int index)
    {
        _selectedIndex = index;
        ShowDraugSlots();
    }

    private void ShowDraugSlots()
    {
        m_DraugList.ItemCount = _hero!.m_HeroDraugList.Count;
        if (_hero.m_HeroDraugList.Count == 0)
        {
            m_InfoGroup.Visible = m_BtnUnlock.Visible = false;
            return;
        }

        HeroDraugData slot = Selected;
        bool isFilled = slot.m_UnlockState == EMDraugLockState.Unlocked;
        bool canUnlock = slot.m_UnlockState == EMDraugLockState.NeedUnlock;
        m_InfoGroup.Visible = isFilled;
        m_BtnUnlock.Visible = !isFilled;
        m_BtnUnlock.SetLockReason(canUnlock ? null : DevelopTexts.DescribeUnlockRequirement(slot));
        if (isFilled) ShowDraug(slot);
    }

    private void ShowDraug(HeroDraugData draug)
    {
        bool isMaxLevel = draug.m_Level >= draug.m_TopLevel;
        int expForLevel = draug.m_LevelUpExp - draug.m_LevelStartExp;
        m_Name.Text = draug.m_DraugName;
        m_PropValue.Text = $"{draug.m_DraugPorpStr.m_Key}   +{draug.m_DraugPorpStr.m_Value}";
        _levelBar.Show(draug, draug.m_Level, draug.m_CurrLvExp, expForLevel, isMaxLevel);
        m_FullLvTips.Visible = isMaxLevel;

        // A draug that comes with its hero can't be rerolled, so it only has a button for leveling up.
        m_BtnRinse.Visible = !draug.m_IsSpecial;
        m_BtnLevelUp.Visible = !draug.m_IsSpecial;
        m_BtnLevelUpAlone.Visible = draug.m_IsSpecial;

        string? lockReason = isMaxLevel ? ExplainMaxLevel(_hero!) : null;
        m_BtnLevelUp.SetLockReason(lockReason);
        m_BtnLevelUpAlone.SetLockReason(lockReason);
    }

    private static string ExplainMaxLevel(HeroDevelopData hero) =>
        hero.m_Quality < hero.m_TopQuality ? Texts.SkillNeedsQuality : Texts.TopLevelReached;
}
