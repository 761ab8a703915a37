using System.Globalization;

namespace VelkGame.LocalServer;

/// <summary>One of the named characters: a simulated player with a personality and sayings of their own.</summary>
/// <param name="Strength">Power relative to the real player.</param>
/// <param name="Sayings">Lines for the chat.</param>
public sealed record Character(
    string Name, string Clan, double Strength, LocalizedText About, IReadOnlyList<LocalizedText> Sayings);

/// <summary>Permanent data of a simulated player.</summary>
/// <param name="Joined">Unix time at which this player started to play.</param>
/// <param name="Pace">Speed of progress; 1 for a typical player.</param>
/// <param name="AllianceId">ID of the player's original alliance; 0 for none.</param>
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

    /// <param name="began">Unix time at which the real player started to play.</param>
    public Population(SeededDice dice, int began)
    {
        _dice = dice;
        Began = began;
        Alliances = [.. TextFile["alliances"].Select(CreateAlliance)];
        People = CreatePeople(ReadCharacters());
    }

    public int Began { get; }
    public IReadOnlyList<Person> People { get; }
    public IReadOnlyList<AllianceProfile> Alliances { get; }

    /// <summary>Reads the named characters. In the text file, each one is followed by lines with their sayings.</summary>
    private static List<Character> ReadCharacters()
    {
        List<Character> characters = [];
        List<LocalizedText> sayings = [];
        foreach (string[] line in TextFile["characters"])
        {
            bool isCharacter = line[0] == "who";
            if (isCharacter)
            {
                sayings = [];
                characters.Add(new Character(
                    Name: line[1],
                    Clan: line[2],
                    Strength: double.Parse(line[3], CultureInfo.InvariantCulture),
                    About: new LocalizedText(line[4], line[5]),
                    sayings));
            }
            else
            {
                sayings.Add(new LocalizedText(line[1], line[2]));
            }
        }
        return characters;
    }

    private AllianceProfile CreateAlliance(string[] line, int index) => new(
        FirstAllianceId + index,
        Name: line[0],
        Declaration: new LocalizedText(line[1], line[2]),
        FlagBackground: 1 + _dice.Roll(index, "ground", 10),
        FlagSymbol: 1 + _dice.Roll(index, "sign", 14));

    /// <summary>Creates all players. The first ones are the named characters.</summary>
    private Person[] CreatePeople(List<Character> characters)
    {
        var names = new NameMaker(TextFile, _dice, characters.Select(character => character.Name));
        Dictionary<int, int> allianceIds = AssignAlliances();
        var people = new Person[RegularPlayers + Dropouts];
        for (int i = 0; i < people.Length; i++)
        {
            Character? character = characters.ElementAtOrDefault(i);
            int clanIndex = character != null ? Array.IndexOf(Clans, character.Clan) : _dice.Roll(i, "clan", Clans.Length);
            people[i] = new Person(
                Id: FirstPlayerId + i,
                Name: character?.Name ?? names.CreateName(i),
                Clan: clanIndex + 1,
                Joined: Began - GetHeadStartInSeconds(i),
                Pace: GetProgressSpeed(i),
                AllianceId: allianceIds.GetValueOrDefault(i),
                character);
        }
        return people;
    }

    /// <summary>
    /// Returns how many seconds a simulated player started before the real player. The result is negative for a quarter of the
    /// simulated players, who join during the first half year.
    /// </summary>
    private int GetHeadStartInSeconds(int person)
    {
        const int maxHeadStart = 90 * Day, maxDelay = 180 * Day;
        double fraction = _dice.Roll(person, "joined");
        bool joinsLater = person >= CharactersAllianceSize && _dice.Roll(person, "late") < 0.25;
        if (joinsLater) return -(int)(maxDelay * fraction);

        // The third power makes short head starts more likely than long ones.
        return (int)(maxHeadStart * Math.Pow(fraction, 3));
    }

    /// <summary>Returns how fast somebody progresses compared with a typical player.</summary>
    private double GetProgressSpeed(int person)
    {
        double roll = _dice.Roll(person, "pace");
        bool hasQuit = person >= RegularPlayers;
        // Players who gave up on their first day hardly make any progress.
        if (hasQuit) return 0.001 * roll;

        // The sum of two random numbers makes an average pace more likely than a very slow or fast one.
        return 0.3 + 0.75 * (roll + _dice.Roll(person, "zeal"));
    }

    /// <summary>
    /// Assigns three quarters of the regular players to alliances. Members of an alliance have made similar progress.
    /// </summary>
    /// <returns>The IDs of the alliances, by the indexes of the players.</returns>
    private Dictionary<int, int> AssignAlliances()
    {
        Dictionary<int, int> allianceIds = [];
        // The first players are the named characters and a few others, who share an alliance.
        int charactersAllianceId = Alliances.First(alliance => alliance.Name == CharactersAlliance).Id;
        for (int i = 0; i < CharactersAllianceSize; i++) allianceIds[i] = charactersAllianceId;

        IEnumerable<int> joiningPlayers = Enumerable
            .Range(CharactersAllianceSize, RegularPlayers - CharactersAllianceSize)
            .Where(person => _dice.Roll(person, "alone") > 0.25)
            .OrderBy(GetApproximateProgress);
        Queue<int> waiting = new(joiningPlayers);

        const int minSize = 6, maxSize = 24;
        IEnumerable<AllianceProfile> otherAlliances = Alliances
            .Where(alliance => alliance.Id != charactersAllianceId)
            .OrderBy(alliance => _dice.Roll(alliance.Id, "order"));
        foreach (AllianceProfile alliance in otherAlliances)
        {
            int size = minSize + _dice.Roll(alliance.Id, "size", maxSize - minSize + 1);
            for (int i = 0; i < size && waiting.Count > 0; i++)
                allianceIds[waiting.Dequeue()] = alliance.Id;
        }
        return allianceIds;

        // Estimates a player's progress after 200 days. The random factor keeps the members of an alliance from being too
        // similar.
        double GetApproximateProgress(int person) =>
            GetProgressSpeed(person) * (GetHeadStartInSeconds(person) + 200 * Day) * (0.6 + 0.8 * _dice.Roll(person, "taste"));
    }
}
