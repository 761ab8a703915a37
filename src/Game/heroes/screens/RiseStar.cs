namespace Develop;

/// <summary>The tab with the stars of a hero or soldier, and the cost of the next star.</summary>
public partial class UI_RiseStar
{
    private const float StarListX = 40;
    private const double SparkleSeconds = 2, LastSparkleSeconds = 4, MaxSparkleVariation = 0.2;

    private Scope _sparkleScope = new();
    private int _stars = -1, _maxStars;

    private static DevelopModel Model => PlayerContext.Instance.developModel;

    /// <param name="needAnim">Whether to animate the last star, because it's new.</param>
    public void SetHeroData(HeroDevelopData hero, bool needAnim)
    {
        bool hasAllStars = hero.m_Stars >= hero.m_TopStars;
        m_kind.SelectedPage = "hero";
        ShowStars(hero.m_Stars, hero.m_TopStars, needAnim);
        m_HeroCell.ShowPortrait(hero.m_Icon, hero.m_Element, stars: 0);
        m_HeroCell.m_IsFragment.Visible = true;
        ShowProgress(hero.FragmentNum, hero.StarUpFragmentNeeds, hasAllStars);
        m_Price.Text = hasAllStars ? "" : DevelopTexts.FormatPrice(hero.StarUpConsume);
        m_Brings.Text = hasAllStars ? "" : DescribeNextStarGains(hero);

        UpdateStarButton(hero, hasAllStars);

        m_BtnExchange.Visible = true;
        m_BtnExchange.Clicked.Set(() => Model.OpenExchangeFragmentPanel(hero.m_Uid));
        m_BtnGet.Clicked.Set(() => Model.OpenGetItem(hero.m_FragmentID, need: hasAllStars ? 0 : hero.StarUpFragmentNeeds));
    }

    /// <summary>
    /// Makes the button for the next star glow if the player can pay for the star. The button is locked if the hero has too few
    /// fragments, and gray if the player has too few coins.
    /// </summary>
    private void UpdateStarButton(HeroDevelopData hero, bool hasAllStars)
    {
        EnableBtnStarUP(!hasAllStars && hero.FragmentEnough && hero.StarUpConsumeEnough);
        if (hasAllStars || hero.FragmentEnough) m_BtnStarUp.SetLockReason(null);
        else m_BtnStarUp.SetLockReason(ShowMissingFragments);
        m_BtnStarUp.Grayed = !hero.StarUpConsumeEnough;
        m_BtnStarUp.IgnoresHastyClicks = true;
        m_BtnStarUp.Clicked.Set(() => Model.HeroUpStar(hero.m_Uid));

        void ShowMissingFragments() => Model.ShowMissingItem(
            nameof(Common.RESULT.FAIL_FRAGMENT_NO_ENOUGH), hero.m_FragmentID, hero.StarUpFragmentNeeds);
    }

    /// <param name="needAnim">Whether to animate the last star, because it's new.</param>
    public void SetSoldierData(SoldierDevelopData soldier, bool needAnim)
    {
        bool hasAllStars = soldier.m_Stars >= soldier.m_TopStars;
        m_kind.SelectedPage = "soldier";
        ShowStars(soldier.m_Stars, soldier.m_TopStars, needAnim);
        m_HeroCell.ShowPortrait(soldier.m_HeadSprite, soldier.m_Element, soldier.m_SoldierListConfig.InitialStar);
        ShowProgress(soldier.SameSoldierNum, soldier.StarUpSameSoldierNeeds, hasAllStars);
        DevelopTexts.ShowStarCost(soldier, m_CostIcon, m_Price);
        m_Brings.Text = hasAllStars ? "" : DescribeNextStarGains(soldier);
        UpdateStarButton(soldier, hasAllStars);

        m_BtnExchange.Visible = false;
        m_BtnGet.Clicked.Set(() => Model.OnClickSoldierGet(soldier.m_Uid));
    }

    /// <summary>
    /// Makes the button for the next star glow if the player has enough soldiers to use up for it. Otherwise, locks the button.
    /// </summary>
    private void UpdateStarButton(SoldierDevelopData soldier, bool hasAllStars)
    {
        EnableBtnStarUP(!hasAllStars && soldier.SameSoldierEnough);
        if (hasAllStars || soldier.SameSoldierEnough) m_BtnStarUp.SetLockReason(null);
        else m_BtnStarUp.SetLockReason(ShowMissingSoldiers);
        m_BtnStarUp.Clicked.Set(() => Model.OnClickSoldierStarUp(soldier.m_Uid));

        void ShowMissingSoldiers() => Model.ShowMissingItem(
            nameof(Common.RESULT.FAIL_WARRIOR_NO_ENOUGH), soldier.m_SoldierID, soldier.StarUpSameSoldierNeeds);
    }

    public void EnableBtnStarUP(bool bEnable)
    {
        m_ready.SelectedPage = bEnable ? "yes" : "no";
        if (bEnable) FXManager.ShowEffectAtPackage("fx_UI_shengjie", m_EffctCanRise);
        else FXManager.HideEffectAtPackage(m_EffctCanRise);
    }

    protected override void OnHidden()
    {
        base.OnHidden();
        _sparkleScope.Dispose();
    }

    protected override void OnShown()
    {
        base.OnShown();
        if (_stars >= 0) StartEffect();
    }

    /// <summary>Describes what the next star adds, including the skill that it unlocks.</summary>
    private static string DescribeNextStarGains(HeroDevelopData hero)
    {
        string text = DescribeNextStarGains(hero.GetNextStarGains());
        HeroSkillData? newSkill =
            hero.m_SkillList.Find(skill => !skill.m_UnlockState && skill.m_UnlockStar == hero.m_Stars + 1);
        return newSkill != null ? text + "\n" + Localize(Texts.StarsOpen, newSkill.m_Name) : text;
    }

    private static string DescribeNextStarGains(SoldierDevelopData soldier) =>
        DescribeNextStarGains(DevelopModel.GetNextStarChanges(soldier).Select(change => change.Gain));

    private static string DescribeNextStarGains(IEnumerable<IntIntFloat> gains) =>
        Localize(Texts.StarsNext, DevelopTexts.JoinGains(DevelopDataMgr.DescribeGains(gains)));

    private void ShowProgress(int owned, int needed, bool hasAllStars)
    {
        m_ProgressSlider.Max = hasAllStars ? 1 : needed;
        m_ProgressSlider.Value = hasAllStars ? 1 : owned;
        m_Experience.Text = hasAllStars
            ? ColorUtil.AddColorF("MAX", DevelopTexts.MaxedColor)
            : DevelopTexts.FormatOwnedAndNeeded(owned, needed);
        m_Max.Visible = hasAllStars;
        m_BtnStarUp.Visible = m_Price.Visible = m_CostIcon.Visible = m_Hint.Visible = !hasAllStars;
    }

    private void ShowStars(int stars, int maxStars, bool needAnim)
    {
        maxStars = Math.Min(maxStars, m_StarList.ChildCount);
        stars = Math.Min(stars, maxStars);
        bool hasChanged = stars != _stars || maxStars != _maxStars;
        if (!hasChanged && !needAnim) return;

        _stars = stars;
        _maxStars = maxStars;
        CenterStars();
        for (int i = 0; i < m_StarList.ChildCount; i++)
        {
            var star = (Common.UI_WinStar)m_StarList.ChildAt(i);
            bool isNew = needAnim && i == stars - 1;
            star.Visible = i < maxStars;
            star.Reset();
            if (isNew) star.PlayLanding(() => SoundManager.Instance.Play2DSound("ui-he_starup"));
            else if (i < stars) star.ShowWithoutAnimation();
        }
        StartEffect();
    }

    /// <summary>Centers the visible stars, because the layout may contain more stars than the hero or soldier can get.</summary>
    private void CenterStars()
    {
        float distance = m_StarList.ChildAt(1).X - m_StarList.ChildAt(0).X;
        int hiddenStars = m_StarList.ChildCount - _maxStars;
        m_StarList.X = StarListX + hiddenStars * distance / 2;
    }

    /// <summary>Makes the position of the next star glow, and moves a sparkle over the existing stars.</summary>
    private void StartEffect()
    {
        _sparkleScope.Dispose();
        _sparkleScope = Scope.Own(new Scope());
        if (_stars < _maxStars) PlayEffectOnStar("fx_UI_Star01", m_EffctDark, _stars);
        else FXManager.HideEffectAtPackage(m_EffctDark);

        if (_stars < 1) FXManager.HideEffectAtPackage(m_EffctIdle);
        else if (VisibleInTree) PlayStarSparkle(star: 0);
    }

    /// <summary>Makes one star after another sparkle, in an endless loop.</summary>
    private void PlayStarSparkle(int star)
    {
        PlayEffectOnStar("fx_UI_Star_idle", m_EffctIdle, star);

        bool isLast = star + 1 >= _stars;
        int nextStar = isLast ? 0 : star + 1;
        double variation = (Random.Shared.NextDouble() * 2 - 1) * MaxSparkleVariation;
        double delay = (isLast ? LastSparkleSeconds : SparkleSeconds) + variation;
        App.Current.After(delay, () => PlayStarSparkle(nextStar), _sparkleScope);
    }

    private void PlayEffectOnStar(string effect, Graph holder, int star)
    {
        Node starNode = m_StarList.ChildAt(star);
        holder.X = m_StarList.X + starNode.X + starNode.Width / 2;
        holder.Y = m_StarList.Y + starNode.Y + starNode.Height / 2;
        FXManager.ShowEffectAtPackage(effect, holder);
    }
}
