using System.Text.RegularExpressions;
using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Simulates the conversation in a chat room. It depends only on the seed and the time, so returning players find the same
/// messages.
/// </summary>
/// <param name="speakers">The players who can talk in the room.</param>
internal sealed partial class ChatTalk(GameSession game, int room, IReadOnlyCollection<SimulatedPlayer> speakers)
{
    /// <summary>
    /// Length of a time window, in seconds. In each one, somebody may say something, and somebody else may answer.
    /// </summary>
    private const int Turn = 240;

    private const double Speaks = 0.5, Answers = 0.45, KnownByName = 0.25, Greets = 0.3;
    private const int QuickestAnswer = 15;

    public const int SlowestAnswer = 90;

    /// <summary>Number of speakers below which there are fewer messages.</summary>
    private const int Company = 10;

    private static readonly WorldTextFile book = new("chat.txt");

    private static readonly string[] topics =
        ["won", "lost", "new hero", "asks for help", "thanks", "small talk", "small talk", "jokes"];

    private static readonly string[] allianceTopics = [.. topics, "titan hit", "titan hit"];

    private readonly SeededDice _dice = new(game.Save.World.Seed + room);

    /// <summary>Returns the messages that were sent after one time and until another.</summary>
    public IEnumerable<ChatMessageInfo> Between(int after, int until)
    {
        for (int turn = (after - SlowestAnswer) / Turn; turn <= until / Turn; turn++)
            foreach (ChatMessageInfo line in LinesOf(turn))
                if (line.messageTime > after && line.messageTime <= until) yield return line;
    }

    /// <summary>Returns an answer to a message from the player, or null if nobody answers.</summary>
    public ChatMessageInfo? AnswerTo(ChatMessageInfo line)
    {
        if (speakers.Count == 0 || _dice.Roll(line.messageId, "answered") > Answers) return null;
        string topic = line.messageText.Contains('?') ? "asks for help" : "small talk";
        return Answer(line.messageTime / Turn, topic, line.messageTime, game.Save.User.nickname);
    }

    private IEnumerable<ChatMessageInfo> LinesOf(int turn)
    {
        if (_dice.Roll(turn, "speaks") >= Speaks * Math.Min(speakers.Count, Company) / Company) yield break;
        int time = turn * Turn + _dice.Roll(turn, "when", Turn);
        SimulatedPlayer speaker = Somebody(turn, "who");
        if (_dice.Roll(turn, "known") < KnownByName && speakers.Any(one => one.Character != null))
        {
            speaker = Somebody(turn, "known", speakers.Where(one => one.Character != null));
            yield return Line(speaker, Fill(_dice.Pick(turn, "saying", speaker.Character!.Sayings), turn, speaker), time);
            yield break;
        }
        string topic = TopicAt(turn, time);
        yield return Line(speaker, Say(turn, topic, speaker), time);
        if (speakers.Count > 1 && _dice.Roll(turn, "answered") < Answers)
            yield return Answer(turn, topic, time, speaker.Name);
    }

    private ChatMessageInfo Answer(int turn, string topic, int time, string answered)
    {
        SimulatedPlayer speaker = Somebody(turn, "answers", speakers.Where(one => one.Name != answered));
        string words = Say(turn, "answers to " + topic, speaker).Replace("{answered}", answered);
        return Line(speaker, words, time + QuickestAnswer + _dice.Roll(turn, "hurry", SlowestAnswer - QuickestAnswer));
    }

    private string TopicAt(int turn, int time)
    {
        int hour = TimeUtils.GetDateTimeBySeconds(time).Hour;
        string? greeting = hour is >= 6 and < 10 ? "morning" : hour is >= 19 and < 24 ? "evening" : null;
        if (greeting != null && _dice.Roll(turn, "greets") < Greets) return greeting;
        return _dice.Pick(turn, "topic", room == ChatRules.AllianceRoom ? allianceTopics : topics);
    }

    /// <summary>Picks a speaker for a role. The choice stays the same if others join later.</summary>
    private SimulatedPlayer Somebody(int turn, string role, IEnumerable<SimulatedPlayer>? among = null) =>
        (among ?? speakers).MaxBy(one => one.Joined <= turn * Turn ? _dice.Roll(one.Id, $"{role}{turn}") : -1)!;

    private string Say(int turn, string topic, SimulatedPlayer speaker)
    {
        // Use the lines in order, so that none of them repeats soon.
        IReadOnlyList<string[]> lines = book[topic];
        string[] line = lines[turn % lines.Count];
        return Fill(new LocalizedText(line[0], line[1]), turn, speaker);
    }

    private string Fill(LocalizedText words, int turn, SimulatedPlayer speaker) =>
        Place().Replace(words.In(game.Language), place => Find(place.Groups[1].Value, turn, speaker) ?? place.Value);

    /// <summary>Returns the text for a placeholder, or null if the placeholder is unknown.</summary>
    private string? Find(string place, int turn, SimulatedPlayer speaker)
    {
        ConfigDataMgr config = game.Config;
        Hero hero = _dice.Pick(turn, "hero", speaker.Heroes);
        return place switch
        {
            "hero" => NameOf(hero.mHeroId),
            "stars" => $"{hero.starLevel}",
            // Round it, so that the message doesn't change while it's still shown.
            "level" => $"{Math.Max(speaker.Level / 10 * 10, 5)}",
            "damage" => $"{Titan.EstimateDamage(speaker.Power) / 1000 * 1000}",
            "player" => Somebody(turn, "other").Name,
            "building" => game.Localize(_dice.Pick(turn, place, [.. config.CityBuildingBuildConfigs.Value!.Values]).Name),
            "item" => NameOf(_dice.Pick(turn, place, [.. config.EquipListConfigs.Value!.Keys])),
            "place" => game.Localize(_dice.Pick(turn, place, [.. KnownDungeons()]).Name),
            "monster" => NameOf(_dice.Pick(turn, place, [.. config.SceneDungeonMonsterConfigs.Value!.Values]).MonsterID),
            _ => null,
        };
    }

    /// <summary>Returns the dungeons of the first two chapters, which everybody knows.</summary>
    private IEnumerable<NewSceneDungeonListConfig> KnownDungeons() =>
        game.Config.NewSceneChapterListConfigs.Value!.Keys.Order().Take(2)
        .SelectMany(chapter => game.Config.NewSceneDungeonListConfigs.Value![chapter]!.Values);

    private string NameOf(int itemId) =>
        string.Concat((game.Config.GetItemListConfig(itemId)?.Name ?? "").Split('|').Select(game.Localize));

    private ChatMessageInfo Line(SimulatedPlayer speaker, string words, int time) => new()
    {
        messageId = game.Save.Chat.IdAt(time), messageText = words, messageTime = time,
        sender = AllianceMembers.Summarize(game, speaker),
    };

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Place();
}
