using SkiaSharp;

namespace PVP;

// The scrolling list of grades, with the largest badge in the middle.
public partial class UI_ArenaMainPanel
{
    private const float SmallestGrade = 0.5f;

    /// <summary>Scale of the glow; above 1 so that it's visible around the badge.</summary>
    private const float GlowSize = 1.8f;

    private static readonly SKColor InTheDark = new(153, 153, 153);

    private static readonly string[] Glows = ["fx_UI_JJCglow", "fx_UI_JJCglow2", "fx_UI_JJCglow3"];

    private int _shownGrade;

    /// <summary>Refreshes the panel and scrolls to the player's grade.</summary>
    public void Open()
    {
        _shownGrade = 0;
        Refresh();
    }

    private void SetUpLadder()
    {
        List ladder = m_Grade.m_ArenaLevel;
        ladder.RenderRows<UI_ArenaLevelItem>(ShowGrade);
        ladder.Scrolled.Add(_ => DoSpecialEffect());
        ladder.DragStarted.Add(() => App.Current.Sound.Play("ui_rank_slide"));
        ladder.ItemCount = ConfigDataMgr.Instance.GetArenaLevelConfigList().Count;

        m_Grade.m_JiaoZhan.Clicked.Set(() =>
        {
            UIManager.Instance.Open(ComDef.FightLog, push: false, ("type", 0));
            Player.GetPvpLog();
        });
        m_Grade.m_JiangLi.Clicked.Set(() => UIManager.Instance.Open(ComDef.RankRewardUITask, push: false, ("type", 0)));
        m_Grade.m_PaiHang.Clicked.Set(() => Rank.UI_RankPanel.Open(EmRankSource.Arena));
        m_Grade.m_ShangDian.Clicked.Set(() => VelkUtil.Goto(JumpType.Shop, 1));
    }

    private void ShowLadder()
    {
        List ladder = m_Grade.m_ArenaLevel;
        for (int i = 0; i < ladder.ItemCount; i++) ShowGrade(i, (UI_ArenaLevelItem)ladder.Item(i)!);
        if (Arena.Grade != _shownGrade) ladder.Page = (_shownGrade = Arena.Grade) - 1;
        DoSpecialEffect();
    }

    private static void ShowGrade(int index, UI_ArenaLevelItem item)
    {
        ArenaDanGradingConfig grade = ConfigDataMgr.Instance.GetArenaLevelConfigList()[index];
        item.m_Protect.Visible = index == 0;
        ((Loader)item.Child("n5")!).Url = $"{ArenaDefine.Preffix}dan_grading_{index}";
        item.m_RankLevelValue.Text = $"{grade.Integral}+";
        item.m_RankLevelName.Text = grade.Name;
        bool isOwn = Arena.Grade == index + 1;
        if (isOwn && item.m_Fx.ChildCount == 0)
            FXManager.ShowEffectAtPackage(Glows[Math.Min(index / 2, Glows.Length - 1)], item.m_Fx, GlowSize);
        item.m_Fx.Visible = isOwn;
        // Darken the other grades, but keep their text readable.
        foreach (Node child in item.Children)
            if (child is not VelkGame.Engine.Text && child != item.m_Fx) child.Tint = isOwn ? SKColors.White : InTheDark;
    }

    /// <summary>Scales the badges by their distance from the middle. The player's badge only glows while it's there.</summary>
    private void DoSpecialEffect()
    {
        List ladder = m_Grade.m_ArenaLevel;
        for (int i = 0; i < ladder.ItemCount; i++)
        {
            var item = (UI_ArenaLevelItem)ladder.Item(i)!;
            float way = ladder.ScrollPosition + ladder.Width / 2 - item.X - item.Width / 2;
            float scale = Math.Max(1 - Math.Abs(way) / item.Width, SmallestGrade);
            item.SetScale(scale, scale);
            item.m_Fx.Visible = Math.Abs(way) < SmallestGrade && Arena.Grade == i + 1;
        }
    }
}
