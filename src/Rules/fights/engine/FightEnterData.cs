namespace VelkGame;

/// <summary>Everything that one fight starts from.</summary>
public sealed record FightEnterData
{
    /// <summary>The board layout's id.</summary>
    public int mapid { get; init; }
    public required IReadOnlyList<FighterData> heroList { get; init; }

    /// <summary>The enemies of all waves in table order.</summary>
    public required IReadOnlyList<FighterData> tempMonsterList { get; init; }
    public int maxBout { get; init; } = 99;
    public int maxCopyIndex => Math.Max(1, tempMonsterList.Count == 0 ? 0 : tempMonsterList.Max(monster => monster.Wave));

    /// <summary>From -5 to 5; the color weights of both modes belong to it.</summary>
    public int Difficulty { get; init; }
    public string ModPro_1 { get; init; } = "0";
    public string ModPro_2 { get; init; } = "0";

    public string SceneDistantView { get; init; } = "";
    public string SceneCloseShot { get; init; } = "";
    public string SceneTransition { get; init; } = "";
    public string fightBgSound { get; init; } = "";

    /// <summary>The background scrolls when a new wave comes.</summary>
    public bool IsSlide { get; init; }
}
