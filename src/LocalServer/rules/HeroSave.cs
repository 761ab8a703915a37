using Common;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    public List<Hero> Heroes { get; set; } = [];
    public List<Warrior> Soldiers { get; set; } = [];

    /// <summary>The draug that was drawn last; null after the player has kept it.</summary>
    public DraugOffer? OfferedDraug { get; set; }
}

public sealed record DraugOffer(int HeroId, Draug Draug);

// The player's heroes and soldiers.
public sealed partial class GameSession
{
    public Hero? FindHero(int heroId) => Save.Heroes.Find(hero => hero.heroId == heroId);

    public bool HasHero(int roleId) => Save.Heroes.Exists(hero => hero.mHeroId == roleId);

    /// <summary>
    /// Gives the player a new hero and returns it. If the player already has the hero, they get fragments, and this returns null.
    /// </summary>
    public Hero? GiveHero(int roleId)
    {
        RoleListConfig? role = Config.GetRoleListConfig4ID(roleId);
        if (role == null) return null;

        if (HasHero(roleId))
        {
            GiveItem(role.FragmentID, ProgressionRules.GetFragmentsToCompose(Config, role));
            return null;
        }

        var hero = new Hero { heroId = NewId(), mHeroId = roleId, starLevel = role.InitialStar };
        Save.Heroes.Add(hero);
        Envelope.updateHeroReply ??= new() { result = RESULT.RESULT_SUCCESS };
        Envelope.updateHeroReply.heroList.Add(hero);
        Report(PlayerEvent.HeroObtained, roleId);
        return hero;
    }

    public void GiveSoldier(int soldierId, int count = 1)
    {
        Envelope.updateWarriorReply ??= new() { result = RESULT.RESULT_SUCCESS };
        for (int i = 0; i < count; i++)
        {
            var soldier = new Warrior { warriorId = NewId(), mWarriorId = soldierId };
            Save.Soldiers.Add(soldier);
            Envelope.updateWarriorReply.warriorList.Add(soldier);
        }
    }

    /// <summary>Whether a hero or soldier is in one of the teams.</summary>
    public bool IsInTeam(int uid) =>
        Save.Teams.Select(FormationData.Create).Any(team => team.heroIsToTeam(uid) || team.soldierIsToTeam(uid));
}
