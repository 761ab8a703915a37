namespace Common;

public sealed class Hero : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; } // ID of the hero
    [Field(2, ZigZag)] public int mHeroId { get; set; } // ID of the hero's type
    [Field(3, ZigZag)] public int level { get; set; } = 1;
    [Field(4, ZigZag)] public int starLevel { get; set; } = 1;
    [Field(5, ZigZag)] public int qualityLevel { get; set; }
    [Field(6, ZigZag)] public int exp { get; set; } // experience since the last level
    [Field(7, ZigZag)] public int isUse { get; set; }
    [Field(8)] public List<Equip> equipList { get; } = [];
    [Field(9)] public List<Draug> draugList { get; } = [];
    [Field(10)] public List<Skill> skillList { get; } = [];
    [Field(11, ZigZag)] public int order { get; set; } // index in another player's team
}

public sealed class Equip : Record
{
    [Field(1, ZigZag)] public int orderId { get; set; } // number of the slot, starting at 1
    [Field(2, ZigZag)] public int configId { get; set; } // 0 if the slot is empty
}

public sealed class Draug : Record
{
    [Field(1, ZigZag)] public int draugId { get; set; }
    [Field(2, ZigZag)] public int mDraugId { get; set; } // ID of the draug's type
    [Field(3, ZigZag)] public int level { get; set; }
    [Field(4, ZigZag)] public int exp { get; set; } // experience since the last level
    [Field(5, ZigZag)] public int frameType { get; set; }
    [Field(6, ZigZag)] public int grid { get; set; } // index of the slot
}

public sealed class Skill : Record
{
    [Field(1, ZigZag)] public int skillId { get; set; }
    [Field(2, ZigZag)] public int configId { get; set; }
    [Field(3, ZigZag)] public int level { get; set; }
}

public sealed class Warrior : Record
{
    [Field(1, ZigZag)] public int warriorId { get; set; } // ID of the soldier
    [Field(2, ZigZag)] public int mWarriorId { get; set; } // ID of the soldier's type
    [Field(3, ZigZag)] public int level { get; set; } = 1;
    [Field(4, ZigZag)] public int starLevel { get; set; } = 1;
    [Field(5, ZigZag)] public int exp { get; set; } // experience since the last level
    [Field(6, ZigZag)] public int isUse { get; set; }
    [Field(7, ZigZag)] public int order { get; set; }
}

/// <summary>A team. To change it, send back the same object with the new values, so that unknown fields aren't lost.</summary>
public sealed class Team : Record
{
    [Field(1, ZigZag)] public int teamId { get; set; }
    [Field(2, ZigZag)] public int orderId { get; set; } // number of the slot, starting at 1
    [Field(3)] public string formation { get; set; } = "";
    [Field(4)] public string itemStr { get; set; } = "";
    [Field(5)] public IS_DEFEND isDefend { get; set; } = IS_DEFEND.DEFEND;
    [Field(6)] public int fid { get; set; } // ID of the stance
    [Field(7)] public Team.IS_FIGHT_TEAM isFightTeam { get; set; }

    public enum IS_FIGHT_TEAM
    {
        FIGHT_TEAM_NONE = 0,
        FIGHT_TEAM = 1,
    }
}
