using static VelkGame.Content.MonsterKind;

namespace VelkGame.Content;

/// <summary>A campaign chapter with its enemies and its boss.</summary>
/// <param name="Dungeons">Number of dungeons. The map has a place for each.</param>
/// <param name="Landscape">Landscape behind the fights, as it's called in picture names.</param>
/// <param name="Element">The element of most enemies.</param>
/// <param name="Kinds">The kinds of enemies. The strongest enemy of a dungeon is of the first kind, unless it's the boss.</param>
/// <param name="BossFactor">
/// Factor that adjusts the enemies' strength in the boss fight, because some bosses have better skills than others.
/// </param>
/// <param name="MasterFactor">The same factor for the last fight of the chapter's other dungeons.</param>
sealed record CampaignChapter(
    int Number, int Dungeons, string Landscape, string Music, int Element, MonsterKind[] Kinds,
    MonsterKind BossKind, string BossFigure, double BossFactor, double MasterFactor = 1)
{
    public static IReadOnlyList<CampaignChapter> All { get; } =
    [
        new(1, 3, "fjord", "mu-battle", Element: 5, [Wolf, Draug, Raven],
            Wolf, "monster-wolf-boss", BossFactor: 0.92),
        new(2, 5, "birch", "mu-battle-forest", Element: 3, [Boar, Nisse, Wolf],
            Treant, "monster-treant-boss", BossFactor: 0.95, MasterFactor: 0.97),
        new(3, 5, "snow", "mu-battle-frost", Element: 5, [Bear, Wolf, Giant],
            Troll, "monster-troll-boss", BossFactor: 0.91, MasterFactor: 0.97),
        new(4, 6, "bog", "mu-battle-forest", Element: 3, [Crawler, Raven, Wraith],
            Witch, "monster-witch-boss", BossFactor: 0.93, MasterFactor: 0.95),
        new(5, 7, "mine", "mu-battle-deep", Element: 4, [Golem, Nisse, Spider],
            Spider, "monster-spider-boss", BossFactor: 0.87, MasterFactor: 0.91),
        new(6, 7, "fjord", "mu-battle", Element: 5, [Draug, Serpent, Raven],
            Draug, "monster-draug-boss", BossFactor: 1.06, MasterFactor: 1.05),
        new(7, 7, "hall", "mu-battle-deep", Element: 2, [Wraith, Draug, Golem],
            Wraith, "monster-wraith-boss", BossFactor: 0.94, MasterFactor: 0.95),
        new(8, 7, "fire", "mu-battle-fire", Element: 1, [Golem, Boar, Witch],
            Giant, "monster-firegiant-boss", BossFactor: 0.83, MasterFactor: 0.89),
        new(9, 7, "ice", "mu-battle-frost", Element: 5, [Giant, Bear, Serpent],
            Serpent, "monster-serpent-boss", BossFactor: 0.87, MasterFactor: 0.88),
        new(10, 7, "titan", "mu-battle-deep", Element: 2, [Troll, Giant, Treant],
            Titan, "monster-titan", BossFactor: 1),
    ];

    public int Id => 20100 + Number;
    public int BossId => 20500 + Number;
    public string Picture => $"chapter-{Number}";

    /// <summary>Number of nodes in each dungeon. The first dungeons are shorter.</summary>
    public int NodesPerDungeon => Number <= 2 ? 7 : 10;

    /// <summary>Vigor cost of a fight.</summary>
    public int VigorCost => Number switch { <= 3 => 6, <= 6 => 8, _ => 10 };
}
