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
    [Field(2, ZigZag)] public int gridId { get; set; } // number of the slot, starting at 1
    [Field(3, ZigZag)] public int itemId { get; set; } // ID of the stack, not of the type of item
}

public sealed class SetHeroEquipMerge : Record
{
    [Field(1, ZigZag)] public int mItemId { get; set; } // type of item to craft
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

/// <summary>Creates a new hero from fragments.</summary>
public sealed class SetHeroMerge : Record
{
    [Field(1, ZigZag)] public int mHeroId { get; set; }
}

/// <summary>Exchanges universal tokens for fragments of a hero.</summary>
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

/// <summary>Offers a random draug for a slot. The current draug isn't replaced until the player accepts the offer.</summary>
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
    [Field(1, ZigZag | Required)] public int heroId1 { get; set; } // the hero whose progress is transferred
    [Field(2, ZigZag | Required)] public int heroId2 { get; set; } // the hero who receives it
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
    [Field(2)] public List<Common.Warrior> warriorList { get; } = []; // soldiers to use up; only their IDs are set
}

public sealed class SetWarriorStarUp : Record
{
    [Field(1, ZigZag)] public int warriorId { get; set; }
    [Field(2)] public List<Common.Warrior> warriorList { get; } = []; // soldiers to use up; only their IDs are set
}

public sealed class GetTeamList : Record
{
    [Field(1, ZigZag)] public int userId { get; set; }
}

public sealed class SetTeam : Record
{
    [Field(1)] public List<Common.Team> team { get; } = [];
}
