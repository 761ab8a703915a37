/*
 * Fills the item, model and role tables with an enemy for each pair of kind and element, and
 * defines its skills. Write goes through the pairs, and WriteMonster uses the number from Id as
 * the key of all three rows, which is how a role refers to its model. Skill IDs append a slot
 * digit to that number, so the role row and the skills defined after it must agree on the slots.
 */
using static VelkGame.Content.SkillEffect;

namespace VelkGame.Content;

/// <summary>The kinds of enemies: each exists in every element.</summary>
enum MonsterKind
{
    Wolf = 1,
    Draug = 2,
    Wraith = 3,
    Troll = 4,
    Titan = 5,
}

/// <summary>Enemies and their skills. What each can take and deal belongs to the place where it stands.</summary>
static class BattleMonsters
{
    /// <summary>
    /// Indexed by element - 1, so it needs an entry for every element up to Elements.Count;
    /// otherwise WriteMonster throws.
    /// </summary>
    private static readonly string[] Colors = ["red", "purple", "green", "yellow", "blue"];

    /// <summary>
    /// The tens digit is the kind and the last digit the element: a troll of element 3 gets 20043.
    /// IDs stay unique only while elements have one digit.
    /// </summary>
    public static int Id(MonsterKind kind, int element) => 20000 + (int)kind * 10 + element;

    public static void Write(TableSet t)
    {
        foreach (MonsterKind kind in Enum.GetValues<MonsterKind>())
            for (int element = 1; element <= Elements.Count; element++)
                WriteMonster(t, kind, element);
    }

    private static void WriteMonster(TableSet t, MonsterKind kind, int element)
    {
        int id = Id(kind, element);
        // The enum member's name becomes part of the picture and text keys, so renaming a kind
        // changes them too. A wolf of element 1 uses "monster-wolf-red".
        string name = $"{kind}".ToLowerInvariant();
        string picture = $"monster-{name}-{Colors[element - 1]}";
        t.Add(
            new ItemListConfig
            {
                ItemID = id, Type = 10500, Icon = picture, Name = $"Monster{kind}{element}", Describe = $"Monster{kind}Describe",
            },
            id);
        t.Add(
            new ModelListConfig
            {
                ModelID = id, Resource = picture, AvatarScale = kind == MonsterKind.Titan ? 20000 : 10000, DieTime = 0.6f,
                Pos = "0;0;0",
            },
            id);
        // Slot 1 is the normal attack and slot 2 the active skill. Only trolls list slot 3, such
        // as "0;200433" for element 3.
        t.Add(
            new RoleListConfig
            {
                RoleID = id, ModelID = id, Element = element, Gender = 1, Head = picture,
                profession = kind is MonsterKind.Wraith ? 3 : kind is MonsterKind.Troll or MonsterKind.Titan ? 2 : 1,
                NormalAttack = id * 10 + 1, ProactiveSkill = id * 10 + 2,
                AutoSkillList = kind == MonsterKind.Troll ? $"0;{id * 10 + 3}" : "0",
            },
            id);

        SkillWriter Skill(int slot) => new(t, id * 10 + slot, Elements.Sign(element));
        Skill(1).Normal(aim: kind == MonsterKind.Wraith ? "6" : "5");
        // A new kind needs its own case, because its role row refers to slot 2 regardless.
        switch (kind)
        {
            case MonsterKind.Wolf:
                Skill(2).With(Expose, -0.2f, bouts: 2).Active("Pounce", "skill-rage", Aim.One, 1.8f);
                break;
            case MonsterKind.Draug:
                Skill(2).With(Weaken, -0.15f, bouts: 2).Active("GraveCold", "skill-rune-curse", Aim.Front, 1.3f);
                break;
            case MonsterKind.Wraith:
                Skill(2).With(Drain, -0.15f).With(Silence, bouts: 1, chance: 0.4f)
                    .Active("Wail", "skill-silence", Aim.AllEnemies, 0.9f);
                break;
            case MonsterKind.Troll:
                Skill(2).With(Stun, bouts: 1, chance: 0.3f).Active("Quake", "skill-stun", Aim.Front, 1.5f);
                Skill(3).When(Buff_TriCon.TriConBeAttack, Heal, 0.005f, chance: 0.2f).Passive("Regrowth", "skill-regenerate");
                break;
            case MonsterKind.Titan:
                Skill(2).With(Expose, -0.2f, bouts: 2).Active("WorldBreaker", "skill-flame-area", Aim.AllEnemies, 1.4f);
                break;
        }
    }
}
