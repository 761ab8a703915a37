using Common;

namespace VelkGame.LocalServer;

/// <summary>Saved data of a Titan.</summary>
public sealed class TitanSave
{
    /// <summary>Day on which the Titan appeared.</summary>
    public int Day { get; set; }

    public int Level { get; set; } = 1;
    public int Dungeon { get; set; }
    public int MaxHp { get; set; }

    /// <summary>Typical damage of the other members in one fight. The player's fights are in <see cref="Blows"/>.</summary>
    public Dictionary<int, int> Strength { get; set; } = [];

    public List<TitanBlow> Blows { get; set; } = [];

    /// <summary>
    /// Whether the Titan's end has been processed, or the player has already fought another alliance's Titan on that day.
    /// </summary>
    public bool IsOver { get; set; }
}

/// <summary>Damage that somebody did to the Titan in one fight.</summary>
public sealed record TitanBlow(int UserId, int Time, int Damage);

/// <summary>
/// The Titan that an alliance fights on one day. All members fight the same Titan. The seed determines when the others do, so
/// they also fight while the game is closed.
/// </summary>
internal sealed class Titan
{
    public const int TopLevel = 5;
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
        foreach (TitanBlow blow in save.Blows.Concat(SimulateMemberAttacks()).Where(blow => blow.Time <= game.Now).OrderBy(blow => blow.Time))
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
    public bool IsActive => !IsDead && !Save.IsOver && _game.Now < _startTime + _config.ExistTime;

    /// <summary>Seconds until the Titan leaves.</summary>
    public int SecondsLeft => Math.Max(_startTime + _config.ExistTime - _game.Now, 0);
    public int SecondsToNextTitan => Math.Max(_startTime + _config.ShowTime - _game.Now, 0) + 2;

    public int LastAttackerId { get; }

    /// <summary>Total damage of each player.</summary>
    public Dictionary<int, int> Damage { get; } = [];

    /// <summary>
    /// Creates a Titan. The members fight it one and a half times on average. That's enough for the first ones, but the strongest
    /// can only be defeated if everybody joins in.
    /// </summary>
    public static TitanSave CreateTitan(GameSession game, int level)
    {
        AllianceBossInfoConfig row = game.Config.AllianceBossInfoConfigs.Value![level]!;
        List<int> dungeons = CityUtil.GetInt(row.DungeonList);
        var save = new TitanSave
        {
            Day = game.Today, Level = level, Dungeon = dungeons[game.Today % dungeons.Count],
            Strength = AllianceMembers.Others(game).ToDictionary(member => member.Id, member => EstimateDamage(member.Power)),
            IsOver = game.GetDailyCount(DailyFightsKey) > 0,
        };
        double fights = 1.05 + 0.15 * level;
        save.MaxHp = (int)(fights * (save.Strength.Values.Sum() + EstimateDamage(game.Power)));
        return save;
    }

    /// <summary>Returns the ranking of the members by damage.</summary>
    public List<AllianceTitanRank> GetRanking()
    {
        Dictionary<int, AllianceMember> members = AllianceMembers.All(_game).ToDictionary(member => member.userId);
        return
        [
            .. Damage.Where(entry => members.ContainsKey(entry.Key)).OrderByDescending(entry => entry.Value)
                .Select((entry, i) => new AllianceTitanRank
                {
                    allianceMember = members[entry.Key], attackDamage = entry.Value, rankNumber = i + 1,
                }),
        ];
    }

    /// <summary>Returns the typical damage of a team in one fight, as measured in automatic fights.</summary>
    public static int EstimateDamage(int power) => (int)(0.11 * Math.Pow(power, 1.31));

    private IEnumerable<TitanBlow> SimulateMemberAttacks()
    {
        var dice = new SeededDice(_game.Save.World.Seed + Save.Day);
        foreach ((int id, int strength) in Save.Strength)
        {
            int fights = dice.Roll(id, "fights") switch { < 0.15 => 0, < 0.5 => 1, < 0.9 => 2, _ => 3 };
            for (int i = 0; i < fights; i++)
                yield return new TitanBlow(
                    id, _startTime + dice.Roll(id, $"time{i}", _config.ExistTime),
                    (int)(strength * (0.6 + 0.8 * dice.Roll(id, $"luck{i}"))));
        }
    }
}
