using Guide;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public class TutorialTests
{
    [Fact]
    public void A_new_player_who_taps_where_Tuva_points_wins_builds_and_saves_a_team_of_four()
    {
        using var game = new BootedGame(isNew: true);
        game.Until(() => UIManager.Instance.IsUIShow(ComDef.SceneDialogue));
        for (int turn = 0; turn < 120 && !Follow(game, turn); turn++) Wait(game, 1.2);
        Assert.True(PlayerContext.Instance.cityData.GetBuildingNumByType(EMBuildingType.Farmland) > 0);
        Assert.Equal(4, PlayerContext.Instance.formationModel.GetDefaultFormationData().heroList.Count(hero => hero > 0));
    }

    /// <summary>Does what the tutorial asks for; true when a team of four stands and its screen has closed.</summary>
    private static bool Follow(BootedGame game, int turn)
    {
        UIManager screens = UIManager.Instance;
        if (screens.GetTaskBaseByName(ComDef.GuideUI) is GuideUITask { IsPointing: true } guide)
        {
            SkiaSharp.SKRect hole = ((UI_GuideMain)guide.mWindow!.Content!).m_Hole.GlobalRect;
            if (hole.Width > 10) game.App.Click(hole.MidX, hole.MidY);
            else game.App.Click(375, 500);
        }
        else if (screens.IsUIShow(ComDef.SceneDialogue) || screens.IsUIShow(ComDef.PlotDialogue)) game.App.Click(375, 700);
        else if (screens.IsUIShow(ComDef.LuckyObtainTipsUITask)) game.App.Click(375, 1200);
        else if (turn > 14 && FightUtil.Session.isInFight) FightUtil.Session.Model.SetFightWay(EmAutoFightWay.All);
        return !screens.IsUIShow(ComDef.FormationUITask)
            && PlayerContext.Instance.formationModel.GetDefaultFormationData().heroList.Count(hero => hero > 0) == 4;
    }

    private static void Wait(BootedGame game, double seconds)
    {
        double until = App.Current.Clock.UnscaledTime + seconds;
        game.Until(() => App.Current.Clock.UnscaledTime >= until);
    }
}
