namespace Client;

public sealed class GetHeroList : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetHeroBattle : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2)] public Common.HERO_BATTLE_STATUS status { get; set; }
}

public sealed class GetHero : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetHeroEquip : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2, ZigZag)] public int gridId { get; set; } // slot from 1
    [Field(3, ZigZag)] public int itemId { get; set; } // instance, not kind
}

public sealed class SetHeroEquipMerge : Record
{
    [Field(1, ZigZag)] public int mItemId { get; set; } // kind to make
    [Field(2)] public List<Common.Item> itemList { get; } = [];
}

public sealed class SetHeroQualityUp : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
}

public sealed class SetHeroLevelUp : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
}

public sealed class SetHeroStarUp : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
}

/// <summary>Puts a new hero together from fragments.</summary>
public sealed class SetHeroMerge : Record
{
    [Field(1, ZigZag)] public int mHeroId { get; set; }
}

/// <summary>Turns tokens that fit every hero into fragments of one.</summary>
public sealed class SetHeroFragment : Record
{
    [Field(1, ZigZag)] public int itemId { get; set; }
    [Field(2, ZigZag)] public int mHeroId { get; set; }
    [Field(3, ZigZag)] public int exchangeNum { get; set; }
}

public sealed class SetHeroDraug : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2, ZigZag)] public int gridId { get; set; }
}

public sealed class SetHeroDraugUp : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2, ZigZag)] public int gridId { get; set; }
    [Field(3)] public List<Common.Item> itemList { get; } = [];
}

/// <summary>Draws another draug for a slot; it stays an offer until it is saved.</summary>
public sealed class SetHeroDraugRinse : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2, ZigZag)] public int gridId { get; set; }
}

public sealed class SetHeroSkillUp : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2, ZigZag)] public int mSkillId { get; set; }
}

public sealed class SetHeroDraugRinseSave : Record
{
    [Field(1, ZigZag)] public int draugId { get; set; }
}

public sealed class GetHeroSkillCdInfo : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
}

public sealed class SetHeroAutoQualityUp : Record
{
    [Field(1, ZigZag)] public int heroId { get; set; }
    [Field(2)] public List<Common.Item> itemList { get; } = [];
}

public sealed class SetHeroExtend : Record
{
    [Field(1, ZigZag | Required)] public int heroId1 { get; set; } // gives its growth
    [Field(2, ZigZag | Required)] public int heroId2 { get; set; } // receives it
}

public sealed class GetWarrior : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class GetWarriorList : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetWarriorLevelUp : Record
{
    [Field(1, ZigZag)] public int warriorId { get; set; }
    [Field(2)] public List<Common.Warrior> warriorList { get; } = []; // used up; only their ids are set
}

public sealed class SetWarriorStarUp : Record
{
    [Field(1, ZigZag)] public int warriorId { get; set; }
    [Field(2)] public List<Common.Warrior> warriorList { get; } = []; // used up; only their ids are set
}

public sealed class GetTeamList : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetTeam : Record
{
    [Field(1)] public List<Common.Team> team { get; } = [];
}
