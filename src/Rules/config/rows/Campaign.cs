/*
 * Describes the campaign as three linked tables, and daily raids as two more. A chapter's
 * ChapterID is repeated on its dungeons, and a dungeon's DungeonID on its nodes, so a reader goes
 * down the levels by searching for those numbers. The Next fields link rows on the same level in
 * the same way. No row holds a reference to another, so renumbering one means changing the rows
 * that name it.
 */
namespace VelkGame;

public class NewSceneChapterListConfig
{
    public int ID { get; set; }
    public int ChapterID { get; set; }
    public int Type { get; set; }
    public int Sort { get; set; }
    /// <summary>
    /// An unset link reads 0, so code that follows the chain has to handle a number that matches no
    /// chapter.
    /// </summary>
    public int NextChapterID { get; set; }
    public string Name { get; set; } = "";
    public int UnlockLv { get; set; }
}

public class NewSceneDungeonListConfig
{
    public int ID { get; set; }
    public int ChapterID { get; set; }
    public int DungeonID { get; set; }
    public int Sort { get; set; }
    public int NextDungeonID { get; set; }
    public string StarBox { get; set; } = "";
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";
    public string Banner { get; set; } = "";
}

/// <summary>
/// A node is found by DungeonID together with Node, since Node alone doesn't name the dungeon.
/// MonsterGroupID leads on to the SceneDungeonMonsterConfig rows with the same number.
/// </summary>
public class NewSceneNodeListConfig
{
    public int ID { get; set; }
    public int DungeonID { get; set; }
    public int Node { get; set; }
    public int NodeType { get; set; }
    public int NextNode { get; set; }
    public int Time { get; set; }
    public int BoutRestrict { get; set; }
    public int TimeRestrict { get; set; }
    public int MonsterGroupID { get; set; }
    public int SuggestFighting { get; set; }
    public int ChessboardInitialize { get; set; }
    public string SceneDistantView { get; set; } = "";
    public string SceneCloseShot { get; set; } = "";
    public string SceneTransition { get; set; } = "";
    public string SceneBGM { get; set; } = "";
    public int IsSlide { get; set; }
    public string OutputGroupID { get; set; } = "";
    public string InevitableDrop { get; set; } = "";
    public string FirstAward { get; set; } = "";
    public string Consume { get; set; } = "";
    public string MyTroops { get; set; } = "";
}

/// <summary>
/// Repeats many of the node settings, but also carries the dungeon's own name and icon, so no
/// separate dungeon row is needed for those. A setting added to NewSceneNodeListConfig doesn't
/// appear here by itself, as the classes share no base.
/// </summary>
public class DailyRaidConfig
{
    public int ID { get; set; }
    public int DungeonType { get; set; }
    public int DungeonID { get; set; }
    public string DungeonName { get; set; } = "";
    public int Node { get; set; }
    public int NextNode { get; set; }
    public int BoutRestrict { get; set; }
    public int TimeRestrict { get; set; }
    public int MonsterGroupID { get; set; }
    public int SuggestFighting { get; set; }
    public int ChessboardInitialize { get; set; }
    public string SceneDistantView { get; set; } = "";
    public string SceneCloseShot { get; set; } = "";
    public string SceneTransition { get; set; } = "";
    public int IsSlide { get; set; }
    public string SceneBGM { get; set; } = "";
    public string InevitableDrop { get; set; } = "";
    public string DropIcon { get; set; } = "";
    public string OutputGroupID { get; set; } = "";
    public string Consume { get; set; } = "";
    public string DungeonIcon { get; set; } = "";
    public string Elements { get; set; } = "";
}

public class DailyRaidRefreshConfig
{
    public int ID { get; set; }
    public int DungeonType { get; set; }
    public int FirstRefresh { get; set; }
    public int RefreshCycle { get; set; }
    /// <summary>
    /// Code that names this property, by reflection too, must use exactly this spelling.
    /// </summary>
    public int ExistenceTme { get; set; }
}
