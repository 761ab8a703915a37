/*
 * Plays through the start of the game by reacting every 1.2 seconds to what is on the screen: a
 * dialogue, a tutorial pointer or neither. It asserts nothing and instead leaves numbered
 * screenshots and a text log in /tmp/g for a person to read.
 */
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public class ZTutorialTests
{
    [Fact]
    public void Walk()
    {
        using var game = new BootedGame();
        int n = 0;
        void Shot() => game.App.Snapshot($"/tmp/g/t{n++:00}.png", 0.5f);
        // Runs the game until the unscaled clock has advanced by the given seconds, so the game's
        // time scale doesn't matter.
        void Run(double s) { var end = App.Current.Clock.UnscaledTime + s; game.Until(() => App.Current.Clock.UnscaledTime >= end); }
        game.Until(() => UIManager.Instance.IsUIShow(ComDef.SceneDialogue));
        Run(2); Shot();
        for (int i = 0; i < 150; i++)
        {
            Run(1.2);
            string state = $"{i} screens: {string.Join(',', ScreenAttribute.All.Where(s => UIManager.Instance.IsUIShow(s.Name)).Select(s => s.Name))}";
            File.AppendAllText("/tmp/g/walk.txt", state + "\n");
            var ui = UIManager.Instance.GetTaskBaseByName(ComDef.GuideUI) as GuideUITask;
            if (UIManager.Instance.IsUIShow(ComDef.SceneDialogue))
            {
                App.Current.Root.FindDeep("BlackSkip"); game.App.Click(375, 700);
            }
            else if (UIManager.Instance.IsUIShow(ComDef.PlotDialogue)) { Shot(); game.App.Click(375, 700); }
            else if (ui is { IsPointing: true })
            {
                Shot();
                var hole = (Node)((Guide.UI_GuideMain)ui.mWindow!.Content!).m_Hole;
                var box = hole.GlobalRect;
                File.AppendAllText("/tmp/g/walk.txt", $"   hole {box} {((Guide.UI_GuideMain)ui.mWindow!.Content!).m_Tips.m_Text.Text}\n");
                // Taps the middle of the highlighted area. If that is at most 10 wide, it taps the
                // fixed point (375, 500) instead.
                game.App.Click(box.Width > 10 ? box.MidX : 375, box.Width > 10 ? box.MidY : 500);
            }
            else { if (FightUtil.Session.isInFight && i > 14) FightUtil.Session.Model.SetFightWay(EmAutoFightWay.All); Shot(); }
        }
    }
}
