using Common;

namespace VelkGame;

/// <summary>A chapter and the player's progress in it.</summary>
public sealed class Chapter(NewSceneChapterListConfig config)
{
    public NewSceneChapterListConfig config { get; } = config;
    public bool unlocked { get; set; }

    /// <summary>Whether it was unlocked recently and the map hasn't shown that yet.</summary>
    public bool isNew { get; set; }
}

/// <summary>A dungeon and the player's progress in it.</summary>
public sealed class Dungeon(NewSceneDungeonListConfig config)
{
    public NewSceneDungeonListConfig config { get; } = config;
    public bool unlocked { get; set; }
    public bool passed { get; set; }

    /// <summary>Whether it was unlocked recently and the map hasn't shown that yet.</summary>
    public bool isNew { get; set; }

    public int star { get; set; }

    /// <summary>Status of the three star chests.</summary>
    public RECEIVE_STATUS[] Chests { get; } = new RECEIVE_STATUS[3];
}

public sealed partial class WorldMap
{
    /// <summary>
    /// A node of a dungeon, where a single fight takes place. It's nested to avoid a conflict with the engine's class.
    /// </summary>
    public sealed class Node(NewSceneNodeListConfig config)
    {
        public NewSceneNodeListConfig config { get; } = config;
        public bool unlocked { get; set; }
        public int star { get; set; }

        /// <summary>Status of the reward for the first victory.</summary>
        public RECEIVE_STATUS isReward { get; set; }

        public PASS_STATUS isPass { get; set; }

        /// <summary>Attempts left today. Only relevant if the node has a daily limit.</summary>
        public int time { get; set; } = config.Time;

        public bool IsPassed => isPass == PASS_STATUS.STATUS_PASS;

        public bool IsUsedUp => config.Time > 0 && time < 1;
    }
}
