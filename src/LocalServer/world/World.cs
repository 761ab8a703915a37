namespace VelkGame.LocalServer;

/// <summary>
/// The other players at a certain time: their strength, cups and alliances. All of it is calculated from a seed and the time.
/// Only the changes that the player has caused are saved.
/// </summary>
public sealed class World
{
    private const double Day = 86400;

    /// <summary>All simulated players except the named characters, sorted from least to most progress.</summary>
    private readonly SimulatedPlayer[] _playersByProgress;

    private readonly Dictionary<int, SimulatedPlayer> _playersById;
    private readonly Dictionary<int, SimulatedAlliance> _alliancesById;

    /// <param name="playersAllianceId">ID of the real player's alliance, or null if there's none.</param>
    internal World(
        ConfigDataMgr config, Population population, WorldSave save, int now, int playersPower, int? playersAllianceId)
    {
        Config = config;
        Now = now;
        PlayersPower = playersPower;
        Dice = new SeededDice(save.Seed);
        OwnerWithoutBonuses = new HeroOwner(config);

        Person[] joined = [.. population.People.Where(person => person.Joined <= now)];
        Person[] characters = [.. joined.Where(person => person.Character != null)];
        Person[] others = [.. joined.Where(person => person.Character == null)];

        _playersByProgress = [.. others.Select(CreateRegularPlayer).OrderBy(player => player.Progress)];
        Players = [.. _playersByProgress.Concat(characters.Select(CreateCharacter)).OrderByDescending(player => player.Cups)];
        _playersById = Players.ToDictionary(player => player.Id);

        // Sort the members of each alliance: named characters first, followed by the longest-serving players.
        ILookup<int, SimulatedPlayer> members = characters.Concat(others.OrderBy(person => person.Joined)).ToLookup(
            person => save.Homes.GetValueOrDefault(person.Id, person.AllianceId),
            person => _playersById[person.Id]);
        Alliances =
        [
            // In older saved games, a founded alliance can have the ID of another one. In that case, it replaces the other one.
            .. GetFoundedAlliances(save).Concat(population.Alliances).DistinctBy(alliance => alliance.Id)
                .Where(alliance => members.Contains(alliance.Id))
                .Select(alliance => new SimulatedAlliance(this, alliance, GetAllianceMembers(alliance.Id), save))
                .OrderByDescending(alliance => alliance.Cups),
        ];
        _alliancesById = Alliances.ToDictionary(alliance => alliance.Id);

        SimulatedPlayer CreateRegularPlayer(Person person) => CreatePlayer(person, (now - person.Joined) / Day * person.Pace);

        // Named characters keep pace with the player.
        SimulatedPlayer CreateCharacter(Person person) =>
            CreatePlayer(person, TypicalProgress.GetDayForPower(playersPower * person.Character!.Strength));

        SimulatedPlayer CreatePlayer(Person person, double progress)
        {
            int cups = GetSimulatedCups(person, progress) + save.CupsGained.GetValueOrDefault(person.Id);
            return new(this, person, progress, Math.Max(cups, 0));
        }

        // Players who joined because of the real player come last, so that they don't take the leader's place. If they have
        // filled the alliance, it has no room for members who start to play later.
        SimulatedPlayer[] GetAllianceMembers(int allianceId)
        {
            int seats = allianceId == playersAllianceId ? config.AllianceMemberTop - 1 : config.AllianceMemberTop;
            SimulatedPlayer[] newMembers = [.. members[allianceId].Where(HasMoved)];
            IEnumerable<SimulatedPlayer> originalMembers = members[allianceId].Where(member => !HasMoved(member));
            return [.. originalMembers.Take(seats - newMembers.Length), .. newMembers];
        }

        bool HasMoved(SimulatedPlayer player) => save.Homes.ContainsKey(player.Id);
    }

    /// <summary>All simulated players, sorted by cups in descending order.</summary>
    public IReadOnlyList<SimulatedPlayer> Players { get; }

    /// <summary>All alliances, sorted by their members' total cups in descending order.</summary>
    public IReadOnlyList<SimulatedAlliance> Alliances { get; }

    internal ConfigDataMgr Config { get; }
    internal int Now { get; }

    /// <summary>Power of the real player's strongest heroes, which the named characters keep pace with.</summary>
    internal int PlayersPower { get; }

    internal SeededDice Dice { get; }
    internal HeroOwner OwnerWithoutBonuses { get; }

    public SimulatedPlayer? Find(int userId) => _playersById.GetValueOrDefault(userId);

    public SimulatedAlliance? FindAlliance(int allianceId) => _alliancesById.GetValueOrDefault(allianceId);

    /// <summary>Returns the arena rank for a number of cups. The best rank is 1.</summary>
    public int GetRankForCups(int cups)
    {
        // Find the first player who doesn't have more cups, with a binary search.
        int low = 0, high = Players.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (Players[middle].Cups > cups) low = middle + 1;
            else high = middle;
        }
        return low + 1;
    }

    /// <summary>
    /// Returns a simulated player's arena rank, starting at 1. Players with the same number of cups get different ranks.
    /// </summary>
    public int GetUniqueRank(SimulatedPlayer player)
    {
        int rank = GetRankForCups(player.Cups);
        while (Players[rank - 1] != player) rank++;
        return rank;
    }

    /// <summary>
    /// Returns all simulated players, beginning with those whose power is close to the given value. The next stronger player and
    /// the next weaker one alternate, so the result isn't exactly sorted by how close their power is.
    /// </summary>
    public IEnumerable<SimulatedPlayer> GetPlayersNearPower(int power)
    {
        int index = FindPowerIndex(power);
        for (int distance = 0; distance < _playersByProgress.Length; distance++)
        {
            int stronger = index + distance;
            int weaker = index - distance;
            if (stronger < _playersByProgress.Length) yield return _playersByProgress[stronger];
            // At a distance of 0, both indexes refer to the same player.
            if (weaker >= 0 && distance > 0) yield return _playersByProgress[weaker];
        }
    }

    /// <summary>
    /// Returns the approximate index of the first player with at least this power. The players are sorted by progress.
    /// </summary>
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

    /// <summary>Returns the profiles of the alliances that the player has founded.</summary>
    private static IEnumerable<AllianceProfile> GetFoundedAlliances(WorldSave save) =>
        from alliance in save.FoundedBefore.Append(save.Founded).OfType<Common.Alliance>()
        let declaration = new LocalizedText(alliance.allianceMessage, alliance.allianceMessage)
        select new AllianceProfile(
            alliance.allianceId, alliance.allianceName, declaration, alliance.flagBG, alliance.flagDP);

    private int GetSimulatedCups(Person person, double progress)
    {
        int usual = TypicalProgress.GetArenaCups(progress);
        double form = 0.85 + 0.3 * Dice.Roll(person.Id, "skill") + 0.04 * Dice.Roll(person.Id, $"form{Now / (int)Day}");
        return (int)(usual * form);
    }
}
