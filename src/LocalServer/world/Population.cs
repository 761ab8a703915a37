using System.Globalization;

namespace VelkGame.LocalServer;

/// <summary>A simulated player with a name and a personality of their own.</summary>
/// <param name="Strength">Power relative to the real player.</param>
/// <param name="Sayings">Lines for the chat.</param>
public sealed record Character(
    string Name, string Clan, double Strength, LocalizedText About, IReadOnlyList<LocalizedText> Sayings);

/// <summary>Permanent data of a simulated player.</summary>
/// <param name="Joined">Time at which this player started.</param>
/// <param name="Pace">Speed of progress; 1 for a typical player.</param>
/// <param name="AllianceId">The original alliance; 0 for none.</param>
internal sealed record Person(int Id, string Name, int Clan, int Joined, double Pace, int AllianceId, Character? Character);

/// <summary>Permanent data of an alliance.</summary>
internal sealed record AllianceProfile(int Id, string Name, LocalizedText Declaration, int FlagBackground, int FlagSymbol);

/// <summary>All simulated players and their alliances, generated from a seed.</summary>
internal sealed class Population
{
    private const int RegularPlayers = 4000;

    /// <summary>Number of additional players who gave up on their first day. They are the first opponents in the arena.</summary>
    private const int Dropouts = 200;
    private const int FirstPlayerId = 200001;
    private const int FirstAllianceId = 1001;
    private const int Day = 86400;

    /// <summary>The alliance of the named characters and a few others.</summary>
    private const string CharactersAlliance = "Ravens";
    private const int CharactersAllianceSize = 20;

    private static readonly string[] Clans = ["wolf", "bear", "stag", "owl", "ship", "oak", "peak", "whale"];
    private static readonly WorldTextFile TextFile = new("people.txt");

    private readonly SeededDice _dice;

    /// <param name="began">Time at which the real player started.</param>
    public Population(SeededDice dice, int began)
    {
        _dice = dice;
        Began = began;
        Alliances =
        [
            .. TextFile["alliances"].Select((line, i) => new AllianceProfile(
                FirstAllianceId + i, line[0], new LocalizedText(line[1], line[2]),
                1 + dice.Roll(i, "ground", 10), 1 + dice.Roll(i, "sign", 14))),
        ];
        Character[] characters = [.. TextFile["characters"].Aggregate(new List<Character>(), Read)];
        var names = new NameMaker(TextFile, dice, characters.Select(character => character.Name));
        Dictionary<int, int> homes = AssignAlliances();
        People =
        [
            .. Enumerable.Range(0, RegularPlayers + Dropouts).Select(i => new Person(
                FirstPlayerId + i,
                i < characters.Length ? characters[i].Name : names.CreateName(i),
                i < characters.Length ? Array.IndexOf(Clans, characters[i].Clan) + 1 : 1 + dice.Roll(i, "clan", Clans.Length),
                began - GetHeadStart(i), GetPace(i), homes.GetValueOrDefault(i), characters.ElementAtOrDefault(i))),
        ];
    }

    public int Began { get; }
    public IReadOnlyList<Person> People { get; }
    public IReadOnlyList<AllianceProfile> Alliances { get; }

    /// <summary>Parses a line of the text file. Each character's line is followed by lines with their sayings.</summary>
    private static List<Character> Read(List<Character> characters, string[] line)
    {
        if (line[0] == "who")
        {
            double strength = double.Parse(line[3], CultureInfo.InvariantCulture);
            characters.Add(new Character(
                line[1], line[2], strength, new LocalizedText(line[4], line[5]), new List<LocalizedText>()));
        }
        else
        {
            ((List<LocalizedText>)characters[^1].Sayings).Add(new LocalizedText(line[1], line[2]));
        }
        return characters;
    }

    /// <summary>
    /// Returns how many seconds before the real player somebody started. It's negative for a quarter of them, who join during the
    /// first half year.
    /// </summary>
    private int GetHeadStart(int person) => person >= CharactersAllianceSize && _dice.Roll(person, "late") < 0.25
        ? (int)(-180 * Day * _dice.Roll(person, "joined"))
        : (int)(90 * Day * Math.Pow(_dice.Roll(person, "joined"), 3));

    /// <summary>Returns how fast somebody progresses compared with a typical player.</summary>
    private double GetPace(int person) => person >= RegularPlayers
        ? 0.001 * _dice.Roll(person, "pace")
        : 0.3 + 0.75 * (_dice.Roll(person, "pace") + _dice.Roll(person, "zeal"));

    /// <summary>
    /// Assigns three quarters of the regular players to alliances. Members of an alliance have made similar progress.
    /// </summary>
    private Dictionary<int, int> AssignAlliances()
    {
        Dictionary<int, int> homes = [];
        int club = Alliances.First(banner => banner.Name == CharactersAlliance).Id;
        for (int i = 0; i < CharactersAllianceSize; i++) homes[i] = club;

        IEnumerable<int> joiners = Enumerable.Range(CharactersAllianceSize, RegularPlayers - CharactersAllianceSize).Where(i => _dice.Roll(i, "alone") > 0.25)
            .OrderBy(i => GetPace(i) * (GetHeadStart(i) + 200 * Day) * (0.6 + 0.8 * _dice.Roll(i, "taste")));
        Queue<int> waiting = new(joiners);
        foreach (AllianceProfile banner in Alliances.Where(banner => banner.Id != club).OrderBy(banner => _dice.Roll(banner.Id, "order")))
            for (int room = 6 + _dice.Roll(banner.Id, "size", 19); room > 0 && waiting.TryDequeue(out int i); room--)
                homes[i] = banner.Id;
        return homes;
    }
}
