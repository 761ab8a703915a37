using Common;

namespace VelkGame.LocalServer;

/// <summary>A simulated player's state at a certain time.</summary>
public sealed class SimulatedPlayer
{
    private const int TeamSize = 5;

    /// <summary>Length of a simulated player's visit to the game, in seconds.</summary>
    private const int VisitSeconds = 900;

    /// <summary>Maximum number of consecutive visits that a simulated player can miss.</summary>
    private const int MaxVisitsAway = 300;

    private readonly World _world;
    private readonly Person _person;

    internal SimulatedPlayer(World world, Person person, double progress, int cups)
    {
        _world = world;
        _person = person;
        Progress = progress;
        Cups = cups;
    }

    public int Id => _person.Id;
    public string Name => _person.Name;

    /// <summary>The player's personality; null for all but the named characters.</summary>
    public Character? Character => _person.Character;

    /// <summary>ID of the player's flag.</summary>
    public int Flag => _person.Clan;
    public int Avatar => _world.Dice.Roll(Id, "avatar") < 0.4 ? 101 + _world.Dice.Roll(Id, "portrait", 8) : Heroes[0].mHeroId;
    public int AvatarFrame =>
        _world.Dice.Pick(Id, "frame", [.. FrameRules.GetUnlockedFrames(_world.Config, Cups, VipLevel)]).HeadID;
    public int Level => TypicalProgress.GetPlayerLevel(Progress);
    public int VipLevel => Math.Min(
        (int)(TypicalProgress.GetVipLevel(Progress) * _world.Dice.Roll(Id, "vip") * 1.5), _world.Config.GetVIPTopLevel());

    /// <summary>Unix time at which this player started to play.</summary>
    internal int Joined => _person.Joined;

    /// <summary>Whether this player gave up after one day.</summary>
    internal bool HasQuit => _person.Pace < 0.01;

    /// <summary>Number of days that a typical player needs to get this far.</summary>
    internal double Progress { get; }

    /// <summary>Arena cups; 0 if this player hasn't fought yet.</summary>
    public int Cups { get; }

    /// <summary>Rank among the simulated players, from 1.</summary>
    public int Rank => _world.GetUniqueRank(this);

    public SimulatedAlliance? Alliance { get; internal set; }

    /// <summary>Rank in the alliance: 1 for the leader, 2 for officers, 3 for veterans, 4 for new members.</summary>
    public int AlliancePosition { get; internal set; }

    /// <summary>Total power of the heroes in the team.</summary>
    public int Power =>
        field == 0 ? field = Heroes.Sum(hero => new HeroDevelopData(hero, _world.OwnerWithoutBonuses).m_Power) : field;

    /// <summary>The team's heroes, by slot.</summary>
    public IReadOnlyList<Hero> Heroes => field ??= [.. PickHeroes().Select(CreateHero)];

    /// <summary>The soldiers that accompany the heroes, by slot.</summary>
    public IReadOnlyList<Warrior> Soldiers => field ??= [.. Heroes.Select(CreateSoldier)];

    public Team Team
    {
        get
        {
            FormationData team = FormationData.Create(1);
            for (int slot = 0; slot < Heroes.Count; slot++)
            {
                team.UpdateHeroByIndex(slot, Heroes[slot].heroId);
                team.UpdateSoldierByIndex(slot, Soldiers[slot].warriorId);
            }
            return team.Team;
        }
    }

    /// <summary>Seconds since this player was last online; 0 if online.</summary>
    public int SecondsOffline
    {
        get
        {
            int currentVisit = _world.Now / VisitSeconds;
            int lastVisit = currentVisit;
            while (lastVisit > currentVisit - MaxVisitsAway && !IsOnlineDuring(lastVisit)) lastVisit--;

            if (lastVisit == currentVisit) return 0;

            int endOfLastVisit = (lastVisit + 1) * VisitSeconds;
            return _world.Now - endOfLastVisit;
        }
    }

    public UserSummary Summary => new()
    {
        id = Id,
        avatar = Avatar,
        name = Name,
        vip = VipLevel,
        level = Level,
        allianceName = Alliance?.Name ?? "",
        avatarFrame = AvatarFrame,
        alliancePower = AlliancePosition,
    };

    private bool IsOnlineDuring(int visit) => _world.Dice.Roll(Id, $"visit{visit}") <= 0.06 * _person.Pace;

    /// <summary>Chooses five heroes that this player could have by now. Guardians are in front.</summary>
    private IEnumerable<RoleListConfig> PickHeroes()
    {
        const int guardian = 2;
        // The order is random, but heroes with a higher rating are more likely to be picked. The name of the hero's portrait only
        // ensures that each hero gets a different random number.
        return _world.Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero && role.Rating <= TypicalProgress.GetMaxRating(Progress))
            .OrderBy(role => _world.Dice.Roll(Id, role.Head) - 0.1 * role.Rating).Take(TeamSize)
            .OrderByDescending(role => role.profession == guardian);
    }

    private Hero CreateHero(RoleListConfig role, int slot)
    {
        double favor = 1 - 0.08 * _world.Dice.Roll(Id, role.Head);
        return TypicalProgress.CreateTypicalHero(_world.Config, 100 * Id + slot, role, Progress, favor);
    }

    private Warrior CreateSoldier(Hero hero, int slot) =>
        TypicalProgress.CreateSoldier(_world.Config, 100 * Id + 10 + slot, SelectSoldier(hero), Progress);

    private SoldierListConfig SelectSoldier(Hero hero)
    {
        int element = _world.Config.GetRoleListConfig4ID(hero.mHeroId)!.Element;
        return _world.Config.SoldierListConfigs.Value!.Values
            .Where(soldier => soldier.Element == element && soldier.Rating < TypicalProgress.GetMaxRating(Progress))
            .MaxBy(soldier => soldier.Rating)!;
    }
}
