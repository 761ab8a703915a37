/*
 * Connects a hero's page to the develop events that change the hero. StartUpdateView decides which
 * hero the panel opens with, and after that the panel's own Hero is what counts, because the arrow
 * buttons can move to another one. OnOpened registers the event handlers, and each handler ignores
 * heroes other than the one on display. Improvements end in floating gains and an effect on the
 * model, but promotions and new stars first go through a summary screen whose callback starts
 * them.
 */
using System.Globalization;
using Develop;
using Change = VelkGame.EMDevelopEventType;

namespace VelkGame;

/// <summary>The page of a hero, with the attributes, equipment, skills, stars and draugs.</summary>
[Screen(ComDef.HeroInfoUITask, ResourceBar = ResourceLabShowType.Hero)]
public sealed class HeroInfoUITask(string name) : PanelTask<UI_HeroInfoPanel>(name)
{
    private const string LevelEffect = "fx_hero_upgrade", QualityEffect = "fx_hero_upgrade2", StarEffect = "fx_hero_upgrade3";

    /// <summary>How many seconds the player can see a new star before the summary covers the page.</summary>
    private const double SummaryDelay = 1;

    /// <summary>
    /// Looked up again at each use instead of being kept in a field, so the page follows whatever
    /// data the player context currently holds.
    /// </summary>
    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;

    /// <summary>Whether the tutorial has to wait for a list that's scrolling automatically. This page has no such list.</summary>
    public bool IsInfoListMoving => false;

    protected override void OnGameObjectCreate()
    {
        panel.m_BtnBack.Clicked.Set(Close);
        panel.m_BtnLeft.Clicked.Set(() => panel.SwitchHero(-1));
        panel.m_BtnRight.Clicked.Set(() => panel.SwitchHero(1));
        base.OnGameObjectCreate();
    }

    protected override void OnOpened()
    {
        EventManager.AddListenerT(DevelopEvents.HeroImproved, OnHeroImproved, Scope);
        EventManager.AddListenerT(DevelopEvents.PromotionStarted, OnPromotionStarted, Scope);
        EventManager.AddListenerT(DevelopEvents.HeroEquipped, OnHeroEquipped, Scope);
        EventManager.AddListenerT(Change.OnUpdateHero_Star, OnStarsChanged, Scope);
        EventManager.AddListenerT(Change.OnUpdateHero_SkillLevel, OnSkillLevelChanged, Scope);
        EventManager.AddListenerT(Change.OnUpdateHero_DraugLevelUp, OnDraugLeveledUp, Scope);
        // The skill point text contains a countdown worked out from the server time at the moment
        // of the call, so it would stand still without this timer.
        App.Current.Every(seconds: 1, panel.m_SkillListPanel.ShowSkillPoints, Scope);
    }

    private void OnHeroImproved(HeroImprovement improvement)
    {
        if (IsHeroShown(improvement.Hero.m_Uid)) ShowImprovementEffects(improvement);
    }

    private void OnPromotionStarted(HeroDevelopData hero)
    {
        if (IsHeroShown(hero.m_Uid)) panel.PlayPromotionAnimation();
    }

    private void OnHeroEquipped((HeroDevelopData Hero, EquipmentData Slot) equipped)
    {
        if (IsHeroShown(equipped.Hero.m_Uid)) panel.ShowEquipmentEffects(equipped.Slot);
    }

    private void OnStarsChanged((HeroDevelopData Hero, bool IsNew) star)
    {
        // The star event carries the hero itself, so both the header and the star tab are redrawn
        // from it without another lookup.
        if (!IsHeroShown(star.Hero.m_Uid)) return;

        panel.m_HeroInfo.Show(star.Hero);
        panel.m_RiseStarPanel.SetHeroData(star.Hero, star.IsNew);
    }

    private void OnSkillLevelChanged((int Hero, HeroSkillData Skill) levelUp)
    {
        // The effect depends on the row still showing the old level: a row at 4 plays it when the
        // skill is at 5, but a row already redrawn at 5 doesn't. Redrawing the tab before this
        // call would therefore lose the effect.
        if (IsHeroShown(levelUp.Hero)) panel.m_SkillListPanel.ShowLevelUpEffects(levelUp.Skill);
    }

    private void OnDraugLeveledUp((int Hero, HeroDraugData Slot) levelUp)
    {
        if (!IsHeroShown(levelUp.Hero)) return;

        HeroDraugData slot = levelUp.Slot;
        panel.m_DraugListPanel.PlayLevelUpEffect(slot);
        // The gain is the difference between the slot's old and new level, so both have to be up
        // to date when the event is sent.
        DevelopTexts.ShowFloatingGains(panel.m_FloatItem, [slot.GetBonusGain(slot.m_OldLevel, slot.m_Level)]);
    }

    protected override void StartUpdateView()
    {
        // When returning to this page, show the last hero again instead of the one that the page was opened for.
        if (IsReturning)
        {
            panel.ShowHeroAgain();
            return;
        }
        // An owned hero is passed as an ID and looked up here. If the lookup fails, the "NoHero"
        // parameter is tried, and if that's missing too, the panel isn't given a hero.
        if (Owned.GetHero(GetStructParam<int>("HasHero"), out HeroDevelopData? hero))
        {
            // Request the current number of skill points, because one of the tabs shows it.
            PlayerContext.Instance.developModel.GetSKillPoint();
            panel.Open(hero);
        }
        else if (GetClassParam<NotOwnedHeroData>("NoHero") is { } missing)
        {
            // A hero that the player doesn't own exists only as configuration, so a temporary one
            // is built for display. Its ID of -1 keeps it from matching events about heroes with
            // other IDs.
            panel.Open(new HeroDevelopData(uid: -1, missing.m_Config, HeroOwner.Player));
        }
    }

    public override void Refresh() => panel.Refresh();

    protected override void OnPause()
    {
        base.OnPause();
        EventManager.Brocast("UIPanelHeroInfoClose");
    }

    /// <summary>Finds a control that the tutorial points at.</summary>
    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
    {
        // A failed parse leaves the index at 0, so the cases below check isIndex. Otherwise, an
        // unreadable parameter would point the tutorial at the first slot or skill.
        bool isIndex = int.TryParse(paramStr, CultureInfo.InvariantCulture, out int index);
        return funcStrEx switch
        {
            "EquipItem" => isIndex ? panel.GetEquipmentSlot(index)?.m_EquipmengIcon : null,
            "NextEquipItem" => panel.NextSlotToFill?.m_EquipmengIcon,
            "SkillAdd" => isIndex ? (panel.m_SkillListPanel.m_SkillList.Item(index) as UI_Skill)?.m_BtnLevelUp : null,
            "BtnUpgrade" => panel.m_InformationPanel.m_BtnUpgrade,
            "BtnSkill" => panel.m_BtnSkill,
            "BtnRiseStar" => panel.m_BtnRiseStar,
            "BtnQualityUp" => panel.m_InformationPanel.m_BtnQualityUp,
            "BtnRelation" => panel.m_InformationPanel.m_BtnRelation,
            "QualityIcon" => panel.m_HeroInfo.m_Quality,
            "ProgressSlider" => panel.m_RiseStarPanel.m_ProgressSlider,
            "StarList" => panel.m_RiseStarPanel.m_StarList,
            "BtnStarUp" => panel.m_RiseStarPanel.m_BtnStarUp,
            "BtnBack" => panel.m_BtnBack,
            _ => null,
        };
    }

    /// <summary>
    /// While the panel has no hero, the comparison is between null and a number and gives false, so
    /// early events are ignored.
    /// </summary>
    private bool IsHeroShown(int heroUid) => panel.Hero?.m_Uid == heroUid;

    private void ShowImprovementEffects(HeroImprovement improvement)
    {
        switch (improvement.Kind)
        {
            case HeroImprovementKind.Level:
                ShowGains(LevelEffect);
                break;
            case HeroImprovementKind.Quality:
                // Only this case redraws the hero here. For stars, OnStarsChanged updates the
                // header and the star tab.
                panel.ShowHeroAgain();
                ShowSummary("HeroQualityUp", QualityEffect);
                break;
            case HeroImprovementKind.Stars:
                // Changes without a skill are skipped. The marks are set before the delayed
                // summary, so they don't depend on it being opened or closed.
                foreach (DevelopInfoChanges change in improvement.Changes)
                    if (change.m_Skill is { } skill) panel.MarkSkillAsNew(skill);
                panel.BlockInputDuringAnimation(SummaryDelay, () => ShowSummary(Texts.HeroStarUp, StarEffect), Scope);
                break;
        }

        void ShowSummary(string heroParam, string effect)
        {
            Action onClosed = () => ShowGains(effect);
            UIManager.Instance.Open(ComDef.QualityStarSuccUITask, push: false,
                (heroParam, improvement.Hero), ("Changes", improvement.Changes), ("CallBack", onClosed));
        }

        // Runs at once for a level-up, but for promotions and stars only through the summary's
        // callback, so that the summary doesn't hide the gains and the effect.
        void ShowGains(string effect)
        {
            SoundManager.Instance.Play2DSound("ui-he_levelup");
            DevelopTexts.ShowFloatingGains(panel.m_FloatItem, improvement.Gains);
            panel.Stage.ShowEffectOnModel(effect);
        }
    }
}
