using Common;

namespace VelkGame;

/// <summary>A chapter and the player's progress in it.</summary>
public sealed class Chapter(NewSceneChapterListConfig config)
{
    public NewSceneChapterListConfig config { get; } = config;
    public bool unlocked { get; set; }

    /// <summary>Whether the chapter was unlocked recently and hasn't been revealed on the map yet.</summary>
    public bool isNew { get; set; }

    /// <summary>Unlocks the chapter and marks it as new, so that the map reveals it.</summary>
    public void UnlockAsNew()
    {
        unlocked = true;
        isNew = true;
    }
}

/// <summary>A dungeon and the player's progress in it.</summary>
public sealed class Dungeon(NewSceneDungeonListConfig config)
{
    public NewSceneDungeonListConfig config { get; } = config;
    public bool unlocked { get; set; }
    public bool passed { get; set; }

    /// <summary>Whether the dungeon was unlocked recently and hasn't been revealed on the map yet.</summary>
    public bool isNew { get; set; }

    public int star { get; set; }

    /// <summary>Status of the three star chests.</summary>
    public RECEIVE_STATUS[] Chests { get; } = new RECEIVE_STATUS[3];

    /// <summary>Unlocks the dungeon and marks it as new, so that the map reveals it.</summary>
    public void UnlockAsNew()
    {
        unlocked = true;
        isNew = true;
    }
}

public sealed partial class WorldMap
{
    /// <summary>
    /// A node of a dungeon, where a single fight takes place. It's a nested class because the engine also has a class named
    /// <c>Node</c>.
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
