namespace VelkGame.LocalServer;

/// <summary>
/// The other players as they are at a moment: how strong they are, how many cups they have, who belongs together. All of it
/// follows from a seed and the time; only what the one who plays did to them is kept.
/// </summary>
public sealed class World
{
    private const double Day = 86400;

    /// <summary>Those who grow by themselves, the weakest first.</summary>
    private readonly Neighbour[] _byProgress;

    private readonly Dictionary<int, Neighbour> _byId;
    private readonly Dictionary<int, WorldAlliance> _alliances;

    internal World(ConfigDataMgr config, Population population, WorldSave save, int now, int playersPower)
    {
        Config = config;
        Now = now;
        Dice = new Dice(save.Seed);
        Strangers = new HeroOwner(config);

        ILookup<bool, Person> present = population.People.Where(person => person.Joined <= now)
            .ToLookup(person => person.Character != null);
        _byProgress =
        [
            .. present[false].Select(person => At((now - person.Joined) / Day * person.Pace, person))
                .OrderBy(neighbour => neighbour.Progress),
        ];
        // Who is known by name keeps pace with the one who plays.
        IEnumerable<Neighbour> known = present[true]
            .Select(person => At(Growth.DayOf(playersPower * person.Character!.Strength), person));
        Neighbours = [.. _byProgress.Concat(known).OrderByDescending(neighbour => neighbour.Cups)];
        _byId = Neighbours.ToDictionary(neighbour => neighbour.Id);

        ILookup<int, Neighbour> homes = present[true].Concat(present[false].OrderBy(person => person.Joined))
            .ToLookup(person => save.Homes.GetValueOrDefault(person.Id, person.Home), person => _byId[person.Id]);
        IEnumerable<Banner> banners = population.Banners.Concat(
            save.FoundedBefore.Append(save.Founded).OfType<Common.Alliance>().Select(own => new Banner(
                own.allianceId, own.allianceName, new Words(own.allianceMessage, own.allianceMessage), own.flagBG, own.flagDP)));
        Alliances =
        [
            .. banners.Where(banner => homes.Contains(banner.Id))
                .Select(banner => new WorldAlliance(this, banner, [.. homes[banner.Id]], save))
                .OrderByDescending(alliance => alliance.Cups),
        ];
        _alliances = Alliances.ToDictionary(alliance => alliance.Id);

        Neighbour At(double progress, Person person) =>
            new(this, person, progress, Math.Max(Cups(person, progress) + save.CupsGained.GetValueOrDefault(person.Id), 0));
    }

    /// <summary>Everybody, by cups: the first of the ranking first.</summary>
    public IReadOnlyList<Neighbour> Neighbours { get; }

    /// <summary>All alliances, by the cups of their members.</summary>
    public IReadOnlyList<WorldAlliance> Alliances { get; }

    internal ConfigDataMgr Config { get; }
    internal int Now { get; }
    internal Dice Dice { get; }
    internal HeroOwner Strangers { get; }

    public Neighbour? Find(int userId) => _byId.GetValueOrDefault(userId);

    public WorldAlliance? FindAlliance(int allianceId) => _alliances.GetValueOrDefault(allianceId);

    /// <summary>The rank that somebody with so many cups has among the neighbours, from 1.</summary>
    public int RankOf(int cups)
    {
        int above = 0, below = Neighbours.Count;
        while (above < below)
        {
            int middle = (above + below) / 2;
            if (Neighbours[middle].Cups > cups) above = middle + 1;
            else below = middle;
        }
        return above + 1;
    }

    /// <summary>Where a neighbour stands among them, from 1; no two have the same place.</summary>
    public int PlaceOf(Neighbour neighbour)
    {
        int place = RankOf(neighbour.Cups);
        while (Neighbours[place - 1] != neighbour) place++;
        return place;
    }

    /// <summary>Those whose teams are about as strong as that, the nearest first.</summary>
    public IEnumerable<Neighbour> NearPower(int power)
    {
        int place = Place(power);
        for (int far = 0; far < _byProgress.Length; far++)
        {
            if (place + far < _byProgress.Length) yield return _byProgress[place + far];
            if (far > 0 && place - far >= 0) yield return _byProgress[place - far];
        }
    }

    /// <summary>Where in the order of progress a power belongs. Teams differ, so it is only about there.</summary>
    private int Place(int power)
    {
        int low = 0, high = _byProgress.Length - 1;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (_byProgress[middle].Power < power) low = middle + 1;
            else high = middle;
        }
        return low;
    }

    private int Cups(Person person, double progress)
    {
        int usual = Growth.Cups(progress);
        double form = 0.85 + 0.3 * Dice.Roll(person.Id, "skill") + 0.04 * Dice.Roll(person.Id, $"form{Now / (int)Day}");
        return (int)(usual * form);
    }
}
