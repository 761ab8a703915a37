namespace VelkGame;

/// <summary>Leads the player through a fight and back.</summary>
public partial class FightControllerBase
{
    private const string CityAmbience = "am_field";

    /// <summary>The server has confirmed how the fight ended.</summary>
    public void CopyOver(bool isSuccess)
    {
    }

    /// <summary>Leaves the fight.</summary>
    /// <param name="bStayFight">The next one follows at once, so the city stays silent.</param>
    public void ExitFight(bool bStayFight)
    {
        SoundManager sound = SoundManager.Instance;
        sound.StopFightBgSound();
        sound.StopAmbienceBgSound();
        if (!bStayFight)
        {
            sound.PlayCityBgSound();
            sound.PlayAmbienceSound(CityAmbience);
        }
        FightUtil.Session.End();
        UIManager.Instance.CloseUI(ComDef.FightUITask);
    }
}

public static partial class FightUtil
{
    public static FightControllerBase FightContr => Session.Controller;
}
