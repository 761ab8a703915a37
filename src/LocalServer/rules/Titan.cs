using Common;

namespace VelkGame.LocalServer;

/// <summary>Saved data of the Titan that the player's alliance is fighting.</summary>
public sealed class TitanSave
{
    /// <summary>Day on which the Titan appeared, counted like <see cref="GameSession.Today"/>.</summary>
    public int Day { get; set; }

    public int Level { get; set; } = 1;
    public int Dungeon { get; set; }
    public int MaxHp { get; set; }

    /// <summary>
    /// Typical damage that each of the other members does in one fight, by user ID. The player's own attacks are in
    /// <see cref="Blows"/>.
    /// </summary>
    public Dictionary<int, int> Strength { get; set; } = [];

    public List<TitanBlow> Blows { get; set; } = [];

    /// <summary>
    /// Whether the fight is over for the player: the Titan was defeated or has left, or the player had already fought another
    /// alliance's Titan that day.
    /// </summary>
    public bool IsOver { get; set; }
}

/// <summary>Damage that somebody did to the Titan in one fight.</summary>
public sealed record TitanBlow(int UserId, int Time, int Damage);

/// <summary>
/// The Titan that an alliance fights on one day. All members fight the same Titan. The seed determines when the other members
/// attack, so they attack even while the game is closed.
/// </summary>
internal sealed class Titan
{
    public const int MaxLevel = 5;
    public const string DailyFightsKey = "titan";

    private readonly GameSession _game;
    private readonly AllianceBossInfoConfig _config;
    private readonly int _startTime;

    public Titan(GameSession game, TitanSave save)
    {
        _game = game;
        Save = save;
        _config = game.Config.AllianceBossInfoConfigs.Value![save.Level]!;
        _startTime = save.Day * GameSession.SecondsPerDay - GameSession.TimeZone;
        Hp = save.MaxHp;
        IEnumerable<TitanBlow> blows = save.Blows.Concat(SimulateMemberAttacks())
            .Where(blow => blow.Time <= game.Now)
            .OrderBy(blow => blow.Time);
        foreach (TitanBlow blow in blows)
        {
            if (Hp <= 0) break;

            int damage = Math.Min(blow.Damage, Hp);
            Hp -= damage;
            Damage[blow.UserId] = Damage.GetValueOrDefault(blow.UserId) + damage;
            LastAttackerId = blow.UserId;
        }
    }

    public TitanSave Save { get; }
    public int Hp { get; }
    public bool IsDead => Hp <= 0;
    public ALLIANCE_TITAN_STATE State => IsDead ? ALLIANCE_TITAN_STATE.TITAN_DIED : ALLIANCE_TITAN_STATE.TITAN_ALIVE;

    /// <summary>Whether the Titan can be fought.</summary>
    public bool IsActive => !IsDead && !Save.IsOver && _game.Now < _startTime + _config.ExistTime;

    /// <summary>Seconds until the Titan leaves; 0 if it's already gone or dead.</summary>
    public int SecondsLeft => IsActive ? _startTime + _config.ExistTime - _game.Now : 0;

    /// <summary>
    /// Seconds until the next Titan appears, plus a short delay, so that the Titan is there when the client's countdown ends.
    /// </summary>
    public int SecondsToNextTitan => Math.Max(_startTime + _config.ShowTime - _game.Now, 0) + 2;

    /// <summary>ID of the player who has attacked last; 0 if nobody has.</summary>
    public int LastAttackerId { get; }

    /// <summary>Total damage of each player.</summary>
    public Dictionary<int, int> Damage { get; } = [];

    /// <summary>
    /// Creates a Titan. On average, each member attacks it one and a half times. That's enough to defeat weak Titans, but the
    /// strongest can only be defeated if everybody joins in.
    /// </summary>
    public static TitanSave CreateTitan(GameSession game, int level)
    {
        AllianceBossInfoConfig config = game.Config.AllianceBossInfoConfigs.Value![level]!;
        List<int> dungeons = CityUtil.GetInt(config.DungeonList);
        Dictionary<int, int> strength = AllianceMembers.GetOtherMembers(game)
            .ToDictionary(member => member.Id, member => EstimateDamage(member.Power));
        double fightsPerMember = 1.05 + 0.15 * level;
        int damagePerRound = strength.Values.Sum() + EstimateDamage(game.Power);
        return new()
        {
            Day = game.Today,
            Level = level,
            Dungeon = dungeons[game.Today % dungeons.Count],
            MaxHp = (int)(fightsPerMember * damagePerRound),
            Strength = strength,
            // If the player has fought another alliance's Titan today, this fight is already over for them.
            IsOver = game.GetDailyCount(DailyFightsKey) > 0,
        };
    }

    /// <summary>Returns the ranking of the members by damage.</summary>
    public List<AllianceTitanRank> GetDamageRanking()
    {
        Dictionary<int, AllianceMember> members = AllianceMembers.GetAllMembers(_game).ToDictionary(member => member.userId);
        List<AllianceTitanRank> ranking = [];
        foreach ((int userId, int damage) in Damage.OrderByDescending(entry => entry.Value))
        {
            AllianceMember? member = members.GetValueOrDefault(userId);
            // Leave out attackers who are no longer in the alliance.
            if (member == null) continue;

            ranking.Add(new() { allianceMember = member, attackDamage = damage, rankNumber = ranking.Count + 1 });
        }
        return ranking;
    }

    /// <summary>Returns the typical damage of a team in one fight, as measured in automatic fights.</summary>
    public static int EstimateDamage(int power) => (int)(0.11 * Math.Pow(power, 1.31));

    /// <summary>Simulates the attacks of the other members. Each of them attacks up to three times.</summary>
    private IEnumerable<TitanBlow> SimulateMemberAttacks()
    {
        var dice = new SeededDice(_game.Save.World.Seed + Save.Day);
        foreach ((int id, int strength) in Save.Strength)
        {
            int fights = dice.Roll(id, "fights") switch { < 0.15 => 0, < 0.5 => 1, < 0.9 => 2, _ => 3 };
            for (int i = 0; i < fights; i++)
            {
                int time = _startTime + dice.Roll(id, $"time{i}", _config.ExistTime);
                double luck = 0.6 + 0.8 * dice.Roll(id, $"luck{i}");
                yield return new TitanBlow(id, time, (int)(strength * luck));
            }
        }
    }
}
