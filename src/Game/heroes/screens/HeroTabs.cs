namespace Develop;

/// <summary>The first tab: level, attributes and bonds, and the next possible improvement.</summary>
public partial class UI_Information
{
    private HeroDevelopData? _hero;
    private LevelStanding _standing = null!;
    private AnimatedNumber _power = null!, _attack = null!, _defense = null!, _life = null!;
    private int _valuesOf;

    private static DevelopModel Model => PlayerContext.Instance.developModel;

    protected override void OnBuilt()
    {
        _standing = new(m_ExpSlider, m_Experience);
        (_power, _attack, _defense, _life) = (new(m_PowerValue), new(m_ATKValue), new(m_DEFValue), new(m_HPValue));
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
        int start = hero.m_LevelStartExp;
        _standing.Show(
            (hero.m_Uid, hero.m_Quality), hero.m_Level, hero.m_Exp - start, hero.m_LevelUpExp - start, hero.AtTopLevel);
        m_RelationInfo.Text = string.Join('\n', hero.m_RelationList.Select(
            bond => ColorUtil.AddColorF(DevelopTexts.Bond(bond), bond.m_CurrLevel < 1 ? DevelopTexts.GrayColor : "D2DFF1")));
        ShowValues(hero);
        ShowNextStep(hero);
    }

    public void ShowValues(HeroDevelopData hero)
    {
        bool isSame = hero.m_Uid == _valuesOf;
        _valuesOf = hero.m_Uid;
        _power.Show(hero.m_Power, isSame);
        _attack.Show(Value(FightPropertyType.Attack), isSame);
        _defense.Show(Value(FightPropertyType.Defense), isSame);
        _life.Show(Value(FightPropertyType.Life), isSame);

        int Value(FightPropertyType type) => (int)(hero.GetPorp(type)?._value ?? 0);
    }

    public void ShowNextStep(HeroDevelopData hero)
    {
        bool atTop = hero.m_Quality == hero.m_TopQuality;
        bool canRise = !atTop && hero.AtTopLevel && PlayerContext.Instance.m_DevelopData.GetHeroEquipmentAllHas(hero, out _);
        m_next.SelectedPage = canRise ? "quality" : hero.AtTopLevel ? "none" : "level";
        m_QualityMax.Visible = atTop;
        m_BtnQualityUp.Visible = !atTop;
        if (canRise) FXManager.ShowEffectAtPackage("fx_UI_shengjie", m_EffctCanQuality);
        else FXManager.HideEffectAtPackage(m_EffctCanQuality);
    }
}

/// <summary>The second tab: skills, and the points for leveling them up.</summary>
public partial class UI_SkillList
{
    private HeroDevelopData? _hero;

    /// <summary>IDs of the skills that were unlocked since the player last opened this tab.</summary>
    public HashSet<int> NewSkills { get; } = [];

    protected override void OnBuilt() =>
        m_SkillList.SetRowRenderer<UI_Skill>((index, row) => row.Show(_hero!.m_SkillList[index]));

    public void Show(HeroDevelopData hero)
    {
        _hero = hero;
        m_SkillList.ItemCount = hero.m_SkillList.Count;
        ShowPoints();
    }

    public void ShowPoints()
    {
        DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
        long seconds = owned.m_NextSkillPointTime - EngineUtil.GetServerTime();
        string next = owned.m_SkillPoint < owned.m_SkillPointTotal && seconds > 0
            ? $"({Duration.Full(seconds)})" : "";
        m_SkillPoint.Text = $"{owned.m_SkillPoint} {next}";
    }

    /// <summary>Updates all skills, and celebrates the new level of one.</summary>
    public void Raised(HeroSkillData skill)
    {
        foreach (UI_Skill row in m_SkillList.Children.Cast<UI_Skill>())
        {
            bool raised = row.Skill == skill && row.ShownLevel < skill.m_Level;
            row.Show(row.Skill!);
            if (raised) row.Cheer();
        }
    }

    /// <summary>Marks the skills that are new. They're only marked once.</summary>
    public void MarkNewOnes()
    {
        foreach (UI_Skill row in m_SkillList.Children.Cast<UI_Skill>())
            row.m_New.Visible = row.Skill != null && NewSkills.Remove(row.Skill.m_SkillID);
    }
}

public partial class UI_Skill
{
    private const string Quiet = "A2AAAF";
    private const double BetweenLevels = 0.35;

    private double _raisedAt;

    public HeroSkillData? Skill { get; private set; }
    public int ShownLevel { get; private set; }

    public void Show(HeroSkillData skill)
    {
        if (Skill != skill) m_New.Visible = false;
        Skill = skill;
        ShownLevel = skill.m_Level;
        bool open = skill.m_UnlockState, full = skill.m_Level >= skill.m_TopLevel;
        m_SkillCell.m_SkillCellIcon.Refresh(skill);
        m_SkillCell.m_SkillCellIcon.m_UnlockTips.Visible = false;
        m_Name.Text = skill.m_Name;
        m_Name.Color = ColorUtil.StringToColor(open ? DevelopTexts.EnoughColor : Quiet);
        m_UnlockTips.Visible = !open;
        m_UnlockTips.Text = Localize(Texts.UnlocksAtStars, skill.m_UnlockStar);

        bool moreQualities = PlayerContext.Instance.m_DevelopData.GetHero(skill.m_HeroUID, out HeroDevelopData? hero)
            && hero.m_Quality < hero.m_TopQuality;
        m_Brings.Text = Brings(skill);
        m_NeedQualityUpTips.Visible = open && full && moreQualities;
        m_FullLevelTips.Visible = open && full && !moreQualities;
        m_LevelUpGroup.Visible = open && !full;

        bool affordable = PlayerContext.UserBase.Coin >= skill.m_LevelUpCost;
        m_Price.Text = skill.m_LevelUpCost == 0 ? Texts.Free : DevelopTexts.Price(skill.m_LevelUpCost);
        (m_BtnLevelUp.m_Normal.Visible, m_BtnLevelUp.m_Gray.Visible) = (affordable, !affordable);

        m_BtnLevelUp.Clicked.Set(Raise);
        // Holding the button keeps leveling up, slowly enough to see each price. It never offers to buy more points.
        m_BtnLevelUp.Held.Set(() =>
        {
            double now = App.Current.Clock.UnscaledTime;
            if (now - _raisedAt < BetweenLevels || !affordable || PlayerContext.Instance.m_DevelopData.m_SkillPoint < 1) return;
            _raisedAt = now;
            Raise();
        });
        m_BtnBG.Clicked.Set(() => PlayerContext.Instance.developModel.OpenSkillDesc(skill));
        m_SkillCell.m_SkillCellIcon.Clicked.Set(() => PlayerContext.Instance.developModel.OpenSkillDesc(skill));

        void Raise() => PlayerContext.Instance.developModel.HeroSkillLevelUp(skill.m_HeroUID, skill.m_SkillID);
    }

    public void Cheer()
    {
        FXManager.ShowEffectAtPackage("fx_UI_SkillIcon", m_SkillCell.m_Effect);
        SoundManager.Instance.Play2DSound("ui-he_skillup");
        DevelopTexts.Float(m_FloatItem, [.. Skill!.AttributeTips, .. Skill.m_SkillUpTip]);
    }

    private static string Brings(HeroSkillData skill)
    {
        (int level, List<StringString> gains) = skill.NextUp;
        string text = DevelopTexts.List(gains);
        return text == "" || level == skill.m_Level + 1 ? text
            : Localize(Texts.SkillLater, level, text);
    }
}

/// <summary>The fourth tab: the hero's draugs, and details of the selected one.</summary>
public partial class UI_DraugList
{
    private HeroDevelopData? _hero;
    private LevelStanding _standing = null!;
    private int _chosen;

    private static DevelopModel Model => PlayerContext.Instance.developModel;
    private HeroDraugData Chosen => _hero!.m_HeroDraugList[_chosen];

    protected override void OnBuilt()
    {
        _standing = new(m_ExpSlider, m_Experience);
        m_DraugList.SetRowRenderer<UI_DraugCell>((index, cell) =>
        {
            cell.Refresh(_hero!.m_HeroDraugList[index]);
            cell.m_DraugIcon.m_Mark.Visible = index == _chosen;
            cell.m_DraugIcon.Clicked.Set(() => Choose(index));
        });
        m_BtnLevelUp.Clicked.Set(() => Model.OpenDraugAddExp(Chosen));
        m_BtnLevelUpAlone.Clicked.Set(() => Model.OpenDraugAddExp(Chosen));
        m_BtnRinse.Clicked.Set(() => Model.OpenDraugRinse(Chosen));
        m_BtnUnlock.Clicked.Set(() => Model.OpenDraugRinse(Chosen));
        m_BtnInfo.Clicked.Set(() => TipsUtil.OpenHelpTips(Texts.Help, Texts.DraugsHelp));
    }

    public void Show(HeroDevelopData hero)
    {
        if (_hero?.m_Uid != hero.m_Uid) _chosen = 0;
        _hero = hero;
        ShowAll();
    }

    public void ChooseFirst() => _chosen = 0;

    public void Cheer(HeroDraugData slot)
    {
        if (m_DraugList.Item(_hero!.m_HeroDraugList.IndexOf(slot)) is UI_DraugCell cell)
            FXManager.ShowEffectAtPackage("fx_UI_DraugIcon", cell.m_DraugIcon.m_EffBG);
    }

    private void Choose(int index)
    {
        _chosen = index;
        ShowAll();
    }

    private void ShowAll()
    {
        m_DraugList.ItemCount = _hero!.m_HeroDraugList.Count;
        if (_hero.m_HeroDraugList.Count == 0)
        {
            m_InfoGroup.Visible = m_BtnUnlock.Visible = false;
            return;
        }
        HeroDraugData draug = Chosen;
        bool filled = draug.m_UnlockState == EMDraugLockState.Unlocked, full = draug.m_Level >= draug.m_TopLevel;
        m_InfoGroup.Visible = filled;
        m_BtnUnlock.Visible = !filled;
        m_BtnUnlock.SetLockReason(draug.m_UnlockState == EMDraugLockState.NeedUnlock ? null : DevelopTexts.OpensWith(draug));
        if (!filled) return;
        m_Name.Text = draug.m_DraugName;
        m_PropValue.Text = $"{draug.m_DraugPorpStr.m_Key}   +{draug.m_DraugPorpStr.m_Value}";
        _standing.Show(draug, draug.m_Level, draug.m_CurrLvExp, draug.m_LevelUpExp - draug.m_LevelStartExp, full);
        m_BtnRinse.Visible = m_BtnLevelUp.Visible = !draug.m_IsSpecial;
        m_BtnLevelUpAlone.Visible = draug.m_IsSpecial;
        string? why = !full ? null : _hero.m_Quality < _hero.m_TopQuality ? Texts.SkillNeedsQuality : Texts.TopLevelReached;
        m_BtnLevelUp.SetLockReason(why);
        m_BtnLevelUpAlone.SetLockReason(why);
        m_FullLvTips.Visible = full;
    }
}
