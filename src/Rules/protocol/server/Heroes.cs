/*
 * Defines the replies for heroes and warriors: listing them, changing their level, star, quality,
 * equipment, draug and skills, and sending updated records. Some replies return a full record,
 * others just the changed numbers with the ID to apply them to, and several return the
 * Common.RESULT in field 1 and nothing more. For that last kind the caller must learn the new
 * state in another way. The classes are plain data, and their int fields are stored with ZigZag.
 */
namespace Server;

public sealed class GetHeroListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Named in the singular but a list; GetHeroReply uses the same name and number for one
    /// nullable Hero, so pick the class that fits the message.
    /// </summary>
    [Field(2)] public List<Common.Hero> hero { get; } = [];
}

public sealed class SetHeroBattleReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Starts as UP. Without this initial value C# would give the enum its zero member, DOWN, so a
    /// reply that leaves the field unset would report the opposite state.
    /// </summary>
    [Field(2)] public SetHeroBattleReply.STATUS status { get; set; } = SetHeroBattleReply.STATUS.UP;

    /// <summary>
    /// The numbers are what goes into the message, so members may be reordered in the source but
    /// must keep 1 and 0.
    /// </summary>
    public enum STATUS
    {
        UP = 1,
        DOWN = 0,
    }
}

public sealed class GetHeroReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public Common.Hero? hero { get; set; }
}

/// <summary>
/// Tells whether the request worked, without the hero or its equipment.
/// </summary>
public sealed class SetHeroEquipReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetHeroEquipMergeReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetHeroQualityUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetHeroLevelUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Names the hero that level applies to, since no Hero record comes with it.
    /// </summary>
    [Field(2, ZigZag)] public int heroId { get; set; }
    [Field(3, ZigZag)] public int level { get; set; }
}

public sealed class SetHeroStarUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int heroId { get; set; }
    [Field(3, ZigZag)] public int starLevel { get; set; }
}

public sealed class SetHeroMergeReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Null until it is set, so check result and this reference before adding the hero to a
    /// collection.
    /// </summary>
    [Field(2)] public Common.Hero? hero { get; set; }
}

public sealed class SetHeroFragmentReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetHeroDraugReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class SetHeroDraugUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int heroId { get; set; }
    /// <summary>
    /// Together with heroId, gridId locates the draug that the level and experience below belong
    /// to.
    /// </summary>
    [Field(3, ZigZag)] public int gridId { get; set; }
    [Field(4, ZigZag)] public int draugLevel { get; set; }
    [Field(5, ZigZag)] public int draugExp { get; set; }
}

public sealed class SetHeroDraugRinseReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Holds the draug itself but no hero or grid ID, so the caller must keep those from its
    /// request.
    /// </summary>
    [Field(2)] public Common.Draug? draug { get; set; }
    [Field(3, ZigZag)] public int rinseNum { get; set; }
}

public sealed class SetHeroSkillUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int skillLevel { get; set; }
    [Field(3, ZigZag)] public int skillPoints { get; set; }
    [Field(4, ZigZag)] public int skillPointsCd { get; set; }
    /// <summary>
    /// heroId is field 5 here, though it is field 2 in most hero replies that carry it. Points and
    /// cooldown keep 3 and 4, as in GetHeroSkillCdInfoReply.
    /// </summary>
    [Field(5, ZigZag)] public int heroId { get; set; }
    [Field(6, ZigZag)] public int mSkillId { get; set; }
}

public sealed class SetHeroDraugRinseSaveReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class UpdateHeroReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Has the type and number of hero in GetHeroListReply under another name, so the layouts of
    /// the two replies match.
    /// </summary>
    [Field(2)] public List<Common.Hero> heroList { get; } = [];
}

public sealed class GetHeroSkillCdInfoReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int heroId { get; set; }
    [Field(3, ZigZag)] public int skillPoints { get; set; }
    [Field(4, ZigZag)] public int skillPointsCd { get; set; }
    [Field(5, ZigZag)] public int skillPointBuyNum { get; set; }
    /// <summary>
    /// Also found in SetHeroDraugRinseReply, there as field 3; a change of type or encoding should
    /// cover both.
    /// </summary>
    [Field(6, ZigZag)] public int rinseNum { get; set; }
}

public sealed class SetHeroAutoQualityUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int heroId { get; set; }
    [Field(3, ZigZag)] public int qualityLevel { get; set; }
    [Field(4, ZigZag)] public int heroLevel { get; set; }
    [Field(5, ZigZag)] public int exp { get; set; }
    /// <summary>
    /// Starts empty, so an empty list can mean either that nothing was sent or that no equipment is
    /// present; the type doesn't tell them apart.
    /// </summary>
    [Field(6)] public List<Common.Equip> equipList { get; } = [];
}

public sealed class SetHeroExtendReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// Two separate nullable records rather than a list, so each needs its own null check and their
    /// order is fixed by the numbers 2 and 3.
    /// </summary>
    [Field(2)] public Common.Hero? hero1 { get; set; }
    [Field(3)] public Common.Hero? hero2 { get; set; }
}

/// <summary>
/// Carries no warrior in spite of its name; GetWarriorListReply and UpdateWarriorReply are the
/// replies that hold Warrior records.
/// </summary>
public sealed class GetWarriorReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
}

public sealed class GetWarriorListReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Warrior> warrior { get; } = [];
}

public sealed class SetWarriorLevelUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    /// <summary>
    /// instanceId and configId are separate values: one can't be used in place of the other, though
    /// both are ints and the compiler won't notice a swap.
    /// </summary>
    [Field(2, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int warriorLevel { get; set; }
    [Field(4, ZigZag)] public int exp { get; set; }
    [Field(5, ZigZag)] public int configId { get; set; }
}

/// <summary>
/// Repeats fields 1 to 5 of SetWarriorLevelUpReply and adds starLevel as 6, so keep the common part
/// the same in both.
/// </summary>
public sealed class SetWarriorStarUpReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2, ZigZag)] public int instanceId { get; set; }
    [Field(3, ZigZag)] public int warriorLevel { get; set; }
    [Field(4, ZigZag)] public int exp { get; set; }
    [Field(5, ZigZag)] public int configId { get; set; }
    [Field(6, ZigZag)] public int starLevel { get; set; }
}

public sealed class UpdateWarriorReply : Record, IReply
{
    [Field(1)] public Common.RESULT result { get; set; }
    [Field(2)] public List<Common.Warrior> warriorList { get; } = [];
}
