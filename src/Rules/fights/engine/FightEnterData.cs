namespace VelkGame;

/// <summary>Everything that's needed to start a fight.</summary>
public sealed record FightEnterData
{
    /// <summary>ID of the board layout.</summary>
    public int mapid { get; init; }
    public required IReadOnlyList<FighterData> heroList { get; init; }

    /// <summary>The enemies of all waves.</summary>
    public required IReadOnlyList<FighterData> tempMonsterList { get; init; }
    public int maxBout { get; init; } = 99;

    /// <summary>Number of the last wave.</summary>
    public int maxCopyIndex => Math.Max(1, tempMonsterList.Count == 0 ? 0 : tempMonsterList.Max(monster => monster.Wave));

    /// <summary>Difficulty from -5 to 5. The color weights of both play styles depend on it.</summary>
    public int Difficulty { get; init; }
    public string ModPro_1 { get; init; } = "0";
    public string ModPro_2 { get; init; } = "0";

    public string SceneDistantView { get; init; } = "";
    public string SceneCloseShot { get; init; } = "";
    public string SceneTransition { get; init; } = "";
    public string fightBgSound { get; init; } = "";

    /// <summary>Whether the background scrolls before a new wave.</summary>
    public bool IsSlide { get; init; }
}
