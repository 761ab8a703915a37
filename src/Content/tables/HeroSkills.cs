using static VelkGame.Content.SkillEffect;

namespace VelkGame.Content;

/// <summary>What a hero does best in fights.</summary>
enum HeroRole
{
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
        SkillWriter Skill(int slot) => new(tables, hero * 10 + slot, Elements.GetName(element));

        Skill(1).AsNormalAttack();
        WriteActiveSkill(Skill(2), element, role);
        WriteRoleSkill(Skill(3), role);
        WriteReactionSkill(Skill(4), element);
    }

    private static void WriteActiveSkill(SkillWriter skill, int element, HeroRole role)
    {
        switch (role, element)
        {
            case (HeroRole.Attacker, 1):
                skill.WithRepeated(Burn, 0.6f, rounds: 2).AsActive("EmberCleave", "skill-flame-strike", Aim.One, 4.2f);
                break;
            case (HeroRole.Attacker, 2):
                skill.AsActive("RuneBurst", "skill-rune-area", Aim.Around, 2.6f);
                break;
            case (HeroRole.Attacker, 3):
                skill.With(Expose, -0.2f, rounds: 2).AsActive("ThornVolley", "skill-leaf-storm", Aim.ThreeByChance, 2);
                break;
            case (HeroRole.Attacker, 4):
                skill.With(Mark, rounds: 1).AsActive("SunLance", "skill-sun-strike", Aim.Front, 2);
                break;
            case (HeroRole.Attacker, 5):
                skill.With(Drain, -0.25f).AsActive("Undertow", "skill-drop-storm", Aim.Back, 2.2f);
                break;

            case (HeroRole.Guardian, 1):
                skill.With(Taunt, rounds: 2).With(Defense, 0.4f, rounds: 2, on: Buff_MouObj.FriendlySelf)
                    .AsActive("WarCry", "skill-taunt", Aim.AllEnemies, 0.8f);
                break;
            case (HeroRole.Guardian, 2):
                skill.With(Shield, 0.15f, rounds: 3).AsActive("RuneWall", "skill-rune-shield", Aim.Friends);
                break;
            case (HeroRole.Guardian, 3):
                skill.With(Heal, 0.08f).With(Share, rounds: 2).AsActive("OakenBond", "skill-leaf-area", Aim.Friends);
                break;
            case (HeroRole.Guardian, 4):
                skill.With(Taunt, rounds: 1, on: Buff_MouObj.EnemyAll).With(Invincible, rounds: 1).With(Shield, 0.1f, rounds: 2)
                    .AsActive("SunAegis", "skill-invincible", Aim.Self);
                break;
            case (HeroRole.Guardian, 5):
                skill.With(Freeze, rounds: 2).With(Shield, 0.2f, rounds: 2, on: Buff_MouObj.FriendlySelf)
                    .AsActive("IceRampart", "skill-drop-shield", Aim.Front, 1.2f);
                break;

            case (HeroRole.Healer, 1):
                skill.With(Heal, 0.12f).With(Attack, 0.2f, rounds: 2).AsActive("HearthFire", "skill-flame-shield", Aim.Friends);
                break;
            case (HeroRole.Healer, 2):
                skill.With(Heal, 0.2f).With(Rebirth, 0.35f, rounds: 3)
                    .AsActive("RuneOfReturn", "skill-rebirth", Aim.TwoWeakestFriends);
                break;
            case (HeroRole.Healer, 3):
                skill.With(Heal, 0.1f).WithRepeated(Heal, 0.06f, rounds: 3).AsActive("GreenBalm", "skill-leaf-heal", Aim.Friends);
                break;
            case (HeroRole.Healer, 4):
                skill.With(Dispel).With(Heal, 0.3f).AsActive("Sunrise", "skill-sun-heal", Aim.TwoWeakestFriends);
                break;
            case (HeroRole.Healer, 5):
                skill.With(Heal, 0.1f).With(Energy, 0.15f).AsActive("ClearSpring", "skill-energy-up", Aim.Friends);
                break;

            case (HeroRole.Controller, 1):
                skill.With(Delay, 1).With(Weaken, -0.2f, rounds: 2)
                    .AsActive("SmokeVeil", "skill-flame-curse", Aim.AllEnemies, 0.9f);
                break;
            case (HeroRole.Controller, 2):
                skill.With(Silence, rounds: 2).AsActive("SilentRune", "skill-silence", Aim.AllEnemies, 1.1f);
                break;
            case (HeroRole.Controller, 3):
                skill.With(Stun, rounds: 2, chance: 0.5f).AsActive("RootSnare", "skill-leaf-curse", Aim.TwoByChance, 1.4f);
                break;
            case (HeroRole.Controller, 4):
                skill.With(Stun, rounds: 2).With(Expose, -0.3f, rounds: 2).AsActive("Dazzle", "skill-stun", Aim.OneInFront, 2);
                break;
            case (HeroRole.Controller, 5):
                skill.With(Freeze, rounds: 2, chance: 0.4f).AsActive("Hailstorm", "skill-freeze", Aim.AllEnemies, 1);
                break;
        }
    }

    /// <summary>Writes the passive skill that improves the main attributes of the hero's role.</summary>
    private static void WriteRoleSkill(SkillWriter skill, HeroRole role)
    {
        const int attack = 1, defense = 2, life = 3, energy = 32;
        switch (role)
        {
            case HeroRole.Attacker:
                skill.AsPassive("Fury", "skill-rage", $"{attack};1;0.06", $"{attack};1;0.002");
                break;
            case HeroRole.Guardian:
                skill.AsPassive("Stalwart", "skill-drop-shield", $"{defense};1;0.06|{life};1;0.04",
                    $"{defense};1;0.002|{life};1;0.001");
                break;
            case HeroRole.Healer:
                skill.AsPassive("Vitality", "skill-regenerate", $"{life};1;0.06", $"{life};1;0.002");
                break;
            case HeroRole.Controller:
                skill.AsPassive("Focus", "skill-energy-up", $"{energy};0;10", $"{energy};0;0.2");
                break;
        }
    }

    /// <summary>
    /// Writes the passive skill that depends on the hero's element. Most of these skills react to events in a fight.
    /// </summary>
    private static void WriteReactionSkill(SkillWriter skill, int element)
    {
        switch (element)
        {
            case 1:
                skill.When(Buff_TriCon.TriConKillTarget, Attack, 0.25f, rounds: 2).AsPassive("BloodRush", "skill-rage");
                break;
            case 2:
                skill.When(Buff_TriCon.TriConCrit, Silence, 0, rounds: 2, chance: 0.3f, on: Buff_MouObj.TriggerMan)
                    .AsPassive("Hush", "skill-silence");
                break;
            case 3:
                skill.When(Buff_TriCon.TriConBeAttack, Heal, 0.04f, chance: 0.25f).AsPassive("Regrowth", "skill-regenerate");
                break;
            case 4:
                skill.When(Buff_TriCon.TriConBlock, Energy, 0.1f).AsPassive("ShiningShield", "skill-counter");
                break;
            case 5:
                skill.With(Shield, 0.1f, rounds: 5, on: Buff_MouObj.FriendlySelf)
                    .With(Immune, rounds: 3, on: Buff_MouObj.FriendlySelf)
                    .AsPassive("IceSkin", "skill-drop-shield");
                break;
        }
    }
}
