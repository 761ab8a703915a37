using SkiaSharp;

namespace PVP;

// The scrolling list of grades, with the largest badge in the middle.
public partial class UI_ArenaMainPanel
{
    /// <summary>Scale of the badges that are far from the middle of the list.</summary>
    private const float MinScale = 0.5f;

    /// <summary>The badge of the player's grade only glows within this distance from the middle of the list, in pixels.</summary>
    private const float GlowRange = 0.5f;

    /// <summary>Scale of the glow; above 1 so that it's visible around the badge.</summary>
    private const float GlowSize = 1.8f;

    private const int ArenaShopTab = 1;

    private static readonly SKColor DarkTint = new(153, 153, 153);

    private static readonly string[] Glows = ["fx_UI_JJCglow", "fx_UI_JJCglow2", "fx_UI_JJCglow3"];

    private int _shownGrade;

    /// <summary>Refreshes the panel and scrolls to the player's grade.</summary>
    public void Open()
    {
        // Without a previously shown grade, refreshing scrolls to the player's grade.
        _shownGrade = 0;
        Refresh();
    }

    private void SetUpGrades()
    {
        List ladder = m_Grade.m_ArenaLevel;
        ladder.SetRowRenderer<UI_ArenaLevelItem>(ShowGrade);
        ladder.Scrolled.Add(_ => DoSpecialEffect());
        ladder.DragStarted.Add(() => App.Current.Sound.Play("ui_rank_slide"));
        ladder.ItemCount = ConfigDataMgr.Instance.GetArenaLevelConfigList().Count;
    }

    /// <summary>Sets up the buttons for the battle log, the rewards, the ranking and the arena shop.</summary>
    private void SetUpButtons()
    {
        Button log = m_Grade.m_JiaoZhan;
        Button rewards = m_Grade.m_JiangLi;
        Button ranking = m_Grade.m_PaiHang;
        Button shop = m_Grade.m_ShangDian;

        log.Clicked.Set(() =>
        {
            UIManager.Instance.Open(ComDef.FightLog, push: false, ("type", UI_FightLog.AllFights));
            Player.GetPvpLog();
        });
        rewards.Clicked.Set(() =>
            UIManager.Instance.Open(ComDef.RankRewardUITask, push: false, ("type", UI_RankReward.GradePage)));
        ranking.Clicked.Set(() => Rank.UI_RankPanel.Open(EmRankSource.Arena));
        shop.Clicked.Set(() => VelkUtil.Goto(JumpType.Shop, ArenaShopTab));
    }

    private void ShowGrades()
    {
        List ladder = m_Grade.m_ArenaLevel;
        for (int i = 0; i < ladder.ItemCount; i++)
            ShowGrade(i, (UI_ArenaLevelItem)ladder.Item(i)!);

        // Only scroll to the player's grade if it has changed, so that refreshing doesn't interrupt the player's scrolling.
        if (_shownGrade != Arena.Grade)
        {
            _shownGrade = Arena.Grade;
            ladder.Page = Arena.Grade - 1;
        }
        DoSpecialEffect();
    }

    private static void ShowGrade(int index, UI_ArenaLevelItem item)
    {
        ArenaDanGradingConfig grade = ConfigDataMgr.Instance.GetArenaLevelConfigList()[index];
        var badge = (Loader)item.Child("n5")!;
        badge.Url = $"{ArenaDefine.Preffix}dan_grading_{index}";
        item.m_RankLevelValue.Text = $"{grade.Integral}+";
        item.m_RankLevelName.Text = grade.Name;
        // The lowest grade is marked as protected, because players can't drop any further.
        bool isLowest = index == 0;
        item.m_Protect.Visible = isLowest;

        bool isOwn = Arena.Grade == index + 1;
        if (isOwn)
            AddGlow(index, item);
        item.m_Fx.Visible = isOwn;
        SetTint(item, isOwn ? SKColors.White : DarkTint);
    }

    /// <summary>Adds the glow for a grade, unless the grade already has one.</summary>
    private static void AddGlow(int index, UI_ArenaLevelItem item)
    {
        if (item.m_Fx.ChildCount > 0) return;

        // The glow changes with every second grade. The highest grades all have the last glow.
        string glow = Glows[Math.Min(index / 2, Glows.Length - 1)];
        FXManager.ShowEffectAtPackage(glow, item.m_Fx, GlowSize);
    }

    /// <summary>Tints a grade's badge, but not its text or glow.</summary>
    private static void SetTint(UI_ArenaLevelItem item, SKColor tint)
    {
        foreach (Node child in item.Children)
        {
            bool isText = child is VelkGame.Engine.Text;
            if (!isText && child != item.m_Fx)
                child.Tint = tint;
        }
    }

    /// <summary>
    /// Makes the badge in the middle of the list the largest. The badge of the player's grade glows while it's in the middle.
    /// </summary>
    private void DoSpecialEffect()
    {
        List ladder = m_Grade.m_ArenaLevel;
        float middle = ladder.ScrollPosition + ladder.Width / 2;
        for (int i = 0; i < ladder.ItemCount; i++)
        {
            var item = (UI_ArenaLevelItem)ladder.Item(i)!;
            float distance = Math.Abs(middle - item.X - item.Width / 2);
            float scale = Math.Max(1 - distance / item.Width, MinScale);
            item.SetScale(scale, scale);

            bool isOwn = Arena.Grade == i + 1;
            item.m_Fx.Visible = isOwn && distance < GlowRange;
        }
    }
}
