/*
 * Gives each hero four skills, numbered by slot and built from just two inputs, role and element.
 * Write creates a writer per slot and hands it on: the normal attack is the same call for all
 * heroes, the active skill is chosen by role and element together, the third skill by role alone,
 * and the fourth by element with exceptions for some roles. In each chain, effects are added first
 * and a closing Write call names the skill, its icon and its main values. No switch has a default
 * branch, so an unmatched role or element leaves that skill unwritten without an error.
 */
using static VelkGame.Content.SkillEffect;

namespace VelkGame.Content;

/// <summary>What a hero does best in fights.</summary>
enum HeroRole
{
    /// <summary>
    /// A new role needs its own cases in WriteActiveSkill and WriteRoleSkill; the code compiles
    /// without them. The guards in WriteElementSkill also name roles, so check them too.
    /// </summary>
    Attacker,
    Guardian,
    Healer,
    Controller,
}

/// <summary>
/// The four skills of each hero: a normal attack, an active skill that requires full energy, and two passive ones. They depend on
/// the hero's role and element, so that every hero plays differently.
/// </summary>
static class HeroSkills
{
    public static void Write(TableSet tables, int hero, int element, HeroRole role)
    {
        // The slot becomes the last digit of the skill ID, so hero 2004 gets 20041 to 20044. Slots
        // must stay below 10, or IDs would run into those of the next hero.
        SkillWriter Skill(int slot) => new(tables, hero * 10 + slot, Elements.GetName(element));

        Skill(1).WriteNormalAttack(Aim.Front);
        WriteActiveSkill(Skill(2), element, role);
        WriteRoleSkill(Skill(3), role);
        WriteElementSkill(Skill(4), element, role);
    }

    /// <summary>
    /// Covers five elements for each of the four roles. Effects without their own target are meant
    /// for whatever the skill aims at; "on" is given where an effect has to land elsewhere.
    /// </summary>
    private static void WriteActiveSkill(SkillWriter skill, int element, HeroRole role)
    {
        // The last number of an attack drops as it reaches more enemies: 4.2 for a single one, 2
        // for three by chance, 0.8 to 1.1 for all. Skills aimed at friends or the hero leave it
        // out.
        switch (role, element)
        {
            case (HeroRole.Attacker, 1):
                skill.WithRepeatedEffect(Burn, 0.6f, rounds: 2)
                    .WriteActiveSkill("EmberCleave", "skill-flame-strike", Aim.One, 4.2f);
                break;
            case (HeroRole.Attacker, 2):
                skill.WriteActiveSkill("RuneBurst", "skill-rune-area", Aim.Around, 2.6f);
                break;
            case (HeroRole.Attacker, 3):
                // The sign carries the direction: effects that reduce something, such as Expose
                // and Weaken, take negative values, while bonuses such as Defense and Attack take
                // positive ones.
                skill.WithEffect(Expose, -0.2f, rounds: 2)
                    .WriteActiveSkill("ThornVolley", "skill-leaf-storm", Aim.ThreeByChance, 2);
                break;
            case (HeroRole.Attacker, 4):
                // The round of the cast counts here as well, so a mark of one round only helps
                // attacks that follow in that same round.
                skill.WithEffect(Mark, rounds: 1).WriteActiveSkill("SunLance", "skill-sun-strike", Aim.Front, 2);
                break;
            case (HeroRole.Attacker, 5):
                skill.WithEffect(Drain, -0.25f).WriteActiveSkill("Undertow", "skill-drop-storm", Aim.Back, 2.2f);
                break;

            case (HeroRole.Guardian, 1):
                // The skill aims at all enemies, so the defense bonus has to name the hero as its
                // target, or it would go to the enemies.
                skill.WithEffect(Taunt, rounds: 2).WithEffect(Defense, 0.4f, rounds: 2, on: Buff_MouObj.FriendlySelf)
                    .WriteActiveSkill("WarCry", "skill-taunt", Aim.AllEnemies, 0.8f);
                break;
            case (HeroRole.Guardian, 2):
                skill.WithEffect(Shield, 0.15f, rounds: 3).WriteActiveSkill("RuneWall", "skill-rune-shield", Aim.Friends);
                break;
            case (HeroRole.Guardian, 3):
                skill.WithEffect(Heal, 0.08f).WithEffect(Share, rounds: 2)
                    .WriteActiveSkill("OakenBond", "skill-leaf-area", Aim.Friends);
                break;
            case (HeroRole.Guardian, 4):
                // The round of the cast counts. With only one round, the effects would end before they help an opponent.
                skill.WithEffect(Taunt, rounds: 2, on: Buff_MouObj.EnemyAll)
                    .WithEffect(Invincible, rounds: 2)
                    .WithEffect(Heal, 0.08f)
                    .WriteActiveSkill("SunAegis", "skill-invincible", Aim.Self);
                break;
            case (HeroRole.Guardian, 5):
                skill.WithEffect(Freeze, rounds: 2).WithEffect(Shield, 0.2f, rounds: 2, on: Buff_MouObj.FriendlySelf)
                    .WriteActiveSkill("IceRampart", "skill-drop-shield", Aim.Front, 1.2f);
                break;

            case (HeroRole.Healer, 1):
                skill.WithEffect(Heal, 0.12f).WithEffect(Attack, 0.2f, rounds: 2)
                    .WriteActiveSkill("HearthFire", "skill-flame-shield", Aim.Friends);
                break;
            case (HeroRole.Healer, 2):
                skill.WithEffect(Heal, 0.2f).WithEffect(Rebirth, 0.35f, rounds: 3)
                    .WriteActiveSkill("RuneOfReturn", "skill-rebirth", Aim.TwoWeakestFriends);
                break;
            case (HeroRole.Healer, 3):
                // Combines an immediate heal of 0.1 with a repeated one of 0.06 over three rounds,
                // which adds up to 0.28 if each round takes effect.
                skill.WithEffect(Heal, 0.1f).WithRepeatedEffect(Heal, 0.06f, rounds: 3)
                    .WriteActiveSkill("GreenBalm", "skill-leaf-heal", Aim.Friends);
                break;
            case (HeroRole.Healer, 4):
                skill.WithEffect(Dispel).WithEffect(Heal, 0.3f)
                    .WriteActiveSkill("Sunrise", "skill-sun-heal", Aim.TwoWeakestFriends);
                break;
            case (HeroRole.Healer, 5):
                skill.WithEffect(Heal, 0.1f).WithEffect(Energy, 0.15f)
                    .WriteActiveSkill("ClearSpring", "skill-energy-up", Aim.Friends);
                break;

            case (HeroRole.Controller, 1):
                skill.WithEffect(Delay, 1).WithEffect(Weaken, -0.2f, rounds: 2)
                    .WriteActiveSkill("SmokeVeil", "skill-flame-curse", Aim.AllEnemies, 0.9f);
                break;
            case (HeroRole.Controller, 2):
                // The silence has no chance value. WriteElementSkill relies on this when it denies
                // this hero Hush, so review that choice if the silence becomes uncertain.
                skill.WithEffect(Silence, rounds: 2).WriteActiveSkill("SilentRune", "skill-silence", Aim.AllEnemies, 1.1f);
                break;
            case (HeroRole.Controller, 3):
                // With two targets and a chance of 0.5 each, the skill stuns one enemy on average.
                skill.WithEffect(Stun, rounds: 2, chance: 0.5f)
                    .WriteActiveSkill("RootSnare", "skill-leaf-curse", Aim.TwoByChance, 1.4f);
                break;
            case (HeroRole.Controller, 4):
                skill.WithEffect(Stun, rounds: 2).WithEffect(Expose, -0.3f, rounds: 2)
                    .WriteActiveSkill("Dazzle", "skill-stun", Aim.OneInFront, 2);
                break;
            case (HeroRole.Controller, 5):
                skill.WithEffect(Freeze, rounds: 2, chance: 0.4f)
                    .WriteActiveSkill("Hailstorm", "skill-freeze", Aim.AllEnemies, 1);
                break;
        }
    }

    /// <summary>Writes the passive skill that improves the main attributes of the hero's role.</summary>
    private static void WriteRoleSkill(SkillWriter skill, HeroRole role)
    {
        // In this class, a plain Attack, Defense or Energy means a skill effect. These constants
        // give the fight properties short names without mixing up the two.
        const FightPropertyType attack = FightPropertyType.Attack, defense = FightPropertyType.Defense;
        const FightPropertyType life = FightPropertyType.Life, energy = FightPropertyType.NormalEnergyGatherStrength;
        switch (role)
        {
            case HeroRole.Attacker:
                skill.WritePassiveSkill("Fury", "skill-rage", Cell.Rate(attack, 0.06), perLevel: Cell.Rate(attack, 0.002));
                break;
            case HeroRole.Guardian:
                // Two attributes share this skill, so both the base value and the bonus per level
                // are lists. Thirty levels' worth of the defense bonus, 30 × 0.002, equals the
                // base of 0.06.
                skill.WritePassiveSkill(
                    "Stalwart", "skill-drop-shield", Cell.List(Cell.Rate(defense, 0.06), Cell.Rate(life, 0.04)),
                    perLevel: Cell.List(Cell.Rate(defense, 0.002), Cell.Rate(life, 0.001)));
                break;
            case HeroRole.Healer:
                skill.WritePassiveSkill("Vitality", "skill-regenerate", Cell.Rate(life, 0.06), perLevel: Cell.Rate(life, 0.002));
                break;
            case HeroRole.Controller:
                // Energy only counts in whole points, so a small bonus per level would have no effect at most levels.
                skill.WritePassiveSkill("Focus", "skill-energy-up", Cell.Flat(energy, 10), perLevel: Cell.Rate(life, 0.002));
                break;
        }
    }

    /// <summary>
    /// Writes the passive skill that depends on the hero's element. Most of these skills react to events in a fight.
    /// </summary>
    private static void WriteElementSkill(SkillWriter skill, int element, HeroRole role)
    {
        // The guarded labels must come before the plain cases 1 and 2, which would otherwise catch
        // those heroes first. For example, a guardian of element 2 gets Regrowth, an attacker of
        // element 2 gets Hush, and a controller of element 1 gets BloodRush.
        switch (element)
        {
            // The skills of elements 1 and 2 react to hits with the active skill. That's no use to heroes whose active skill only
            // helps others, or to the controller of element 2, whose active skill always silences the enemies that it hits.
            case 1 when role == HeroRole.Healer:
            case 2 when role != HeroRole.Attacker:
            case 3:
                // A heal of 0.04 at a chance of 0.25 averages 0.01 for each attack the hero takes.
                skill.WithTriggeredEffect(Buff_TriCon.TriConBeAttack, Heal, 0.04f, chance: 0.25f)
                    .WritePassiveSkill("Regrowth", "skill-regenerate", perLevel: Cell.Rate(FightPropertyType.Life, 0.002));
                break;
            case 1:
                skill.WithTriggeredEffect(Buff_TriCon.TriConKillTarget, Attack, 0.25f, rounds: 2)
                    .WritePassiveSkill("BloodRush", "skill-rage", perLevel: Cell.Rate(FightPropertyType.Attack, 0.002));
                break;
            case 2:
                // Silence has no strength, so its value is 0 and only the rounds and the chance
                // matter.
                skill.WithTriggeredEffect(Buff_TriCon.TriConCrit, Silence, 0, rounds: 2, chance: 0.6f, on: Buff_MouObj.TriggerMan)
                    .WritePassiveSkill("Hush", "skill-silence", perLevel: Cell.Rate(FightPropertyType.Attack, 0.002));
                break;
            case 4:
                skill.WithTriggeredEffect(Buff_TriCon.TriConBlock, Energy, 0.1f)
                    .WritePassiveSkill("ShiningShield", "skill-counter", perLevel: Cell.Rate(FightPropertyType.Defense, 0.002));
                break;
            case 5:
                // These effects wait for no event, unlike those of the other elements. The
                // immunity ends after three rounds, two before the shield.
                skill.WithEffect(Shield, 0.1f, rounds: 5, on: Buff_MouObj.FriendlySelf)
                    .WithEffect(Immune, rounds: 3, on: Buff_MouObj.FriendlySelf)
                    .WritePassiveSkill("IceSkin", "skill-drop-shield", perLevel: Cell.Rate(FightPropertyType.Defense, 0.002));
                break;
        }
    }
}
