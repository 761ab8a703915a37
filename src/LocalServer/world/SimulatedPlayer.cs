using Common;

namespace VelkGame.LocalServer;

/// <summary>Another player as he is at a moment.</summary>
public sealed class SimulatedPlayer
{
    private const int TeamSize = 5;
    private const int VisitSeconds = 900;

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

    /// <summary>For the few whom everybody knows.</summary>
    public Character? Character => _person.Character;

    /// <summary>The number of his clan's flag.</summary>
    public int Flag => _person.Clan;
    public int Avatar => _world.Dice.Roll(Id, "avatar") < 0.4 ? 101 + _world.Dice.Roll(Id, "portrait", 8) : Heroes[0].mHeroId;
    public int AvatarFrame =>
        _world.Dice.Pick(Id, "frame", [.. FrameRules.GetUnlockedFrames(_world.Config, Cups, VipLevel)]).HeadID;
    public int Level => TypicalProgress.Level(Progress);
    public int VipLevel => (int)(TypicalProgress.VipLevel(Progress) * _world.Dice.Roll(Id, "vip") * 1.5);

    /// <summary>When he began to play.</summary>
    internal int Joined => _person.Joined;

    /// <summary>He tried the game on one day, and will never do more in it.</summary>
    internal bool HasQuit => _person.Pace < 0.01;

    /// <summary>How far he is, in days of a regular player.</summary>
    internal double Progress { get; }

    /// <summary>Cups of the arena; 0 until he fights there.</summary>
    public int Cups { get; }

    /// <summary>His place among the neighbours, from 1.</summary>
    public int Rank => _world.UniqueRankOf(this);

    public SimulatedAlliance? Alliance { get; internal set; }

    /// <summary>Rank in the alliance: 1 leads, 2 is an officer, 4 is new.</summary>
    public int AlliancePosition { get; internal set; }

    /// <summary>What his heroes are worth together.</summary>
    public int Power =>
        field == 0 ? field = Heroes.Sum(hero => new HeroDevelopData(hero, _world.OwnerWithoutBonuses).m_Power) : field;

    /// <summary>The heroes of his team, by place.</summary>
    public IReadOnlyList<Hero> Heroes => field ??= [.. ChooseHeroes().Select((role, place) => TypicalProgress.CreateHero(
        _world.Config, 100 * Id + place, role, Progress, favor: 1 - 0.08 * _world.Dice.Roll(Id, role.Head)))];

    /// <summary>The soldiers beside them.</summary>
    public IReadOnlyList<Warrior> Soldiers => field ??= [.. Heroes.Select((hero, place) =>
        TypicalProgress.CreateSoldier(_world.Config, 100 * Id + 10 + place, SoldierFor(hero), Progress))];

    public Team Team
    {
        get
        {
            FormationData team = FormationData.Create(1);
            for (int place = 0; place < Heroes.Count; place++)
            {
                team.UpdateHeroByIndex(place, Heroes[place].heroId);
                team.UpdateSoldierByIndex(place, Soldiers[place].warriorId);
            }
            return team.Team;
        }
    }

    /// <summary>Seconds since he last played; 0 while he does.</summary>
    public int SecondsOffline
    {
        get
        {
            int visit = _world.Now / VisitSeconds, last = visit;
            while (last > visit - 300 && _world.Dice.Roll(Id, $"visit{last}") > 0.06 * _person.Pace) last--;
            return last == visit ? 0 : _world.Now - (last + 1) * VisitSeconds;
        }
    }

    public UserSummary Summary => new()
    {
        id = Id, avatar = Avatar, name = Name, vip = VipLevel, level = Level, allianceName = Alliance?.Name ?? "",
        avatarFrame = AvatarFrame, alliancePower = AlliancePosition,
    };

    /// <summary>Five whom he likes, of those that one has by then. Who can take blows stands in front.</summary>
    private IEnumerable<RoleListConfig> ChooseHeroes()
    {
        const int guardian = 2;
        return _world.Config.RoleListConfigs.Value!.Values
            .Where(role => role.Type == ProgressionRules.CollectableHero && role.Rating <= TypicalProgress.MaxRating(Progress))
            .OrderBy(role => _world.Dice.Roll(Id, role.Head) - 0.1 * role.Rating).Take(TeamSize)
            .OrderByDescending(role => role.profession == guardian);
    }

    private SoldierListConfig SoldierFor(Hero hero)
    {
        int element = _world.Config.GetRoleListConfig4ID(hero.mHeroId)!.Element;
        return _world.Config.SoldierListConfigs.Value!.Values
            .Where(soldier => soldier.Element == element && soldier.Rating < TypicalProgress.MaxRating(Progress))
            .MaxBy(soldier => soldier.Rating)!;
    }
}
