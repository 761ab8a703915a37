using Guide;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>
/// Plays like somebody who follows the tutorial. When the tutorial doesn't ask for anything, this player finishes fights or
/// returns to the city.
/// </summary>
/// <param name="tapInterval">Seconds between two taps.</param>
internal sealed class TutorialPlayer(BootedGame game, double tapInterval = 0.4)
{
    /// <summary>Seconds without a tutorial after which the player acts on their own.</summary>
    private const double Patience = 3;

    /// <summary>Seconds after which the test fails if nothing new happens.</summary>
    private const double Timeout = 25;

    /// <summary>The buttons that close pop-ups and dialogues, in the order of their windows from front to back.</summary>
    private static readonly (string Screen, string Button)[] closeButtons =
    [
        (ComDef.LuckyObtainTipsUITask, "bg"), (ComDef.PlayerUpgradeUITask, "PopUpBtn"),
        (ComDef.BuildingLvUpPop, "PopUpBtn"), (ComDef.GuideFightModeSelect, "Sure0"),
        (ComDef.SceneDialogue, "Next"), (ComDef.PlotDialogue, "Next"), (ComDef.PveWinUITask, "Confirm"),
    ];

    /// <summary>Whether the tutorial is pointing at something.</summary>
    public static bool IsPointing => FindOverlay() != null;

    private static UIManager Screens => UIManager.Instance;
    private static double Now => App.Current.Clock.UnscaledTime;
    private static bool IsInCity => Screens.IsShowMainUIInCity(bCheckTop: true) && !GameSceneMgr.AreCloudsClosed;

    public void GoToCity() => FollowUntil(() => IsInCity, actsAlone: true);

    /// <summary>Follows the tutorial until a condition is met. Fails if nothing new happens for a while.</summary>
    /// <param name="actsAlone">Whether to act without waiting for the tutorial.</param>
    public void FollowUntil(Func<bool> condition, bool actsAlone = false)
    {
        double lastChange = Now;
        string lastAction = "";
        while (!condition())
        {
            string action = DoNextAction(actsAlone || Now - lastChange > Patience);
            if (action != "" && action != lastAction)
            {
                lastChange = Now;
                lastAction = action;
            }
            Assert.True(Now - lastChange < Timeout, $"Nothing happens after \"{lastAction}\"");

            double nextTap = Now + tapInterval;
            game.WaitUntil(() => Now >= nextTap);
            if (GameSceneMgr.AreCloudsClosed)
            {
                // The game is loading behind the clouds, which takes real time.
                game.WaitUntil(() => !GameSceneMgr.AreCloudsClosed);
                lastChange = Now;
            }
        }
    }

    /// <summary>Skips the tutorial as soon as it points at something.</summary>
    public void SkipTutorial()
    {
        game.WaitUntil(() => IsPointing && !Screens.IsUIShow(ComDef.GuideEmptyUITask));
        // The skip button ignores taps at first.
        game.App.Step(1);
        Tap(FindOverlay()!.mWindow!.FindDeep("BtnSkipSegment")!);
    }

    private static GuideUITask? FindOverlay() =>
        Screens.GetTaskBaseByName(ComDef.GuideUI) is GuideUITask { IsPointing: true } overlay ? overlay : null;

    /// <summary>Follows the current step of the tutorial, closes a pop-up, or acts without the tutorial.</summary>
    /// <returns>A description of the action; empty if there was nothing to do.</returns>
    private string DoNextAction(bool actsAlone)
    {
        if (FindOverlay() is { } overlay) return FollowStep(overlay);

        foreach ((string screen, string button) in closeButtons)
        {
            if (!Screens.IsUIShow(screen)) continue;

            Node? closeButton = Screens.GetTaskBaseByName(screen)!.mWindow!.FindDeep(button, onlyVisible: true);
            if (closeButton == null) continue;

            Tap(closeButton);
            return screen;
        }

        bool canAct = actsAlone && !GameSceneMgr.AreCloudsClosed && !IsInCity;
        return canAct ? ActAlone() : "";
    }

    private string FollowStep(GuideUITask overlay)
    {
        var panel = (UI_GuideMain)overlay.mWindow!.Content!;
        string text = panel.m_Tips.m_Text.Text;
        GuideForcedClickConfig step = ((UIIntentCustom)overlay.Intent!).GetClassParam<GuideUIParam>("param")!.m_Config;
        if (step.ForcedType == (int)GuideForceType.Slide)
        {
            SkiaSharp.SKRect runes = panel.m_Hole.GlobalRect;
            game.App.Drag(runes.MidX, runes.Bottom - 30, runes.MidX, runes.Top + 30);
        }
        else
        {
            bool hasNextButton = panel.m_Tips.m_Quick.VisibleInTree;
            Tap(hasNextButton ? panel.m_Tips.m_Quick : panel.m_Hole);
        }
        return text;
    }

    private string ActAlone()
    {
        if (!FightUtil.Session.isInFight)
        {
            game.App.Press(Key.Escape);
            return "back";
        }
        if (GuideManager.Instance.HasWorkingGuide()) return "";

        FightUtil.Session.Model.SetAutoBattleMode(EmAutoFightWay.All);
        return $"round {FightUtil.Session.Model.currBout}";
    }

    private void Tap(Node node)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        game.App.Click(x, y);
    }
}
