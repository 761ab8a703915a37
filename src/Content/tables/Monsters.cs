/*
 * Generates the table rows for enemies: an item, a model, a role and a set of skills for each
 * pairing of kind and element. Write walks through the pairings, derives an ID, a picture and a
 * name, and hands them to WriteMonster, which adds the rows and then calls WriteSkills. The rows
 * are linked only by numbers: item, model and role share the monster's ID, and a skill's ID is
 * that ID times ten plus a slot. WriteMonster is public and takes the ID as a parameter, so a
 * monster can also be written under an ID that GetId doesn't produce.
 */
using static VelkGame.Content.SkillEffect;

namespace VelkGame.Content;

/// <summary>Kinds of enemies. There's an enemy of each kind for every element.</summary>
enum MonsterKind
{
    Wolf = 1,
    Draug = 2,
    Wraith = 3,
    Troll = 4,
    /// <summary>
    /// Write compares kinds with this value to choose the naming scheme, so a kind's number matters
    /// beyond its ID: numbers up to 5 need one name text per element.
    /// </summary>
    Titan = 5,
    Bear = 6,
    Boar = 7,
    Raven = 8,
    Witch = 9,
    Giant = 10,
    Golem = 11,
    Crawler = 12,
    Serpent = 13,
    Spider = 14,
    Treant = 15,
    Nisse = 16,
}

/// <summary>Enemies and their skills. Their attributes are defined by the fights in which they appear.</summary>
static class Monsters
{
    /// <summary>
    /// Indexed by element - 1, so element 1 is red. There must be at least as many colors as
    /// elements, or Write fails with an index error.
    /// </summary>
    private static readonly string[] Colors = ["red", "purple", "green", "yellow", "blue"];

    /// <summary>
    /// A Wolf of element 1 gets 20011 and a Nisse of element 5 gets 20165. The element takes up the
    /// last digit, so IDs stay unique only while elements are below 10.
    /// </summary>
    public static int GetId(MonsterKind kind, int element) => 20000 + (int)kind * 10 + element;

    public static void Write(TableSet tables)
    {
        foreach (MonsterKind kind in Enum.GetValues<MonsterKind>())
        {
            for (int element = 1; element <= Elements.Count; element++)
            {
                // The Giant is the exception among the picture names; other kinds use their
                // lowercase enum name, as in "monster-wolf-red".
                string figure = kind == MonsterKind.Giant ? "frostgiant" : $"{kind}".ToLowerInvariant();
                // The first kinds have a separate name for each element. The other names are combined from a text for the element
                // and a text for the kind.
                string name = kind <= MonsterKind.Titan ? $"Monster{kind}{element}" : $"Foe{element}|Foe{kind}";
                WriteMonster(tables, GetId(kind, element), kind, element, $"monster-{figure}-{Colors[element - 1]}", name);
            }
        }
    }

    /// <summary>
    /// The ID must be unused in the item, model and role tables. Kind selects the profession,
    /// description and skills, while picture and name are free to differ from those that Write
    /// builds.
    /// </summary>
    public static void WriteMonster(TableSet tables, int id, MonsterKind kind, int element, string picture, string name)
    {
        const int attacker = 1, guardian = 2, caster = 3;
        int profession = kind switch
        {
            MonsterKind.Wraith or MonsterKind.Raven or MonsterKind.Witch => caster,
            MonsterKind.Troll or MonsterKind.Titan or MonsterKind.Giant or MonsterKind.Golem or MonsterKind.Treant => guardian,
            _ => attacker,
        };
        // This compares the ID, not the kind. A Titan of element 1 is doubled in size under ID
        // 20051, but keeps the normal 10000 under any other ID.
        bool isAllianceTitan = id == GetId(MonsterKind.Titan, element);

        tables.Add(
            new ItemListConfig { ItemID = id, Type = 10500, Icon = picture, Name = name, Describe = $"Monster{kind}Describe" },
            id);
        tables.Add(
            new ModelListConfig
            {
                ModelID = id,
                Resource = picture,
                DieTime = 0.6f,
                Pos = "0;0;0",
                AvatarScale = isAllianceTitan ? 20000 : 10000,
            },
            id);
        // The skill IDs here must match those that WriteSkills builds. For the Troll 20041 they
        // are 200411, 200412 and, in AutoSkillList, "0;200413".
        tables.Add(
            new RoleListConfig
            {
                RoleID = id,
                ModelID = id,
                Element = element,
                Gender = 1,
                Head = picture,
                profession = profession,
                NormalAttack = id * 10 + 1,
                ProactiveSkill = id * 10 + 2,
                AutoSkillList = kind == MonsterKind.Troll ? $"0;{id * 10 + 3}" : "0",
            },
            id);
        WriteSkills(tables, id, kind, element);
    }

    /// <summary>
    /// Slot 1 is the normal attack, slot 2 the active skill and slot 3 a passive. A kind without a
    /// case in the switch would get only slot 1, although its role row still refers to slot 2.
    /// </summary>
    private static void WriteSkills(TableSet tables, int monster, MonsterKind kind, int element)
    {
        SkillWriter Skill(int slot) => new(tables, monster * 10 + slot, Elements.GetName(element));

        bool attacksBackRow = kind is MonsterKind.Wraith or MonsterKind.Raven;
        Skill(1).WriteNormalAttack(attacksBackRow ? Aim.Back : Aim.Front);
        switch (kind)
        {
            case MonsterKind.Wolf:
                // In these skills, Expose, Weaken and Drain take negative amounts, while Heal and
                // Shield take positive ones. Stun, Silence, Freeze and Mark are given without an
                // amount.
                Skill(2).WithEffect(Expose, -0.2f, rounds: 2).WriteActiveSkill("Pounce", "skill-rage", Aim.One, 1.8f);
                break;
            case MonsterKind.Draug:
                Skill(2).WithEffect(Weaken, -0.15f, rounds: 2).WriteActiveSkill("GraveCold", "skill-rune-curse", Aim.Front, 1.3f);
                break;
            case MonsterKind.Wraith:
                Skill(2).WithEffect(Drain, -0.15f).WithEffect(Silence, rounds: 2, chance: 0.4f)
                    .WriteActiveSkill("Wail", "skill-silence", Aim.AllEnemies, 0.9f);
                break;
            case MonsterKind.Troll:
                Skill(2).WithEffect(Stun, rounds: 2, chance: 0.3f).WriteActiveSkill("Quake", "skill-stun", Aim.Front, 1.5f);
                // Only the Troll has a third skill. Giving one to another kind also requires a
                // change to AutoSkillList in WriteMonster, which would otherwise leave it out.
                Skill(3).WithTriggeredEffect(Buff_TriCon.TriConBeAttack, Heal, 0.005f, chance: 0.2f)
                    .WritePassiveSkill("Regrowth", "skill-regenerate");
                break;
            case MonsterKind.Titan:
                Skill(2).WithEffect(Expose, -0.2f, rounds: 2)
                    .WriteActiveSkill("WorldBreaker", "skill-flame-area", Aim.AllEnemies, 1.4f);
                break;
            case MonsterKind.Bear:
                Skill(2).WithEffect(Stun, rounds: 2, chance: 0.3f).WriteActiveSkill("Maul", "skill-rage", Aim.One, 1.7f);
                break;
            case MonsterKind.Boar:
                Skill(2).WithEffect(Expose, -0.15f, rounds: 2).WriteActiveSkill("Charge", "skill-rage", Aim.Front, 1.2f);
                break;
            case MonsterKind.Raven:
                Skill(2).WithEffect(Mark, rounds: 2).WriteActiveSkill("Dive", "skill-critical", Aim.TwoByChance, 1.2f);
                break;
            case MonsterKind.Witch:
                Skill(2).WithEffect(Weaken, -0.15f, rounds: 2).WriteActiveSkill("Hex", "skill-rune-curse", Aim.AllEnemies, 0.8f);
                break;
            case MonsterKind.Giant:
                Skill(2).WithEffect(Stun, rounds: 2, chance: 0.25f).WriteActiveSkill("Boulder", "skill-stun", Aim.Around, 1.4f);
                break;
            case MonsterKind.Golem:
                // The effect has its own target: the shield goes to the Golem itself, while the
                // skill is aimed at the front.
                Skill(2).WithEffect(Shield, 0.08f, rounds: 2, on: Buff_MouObj.FriendlySelf)
                    .WriteActiveSkill("StoneSkin", "skill-rune-shield", Aim.Front, 1);
                break;
            case MonsterKind.Crawler:
                Skill(2).WithEffect(Drain, -0.15f).WriteActiveSkill("Mire", "skill-energy-down", Aim.AllEnemies, 0.7f);
                break;
            case MonsterKind.Serpent:
                Skill(2).WithEffect(Drain, -0.2f).WriteActiveSkill("Coil", "skill-drop-storm", Aim.Back, 1.4f);
                break;
            case MonsterKind.Spider:
                Skill(2).WithEffect(Freeze, rounds: 2, chance: 0.4f)
                    .WriteActiveSkill("Web", "skill-freeze", Aim.TwoByChance, 1.1f);
                break;
            case MonsterKind.Treant:
                Skill(2).WithEffect(Heal, 0.04f, on: Buff_MouObj.FriendlySelf)
                    .WriteActiveSkill("Roots", "skill-leaf-storm", Aim.Front, 1.2f);
                break;
            case MonsterKind.Nisse:
                Skill(2).WithEffect(Silence, rounds: 2, chance: 0.4f)
                    .WriteActiveSkill("Prank", "skill-silence", Aim.TwoByChance, 1.1f);
                break;
        }
    }
}
