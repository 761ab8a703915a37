namespace Common;

/// <summary>The victory screen of the campaign and the daily trials.</summary>
public partial class UI_PveWin
{
    private const float NumberSeconds = 0.5f;
    private const double BarSeconds = 0.8, StarInterval = 0.5;
    private const int CurrenciesPerRow = 3;
    private const float CurrencyRowHeight = 55, ItemListGap = 12;

    private Scope _starScope = new();

    protected override void OnBuilt()
    {
        m_Wings.m_t0.SetHook(FightResult.BannerShown, Refresh);
        m_View.Clicked.Set(this.OpenStatistics);
        m_Again.Clicked.Set(Again);
        m_Confirm.Clicked.Set(Close);
        m_ResList.SetRowRenderer<UI_ResCell>(RefreshResList);
        m_ItemList2.m_ItemList.Layout = ListLayout.Grid;
    }

    /// <summary>
    /// Cancels the animations of stars that haven't landed yet, and allows other screens to announce level-ups again.
    /// </summary>
    public void OnUIPause()
    {
        _starScope.Dispose();
        PlayerContext.UserBase.CanShowLvChange = true;
    }

    private static UserBase User => PlayerContext.UserBase;

    private void Refresh()
    {
        _starScope = Scope.Own(new Scope());
        bool isTrial = FightUtil.Session.currFightSource == EMFightSource.DailyCopy;
        m_source.SelectedPage = isTrial ? "trial" : "campaign";
        m_Wings.ShowTitle(isVictory: true);
        this.SetContentVisible(true);
        m_t0.Play();

        ShowRewards();
        ShowPlayer();
        int stars = isTrial ? 0 : FightUtil.fightStart;
        ShowStars(stars);

        FightModelBase fight = PlayerContext.Instance.fightModel;
        if (fight.enterData is { mapid: var board })
            GuideManager.Instance.EnterEventPoint(GuideTriggerType.PveShowWinResult, board, fight.copyIndex);
    }

    private void ShowRewards()
    {
        List<Item> currencies = WorldMap.Instance.DynamicDrop;
        List<Item> items = WorldMap.Instance.InevitableDrop;
        ShowCurrencies(currencies.Count);
        m_ItemList2.Refresh(items, true);
        m_NoLoot.Visible = currencies.Count + items.Count == 0;
    }

    private void ShowPlayer()
    {
        m_SimpleHead.ShowPlayer();
        m_UserName.PlainText = User.Nickname ?? "";
        VelkUtil.PlayTextAnim3(m_EmpiricalValue, 0, (int)WorldMap.Instance.ExpDrop, NumberSeconds, "{0}");
        ShowLevel(FightUtil.Session.playLevel, FightUtil.Session.playExp);
    }

    /// <summary>Sizes the currency list to fit, and gives the remaining space to the items.</summary>
    private void ShowCurrencies(int count)
    {
        int rows = (count + CurrenciesPerRow - 1) / CurrenciesPerRow;
        m_ResList.ItemCount = count;
        m_ResList.Height = rows * CurrencyRowHeight;

        float bottom = m_ItemList2.Y + m_ItemList2.Height;
        float gap = rows > 0 ? ItemListGap : 0;
        m_ItemList2.Y = m_ResList.Y + m_ResList.Height + gap;
        m_ItemList2.Height = bottom - m_ItemList2.Y;
    }

    private void RefreshResList(int index, UI_ResCell cell)
    {
        cell.playAnim = true;
        cell.Refresh(index, WorldMap.Instance.DynamicDrop[index]);
    }

    /// <summary>Animates the experience bar from its value before the fight.</summary>
    private void ShowLevel(int levelBefore, int expBefore)
    {
        // At the maximum level, the bar is always full.
        int neededExp = PlayerContext.Instance.InfoSettingData.getUpLevelExp();
        bool isMaxLevel = neededExp <= 0;
        double barMax = isMaxLevel ? 1 : neededExp;
        double barValue = isMaxLevel ? 1 : User.Exp;

        bool isLevelUp = User.Level > levelBefore;
        if (isLevelUp)
        {
            m_Exp.Visible = true;
            AnimateLevelUp(levelBefore, expBefore, barMax, barValue);
            return;
        }

        m_Exp.Visible = !isMaxLevel;
        m_Level.Text = $"{User.Level}";
        m_levelProgress.Max = barMax;
        m_levelProgress.Value = isMaxLevel ? barValue : expBefore;
        m_levelProgress.TweenValue(barValue, BarSeconds);
    }

    /// <summary>Fills the experience bar, announces the new level, and then shows the experience gained since.</summary>
    /// <param name="barMax">Maximum of the bar at the new level.</param>
    /// <param name="barValue">Value of the bar at the new level.</param>
    private void AnimateLevelUp(int levelBefore, int expBefore, double barMax, double barValue)
    {
        // Before the level-up, the bar was full at the experience for the next level. If there's no next level, use the
        // experience for the current one.
        InfoSettingData levels = PlayerContext.Instance.InfoSettingData;
        int nextLevelExp = levels.getLevelExp(levelBefore + 1);
        int oldBarMax = nextLevelExp > 0 ? nextLevelExp : levels.getLevelExp(levelBefore);

        m_Level.Text = $"{levelBefore}";
        m_levelProgress.Max = oldBarMax;
        m_levelProgress.Value = expBefore;
        m_levelProgress.TweenValue(oldBarMax, BarSeconds, ShowNewLevel);

        void ShowNewLevel()
        {
            EventManager.Brocast(EventNameConstant.EventOnUpdatePlayerLvSpecial, User.Level, levelBefore);
            m_levelProgress.Max = barMax;
            m_levelProgress.Value = 0;
            m_levelProgress.TweenValue(barValue, BarSeconds);
            VelkUtil.PlayTextAnim3(m_Level, User.Level - 1, User.Level, NumberSeconds, "{0}");
        }
    }

    private void ShowStars(int count)
    {
        UI_WinStar[] stars = [m_Star1, m_Star2, m_Star3];
        for (int i = 0; i < stars.Length; i++)
        {
            UI_WinStar star = stars[i];
            int number = i + 1;
            star.Reset();
            if (number <= count) App.Current.After(i * StarInterval, PlayLanding, _starScope);

            void PlayLanding() => star.PlayLanding(() => CelebrateStar(number));
        }
    }

    /// <summary>Plays the sound of a star, which gets higher each time, and adds confetti for the third one.</summary>
    private void CelebrateStar(int star)
    {
        SoundManager.Instance.Play2DSound($"sc_chip_combo{star}");
        if (star != 3) return;

        Effect? confetti = Effect.Show(this, "fx_confetti", Width / 2, m_Stars.Y + m_Stars.Height / 2, 2);
        _starScope.Own(confetti!);
    }

    /// <summary>Returns to the node's page, which is still open below the result screen.</summary>
    private void Again()
    {
        FightResult.LeaveFight(ComDef.PveWinUITask);
        UIManager.ShowResourceLab(true);
    }

    private void Close()
    {
        Again();
        if (FightUtil.Session.Setup.IsJump) return;

        // If the server's reply was late, the player may have left the node's page long ago.
        var nodePage = UIManager.Instance.GetTaskBaseByName(ComDef.NodeDetailPanel) as NodeDetailPanelUITask;
        nodePage?.Leave();
    }
}

public partial class UI_FightResultWin
{
    /// <summary>Shows "Victory" or, if a Titan survived, "Defense".</summary>
    public void ShowTitle(bool isVictory)
    {
        m_Win1.m_Victory.Visible = isVictory;
        m_Win2.m_Victory.Visible = isVictory;
        m_Win1.m_Defense.Visible = !isVictory;
        m_Win2.m_Defense.Visible = !isVictory;
    }
}
