using Common;

namespace VelkGame;

/// <summary>A chapter and how far the player is.</summary>
public sealed class Chapter(NewSceneChapterListConfig config)
{
    public NewSceneChapterListConfig config { get; } = config;
    public bool unlocked { get; set; }

    /// <summary>The last fight opened it, and the map hasn't shown that yet.</summary>
    public bool isNew { get; set; }
}

/// <summary>A dungeon and what the player has won in it.</summary>
public sealed class Dungeon(NewSceneDungeonListConfig config)
{
    public NewSceneDungeonListConfig config { get; } = config;
    public bool unlocked { get; set; }
    public bool passed { get; set; }

    /// <summary>The last fight opened it, and its chapter hasn't shown that yet.</summary>
    public bool isNew { get; set; }

    public int star { get; set; }

    /// <summary>The states of its three star chests.</summary>
    public RECEIVE_STATUS[] Chests { get; } = new RECEIVE_STATUS[3];
}

public sealed partial class WorldMap
{
    /// <summary>A node of a dungeon: a single battle. Alone, its name would hide the one of the engine's nodes.</summary>
    public sealed class Node(NewSceneNodeListConfig config)
    {
        public NewSceneNodeListConfig config { get; } = config;
        public bool unlocked { get; set; }
        public int star { get; set; }

        /// <summary>The state of the award for the first victory.</summary>
        public RECEIVE_STATUS isReward { get; set; }

        public PASS_STATUS isPass { get; set; }

        /// <summary>The attempts that are left today; it counts only where the node has a daily limit.</summary>
        public int time { get; set; } = config.Time;

        public bool IsPassed => isPass == PASS_STATUS.STATUS_PASS;

        public bool IsUsedUp => config.Time > 0 && time < 1;
    }
}
