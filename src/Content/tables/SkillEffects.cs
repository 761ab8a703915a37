/*
 * Defines the building blocks that skills are put together from: effects that a skill adds, and
 * aims that select its targets. SkillWriter copies an effect's members into a buff row and an
 * aim's two strings into the target columns of a skill row. Strength, duration and chance are
 * arguments of SkillWriter, so an instance here can serve many skills. Both types are records and
 * compare by value, which SkillWriter relies on when it singles out Heal, Delay and the
 * single-target aims.
 */
using static VelkGame.Buff_Fuction;

namespace VelkGame.Content;

/// <summary>An effect that a skill has in addition to its direct damage. The name is part of the effect's text keys.</summary>
sealed record SkillEffect(string Name, Buff_Fuction Code, string Icon, string Extra = "", string Value = "0", int Group = 0)
{
    // An effect's value is a share of one of these attributes: the caster's life, the caster's attack, or an attribute of the
    // fighter who has the effect.
    private const string OfCasterLife = "3;3";
    private const string OfCasterAttack = "3;1";
    /// <summary>
    /// Incomplete on its own: the attribute's number has to be appended. For example, Rebirth gets
    /// "2;3", a share of its bearer's life.
    /// </summary>
    private const string OfOwn = "2;";

    public static readonly SkillEffect Heal = new("Heal", BuffFucLife, "skill-leaf-heal", Value: OfCasterLife);
    public static readonly SkillEffect Energy = new("Energy", BuffFucEnergy, "skill-energy-up", Value: OfOwn + "0");
    /// <summary>
    /// The group ends up in the buff's Classify column. Effects without one get 0, and each other
    /// number belongs to a single effect here, so give a new group an unused number.
    /// </summary>
    public static readonly SkillEffect Shield = new("Shield", BuffFucShield, "skill-rune-shield", Value: OfCasterLife, Group: 4);
    public static readonly SkillEffect Attack = CreateForAttribute("Attack", 1, "skill-rage", group: 11);
    public static readonly SkillEffect Defense = CreateForAttribute("Defence", 2, "skill-drop-shield", group: 12);
    public static readonly SkillEffect Taunt = new("Taunt", BuffFucSneer, "skill-taunt", Group: 9) { IsHarmful = true };
    public static readonly SkillEffect Dispel = new("Dispel", BuffFucDispel, "skill-sun-heal", Extra: "1");
    public static readonly SkillEffect Immune = new("Immune", BuffFucImmune, "skill-drop-shield", Extra: "1", Group: 15);
    public static readonly SkillEffect Share = new("Share", BuffFucShare, "skill-leaf-area", Extra: "0", Group: 16);
    public static readonly SkillEffect Rebirth = new("Rebirth", BuffFucRevive, "skill-rebirth", Value: OfOwn + "3", Group: 17);
    public static readonly SkillEffect Invincible = new("Invincible", BuffFucGod, "skill-invincible", Group: 18);

    public static readonly SkillEffect Burn = CreateHarmful("Burn", BuffFucHurt, "skill-burn", value: OfCasterAttack);
    public static readonly SkillEffect Weaken =
        CreateForAttribute("Weaken", 1, "skill-rune-curse", group: 13) with { IsHarmful = true };
    public static readonly SkillEffect Expose =
        CreateForAttribute("Expose", 2, "skill-sun-curse", group: 14) with { IsHarmful = true };
    public static readonly SkillEffect Drain = CreateHarmful("Drain", BuffFucEnergy, "skill-energy-down", value: OfOwn + "0");
    public static readonly SkillEffect Delay = CreateHarmful("Delay", BuffFucBout, "skill-flame-curse");
    public static readonly SkillEffect Mark = CreateHarmful("Mark", BuffFucCritMark, "skill-critical", group: 19);
    public static readonly SkillEffect Silence =
        CreateHarmful("Silence", BuffFucSilence, "skill-silence", group: 8) with { IsControl = true };
    public static readonly SkillEffect Freeze =
        CreateHarmful("Freeze", BuffFucPuniCon, "skill-freeze", group: 6) with { IsControl = true };
    public static readonly SkillEffect Stun =
        CreateHarmful("Stun", BuffFucPoweCon, "skill-stun", extra: "2", group: 7) with { IsControl = true };

    /// <summary>
    /// Becomes 1 in the IsUseful column and selects the "curse" visuals instead of "bless". The
    /// code alone can't tell, since Energy and Drain share theirs.
    /// </summary>
    public bool IsHarmful { get; init; }
    public bool IsControl { get; init; }

    private static SkillEffect CreateHarmful(
        string name, Buff_Fuction code, string icon, string extra = "", string value = "0", int group = 0) =>
        new(name, code, icon, extra, value, group) { IsHarmful = true };

    /// <summary>
    /// Uses the attribute's number twice. For property 1, Extra is "1", which SkillWriter appends
    /// to the function code, and Value is "2;1", so the change is a share of the same attribute.
    /// </summary>
    private static SkillEffect CreateForAttribute(string name, int property, string icon, int group) =>
        new(name, BuffFucProp, icon, $"{property}", OfOwn + property, group);
}

/// <summary>A skill's targets, in the format of the skill table.</summary>
sealed record Aim(string Range, string Choice)
{
    /// <summary>
    /// WriteActiveSkill treats this aim and OneInFront as single-target. Any other aim, even Self,
    /// gets the shake of an area skill. Normal attacks use only an aim's Range.
    /// </summary>
    public static readonly Aim One = new("4", "0");
    public static readonly Aim OneInFront = new("5", "0");
    public static readonly Aim AllEnemies = new("4", "1");
    public static readonly Aim Front = new("5", "1");
    public static readonly Aim Back = new("6", "1");
    public static readonly Aim Around = new("4", "2;5000");
    public static readonly Aim ThreeByChance = new("4", "3;3");
    public static readonly Aim TwoByChance = new("4", "3;2");
    public static readonly Aim Self = new("0", "1");
    public static readonly Aim Friends = new("1", "1");
    public static readonly Aim TwoWeakestFriends = new("1", "5;0;2;1");
}
