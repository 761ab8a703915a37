namespace VelkGame.LocalServer;

/// <summary>
/// The other players at a certain time: their strength, cups and alliances. It's calculated from a seed and the time. Only the
/// player's own influence is saved.
/// </summary>
public sealed class World
{
    private const double Day = 86400;

    /// <summary>Players who progress on their own, the weakest first.</summary>
    private readonly SimulatedPlayer[] _playersByProgress;

    private readonly Dictionary<int, SimulatedPlayer> _playersById;
    private readonly Dictionary<int, SimulatedAlliance> _alliancesById;

    internal World(ConfigDataMgr config, Population population, WorldSave save, int now, int playersPower)
    {
        Config = config;
        Now = now;
        Dice = new SeededDice(save.Seed);
        OwnerWithoutBonuses = new HeroOwner(config);

        ILookup<bool, Person> present = population.People.Where(person => person.Joined <= now)
            .ToLookup(person => person.Character != null);
        _playersByProgress =
        [
            .. present[false].Select(person => CreatePlayer((now - person.Joined) / Day * person.Pace, person))
                .OrderBy(player => player.Progress),
        ];
        // Named characters keep pace with the player.
        IEnumerable<SimulatedPlayer> known = present[true]
            .Select(person => CreatePlayer(TypicalProgress.GetDayForPower(playersPower * person.Character!.Strength), person));
        Players = [.. _playersByProgress.Concat(known).OrderByDescending(player => player.Cups)];
        _playersById = Players.ToDictionary(player => player.Id);

        ILookup<int, SimulatedPlayer> homes = present[true].Concat(present[false].OrderBy(person => person.Joined))
            .ToLookup(person => save.Homes.GetValueOrDefault(person.Id, person.AllianceId), person => _playersById[person.Id]);
        IEnumerable<AllianceProfile> banners = population.Alliances.Concat(
            save.FoundedBefore.Append(save.Founded).OfType<Common.Alliance>().Select(own => new AllianceProfile(
                own.allianceId, own.allianceName,
                new LocalizedText(own.allianceMessage, own.allianceMessage), own.flagBG, own.flagDP)));
        Alliances =
        [
            .. banners.Where(banner => homes.Contains(banner.Id))
                .Select(banner => new SimulatedAlliance(this, banner, [.. homes[banner.Id]], save))
                .OrderByDescending(alliance => alliance.Cups),
        ];
        _alliancesById = Alliances.ToDictionary(alliance => alliance.Id);

        SimulatedPlayer CreatePlayer(double progress, Person person) =>
            new(this, person, progress, Math.Max(GetCups(person, progress) + save.CupsGained.GetValueOrDefault(person.Id), 0));
    }

    /// <summary>All simulated players, by cups in descending order.</summary>
    public IReadOnlyList<SimulatedPlayer> Players { get; }

    /// <summary>All alliances, by the cups of their members in descending order.</summary>
    public IReadOnlyList<SimulatedAlliance> Alliances { get; }

    internal ConfigDataMgr Config { get; }
    internal int Now { get; }
    internal SeededDice Dice { get; }
    internal HeroOwner OwnerWithoutBonuses { get; }

    public SimulatedPlayer? Find(int userId) => _playersById.GetValueOrDefault(userId);

    public SimulatedAlliance? FindAlliance(int allianceId) => _alliancesById.GetValueOrDefault(allianceId);

    /// <summary>Returns the rank of a player with this many cups, from 1.</summary>
    public int RankOf(int cups)
    {
        int above = 0, below = Players.Count;
        while (above < below)
        {
            int middle = (above + below) / 2;
            if (Players[middle].Cups > cups) above = middle + 1;
            else below = middle;
        }
        return above + 1;
    }

    /// <summary>Returns a player's rank, from 1. Players with the same number of cups get different ranks.</summary>
    public int UniqueRankOf(SimulatedPlayer player)
    {
        int place = RankOf(player.Cups);
        while (Players[place - 1] != player) place++;
        return place;
    }

    /// <summary>Returns players by how close their team's power is to a value, the closest first.</summary>
    public IEnumerable<SimulatedPlayer> GetPlayersNearPower(int power)
    {
        int place = FindPowerIndex(power);
        for (int far = 0; far < _playersByProgress.Length; far++)
        {
            if (place + far < _playersByProgress.Length) yield return _playersByProgress[place + far];
            if (far > 0 && place - far >= 0) yield return _playersByProgress[place - far];
        }
    }

    /// <summary>Returns the approximate index of a power in the order of progress.</summary>
    private int FindPowerIndex(int power)
    {
        int low = 0, high = _playersByProgress.Length - 1;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (_playersByProgress[middle].Power < power) low = middle + 1;
            else high = middle;
        }
        return low;
    }

    private int GetCups(Person person, double progress)
    {
        int usual = TypicalProgress.Cups(progress);
        double form = 0.85 + 0.3 * Dice.Roll(person.Id, "skill") + 0.04 * Dice.Roll(person.Id, $"form{Now / (int)Day}");
        return (int)(usual * form);
    }
}
