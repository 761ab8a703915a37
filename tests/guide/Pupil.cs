using Guide;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>A player who does what Tuva asks. When she leaves him alone, he fights, or goes home.</summary>
/// <param name="beat">Seconds between two taps.</param>
internal sealed class Pupil(BootedGame game, double beat = 0.4)
{
    /// <summary>Seconds until he feels alone, and until something is wrong.</summary>
    private const double Alone = 3, Patience = 25;

    /// <summary>What closes screens that only tell something, from the front to the back.</summary>
    private static readonly (string Screen, string Button)[] waysOn =
    [
        (ComDef.LuckyObtainTipsUITask, "bg"), (ComDef.PlayerUpgradeUITask, "PopUpBtn"),
        (ComDef.BuildingLvUpPop, "PopUpBtn"), (ComDef.GuideFightModeSelect, "Sure0"),
        (ComDef.SceneDialogue, "Next"), (ComDef.PlotDialogue, "Next"), (ComDef.PveWinUITask, "Confirm"),
    ];

    private static UIManager Screens => UIManager.Instance;
    private static double Now => App.Current.Clock.UnscaledTime;

    private static bool IsAtHome => Screens.IsShowMainUIInCity(true) && !GameSceneMgr.AreCloudsClosed;

    public void GoHome() => FollowUntil(() => IsAtHome, isAlone: true);

    /// <summary>Goes on until something is so; fails when nothing new has come for long.</summary>
    public void FollowUntil(Func<bool> isDone, bool isAlone = false)
    {
        double quietSince = Now;
        for (string before = ""; !isDone();)
        {
            string deed = Next(isAlone || Now - quietSince > Alone);
            if (deed != "" && deed != before)
            {
                quietSince = Now;
                before = deed;
            }
            Assert.True(Now - quietSince < Patience, $"Nothing follows \"{before}\"");
            double next = Now + beat;
            game.WaitUntil(() => Now >= next);
            if (!GameSceneMgr.AreCloudsClosed) continue;
            // They hide loading, which takes real time.
            game.WaitUntil(() => !GameSceneMgr.AreCloudsClosed);
            quietSince = Now;
        }
    }

    /// <summary>Skips the lesson as soon as Tuva points at something.</summary>
    public void Skip()
    {
        game.WaitUntil(() => Screens.GetTaskBaseByName(ComDef.GuideUI) is GuideUITask { IsPointing: true }
            && !Screens.IsUIShow(ComDef.GuideEmptyUITask));
        // The first moment isn't his: the button has just come.
        game.App.Step(1);
        Tap(Screens.GetTaskBaseByName(ComDef.GuideUI)!.mWindow!.FindDeep("BtnSkipSegment")!, "");
    }

    /// <summary>Does the next thing, and tells what it was.</summary>
    private string Next(bool isAlone)
    {
        if (Screens.GetTaskBaseByName(ComDef.GuideUI) is GuideUITask { IsPointing: true } guide)
        {
            var overlay = (UI_GuideMain)guide.mWindow!.Content!;
            var step = ((UIIntentCustom)guide.Intent!).GetClassParam<GuideUIParam>("param")!;
            if (step.m_Config.ForcedType == (int)GuideForceType.Slide)
            {
                SkiaSharp.SKRect stones = overlay.m_Hole.GlobalRect;
                game.App.Drag(stones.MidX, stones.Bottom - 30, stones.MidX, stones.Top + 30);
                return overlay.m_Tips.m_Text.Text;
            }
            return Tap(
                overlay.m_Tips.m_Quick.VisibleInTree ? overlay.m_Tips.m_Quick : overlay.m_Hole, overlay.m_Tips.m_Text.Text);
        }
        foreach ((string screen, string button) in waysOn)
        {
            if (!Screens.IsUIShow(screen)) continue;
            if (Screens.GetTaskBaseByName(screen)!.mWindow!.FindDeep(button, onlyVisible: true) is { } way) return Tap(way, screen);
        }
        if (!isAlone || GameSceneMgr.AreCloudsClosed || IsAtHome) return "";
        if (FightUtil.Session.isInFight)
        {
            if (GuideManager.Instance.HasWorkingGuide()) return "";
            FightUtil.Session.Model.SetFightWay(EmAutoFightWay.All);
            return $"bout {FightUtil.Session.Model.currBout}";
        }
        game.App.Press(Key.Escape);
        return "back";
    }

    private string Tap(Node node, string deed)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        game.App.Click(x, y);
        return deed;
    }
}
