using Common;

namespace MissionsUI;

/// <summary>The daily missions, and eight chests that are unlocked by the points for completed missions.</summary>
public partial class UI_DailyMissionsPanel
{
    private const double ScoreAnimationSeconds = 1.5;

    private MissionsDataItem[] nowlist = [];

    /// <summary>The score that was shown last, and the part of the bar that was filled at that score, from 0 to 1.</summary>
    private int lastScore;
    private float lastfillAmount;

    private static MissionsModelData Model => PlayerContext.Instance.MissionsModelData;

    private UI_Bg[] ScoreMarks => [m_Bg1, m_Bg2, m_Bg3, m_Bg4, m_Bg5, m_Bg6, m_Bg7, m_Bg8, m_Bg9];
    private Text[] ScoreTexts => [m_Text1, m_Text2, m_Text3, m_Text4, m_Text5, m_Text6, m_Text7, m_Text8, m_Text9];
    private UI_Box[] Boxes => [m_Box1, m_Box2, m_Box3, m_Box4, m_Box5, m_Box6, m_Box7, m_Box8];

    protected override void OnBuilt()
    {
        m_MissionsList.SetRowRenderer<UI_MissionsItem>((index, row) => row.UpdateItem(nowlist[index]));
        for (int i = 0; i < Boxes.Length; i++)
        {
            int index = i;
            Boxes[i].Clicked.Set(() => BoxOnClick(index));
        }
    }

    public void Refresh()
    {
        ShowChests();
        ShowScore();

        // SortList2 returns the daily missions. If there are none, m_Titok shows when new ones arrive.
        nowlist = [.. Model.SortList2()];
        bool hasMissions = nowlist.Length > 0;
        m_MissionsList.ItemCount = nowlist.Length;
        m_MissionsList.Visible = m_RefreshAfter.Visible = hasMissions;
        m_Titok.Visible = !hasMissions;
        Tick();
    }

    public void Tick()
    {
        string timeLeft = Model.DailyMissionsReset!.TimeLeft;
        m_RefreshAfter.Text = Localize(Texts.NewMissionsIn, timeLeft);
        m_Titok.m_Number.Text = timeLeft;
    }

    /// <summary>Shows the chests, and the scores that unlock them.</summary>
    private void ShowChests()
    {
        int unlockedCount = Model.GetDailyMissionsBoxStage();
        for (int i = 0; i < ScoreMarks.Length; i++)
        {
            // The first mark stands for a score of 0, and each of the others belongs to a chest.
            int? requiredScore = i == 0 ? 0 : Model.GetBoxCfgByIndex(i - 1)?.Integral;
            ScoreMarks[i].m_Light.Visible = i <= unlockedCount;
            ScoreTexts[i].Text = $"{requiredScore}";
        }

        for (int i = 0; i < Boxes.Length; i++)
        {
            EverydayTaskBoxListConfig? chest = Model.GetBoxCfgByIndex(i);
            Boxes[i].Show(chest, isUnlocked: i < unlockedCount, isClaimed: Model.CheckBoxReceived(i));
        }
    }

    /// <summary>Shows the score and fills the bar accordingly, with an animation if the score has changed.</summary>
    private void ShowScore()
    {
        int oldScore = lastScore;
        int newScore = Model.Score;
        float oldFill = lastfillAmount;
        float newFill = Model.getCurrentStagefillAmount();
        bool hasNewScore = newScore != oldScore;
        bool hasNewFill = newFill != oldFill;
        bool isFirstTime = m_MyScores.Text == "";
        if (!hasNewScore && !hasNewFill && !isFirstTime) return;

        lastScore = newScore;
        lastfillAmount = newFill;
        // Only animate a new score. The bar can also change because of a new castle level, which changes the chests.
        if (hasNewScore)
            Tween.Run(ScoreAnimationSeconds, ShowStep).OwnedBy(Scope);
        else
            ShowStep(progress: 1);

        void ShowStep(float progress)
        {
            m_MyScores.Text = Localize(Texts.ScoreN, (int)(oldScore + (newScore - oldScore) * progress));
            m_LineLight.Fill = oldFill + (newFill - oldFill) * progress;
        }
    }

    /// <summary>Claims a chest, or shows its content if it can't be claimed.</summary>
    private void BoxOnClick(int index)
    {
        bool isClaimed = Model.CheckBoxReceived(index);
        bool isUnlocked = index < Model.GetDailyMissionsBoxStage();
        if (isUnlocked && !isClaimed)
        {
            Model.ScoreChestExchange(index);
            return;
        }

        if (Model.GetBoxCfgByIndex(index) is not { } chest) return;

        // The pop-up that shows a chest's content is part of the VIP screen.
        UIManager.Instance.Open(
            ComDef.VipUI, push: false,
            ("ChestInfoOutside", CityUtil.GetIntInt(chest.Award)), ("ChestInfoName", chest.Name), ("HasGet", isClaimed));
    }
}

public partial class UI_Box
{
    /// <summary>Shows a daily chest, which shakes while it can be claimed. If there's no chest, hides the control.</summary>
    public void Show(EverydayTaskBoxListConfig? chest, bool isUnlocked, bool isClaimed)
    {
        Visible = chest != null;
        if (chest == null) return;

        m_BoxLight.Url = PathUtil.GetCommonIconURL(chest.Icon);
        m_BoxOpen.Url = PathUtil.GetCommonIconURL(chest.Icon1);
        m_BoxLight.Visible = !isClaimed;
        m_BoxOpen.Visible = isClaimed;

        bool isClaimable = isUnlocked && !isClaimed;
        if (!isClaimable)
        {
            m_t0.Stop();
            FXManager.HideEffectAtPackage(m_Effect);
            FXManager.HideEffectAtPackage(m_Effect2);
        }
        else if (!m_t0.Playing)
        {
            m_t0.Play(times: -1);
            FXManager.ShowEffectAtPackage("fx_UI_CircleL", m_Effect);
            FXManager.ShowEffectAtPackage("fx_UI_Circleidle", m_Effect2);
        }
    }
}
