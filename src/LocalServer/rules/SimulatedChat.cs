using System.Text.RegularExpressions;
using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Simulates the conversation in a chat room. The messages depend only on the seed and the time, so returning players find the
/// same ones.
/// </summary>
/// <param name="speakers">The players who can talk in the room.</param>
internal sealed partial class SimulatedChat(GameSession game, int room, IReadOnlyCollection<SimulatedPlayer> speakers)
{
    /// <summary>Length of a time window, in seconds. In each window, there's at most one message and one answer to it.</summary>
    private const int WindowSeconds = 240;

    /// <summary>
    /// Probabilities that somebody writes in a time window, that a message is answered, that a named character writes it, and
    /// that it's a greeting.
    /// </summary>
    private const double MessageChance = 0.5, AnswerChance = 0.45, CharacterChance = 0.25, GreetingChance = 0.3;

    /// <summary>Minimum number of seconds between a message and its answer.</summary>
    private const int MinAnswerDelay = 15;

    public const int MaxAnswerDelay = 90;

    /// <summary>Number of speakers in a busy room. Rooms with fewer speakers have fewer messages.</summary>
    private const int BusyRoomSize = 10;

    private static readonly WorldTextFile texts = new("chat.txt");

    private static readonly string[] topics =
        ["won", "lost", "new hero", "asks for help", "thanks", "small talk", "small talk", "jokes"];

    private static readonly string[] allianceTopics = [.. topics, "titan hit", "titan hit"];

    private readonly SeededDice _dice = new(game.Save.World.Seed + GetConversationId(game, room));

    /// <summary>Returns the messages that are sent in a period of time.</summary>
    public IEnumerable<ChatMessageInfo> GetMessages(int after, int until)
    {
        // Start a little earlier, because an answer may be sent after its window has ended.
        int firstWindow = (after - MaxAnswerDelay) / WindowSeconds;
        int lastWindow = until / WindowSeconds;
        for (int window = firstWindow; window <= lastWindow; window++)
        {
            foreach (ChatMessageInfo message in GetMessagesInTimeWindow(window))
            {
                if (message.messageTime > after && message.messageTime <= until) yield return message;
            }
        }
    }

    /// <summary>Returns an answer to a message from the player, or null if nobody answers.</summary>
    public ChatMessageInfo? FindAnswer(ChatMessageInfo message)
    {
        // A player with the same name never answers, because that would look like a conversation with oneself.
        bool canAnswer = speakers.Any(player => player.Name != game.Save.User.nickname);
        bool isAnswered = canAnswer && _dice.Roll(message.messageId, "answered") <= AnswerChance;
        if (!isAnswered) return null;

        int window = message.messageTime / WindowSeconds;
        string topic = message.messageText.Contains('?') ? "asks for help" : "small talk";
        return CreateChatAnswer(window, topic, message.messageTime, game.Save.User.nickname);
    }

    /// <summary>Returns a number that's different for each room and each alliance, so that their messages differ.</summary>
    private static int GetConversationId(GameSession game, int room) =>
        room == ChatRules.AllianceRoom ? game.Save.Alliance.Own?.allianceId ?? room : room;

    /// <summary>Returns the message in a time window, if there is one, and the answer to it.</summary>
    private IEnumerable<ChatMessageInfo> GetMessagesInTimeWindow(int window)
    {
        double messageChance = MessageChance * Math.Min(speakers.Count, BusyRoomSize) / BusyRoomSize;
        if (_dice.Roll(window, "speaks") >= messageChance) yield break;

        int time = window * WindowSeconds + _dice.Roll(window, "when", WindowSeconds);
        IEnumerable<SimulatedPlayer> characters = speakers.Where(player => player.Character != null);
        bool isCharacter = _dice.Roll(window, "known") < CharacterChance && characters.Any();
        if (isCharacter)
        {
            yield return CreateCharacterMessage(window, time, characters);
            yield break;
        }

        SimulatedPlayer speaker = PickSpeaker(window, "who", speakers);
        string topic = PickChatTopic(window, time);
        yield return CreateChatMessage(speaker, GetChatLine(window, topic, speaker), time);

        bool isAnswered = speakers.Count > 1 && _dice.Roll(window, "answered") < AnswerChance;
        if (isAnswered) yield return CreateChatAnswer(window, topic, time, speaker.Name);
    }

    /// <summary>Creates a message in which one of the named characters says something typical.</summary>
    private ChatMessageInfo CreateCharacterMessage(int window, int time, IEnumerable<SimulatedPlayer> characters)
    {
        SimulatedPlayer speaker = PickSpeaker(window, "known", characters);
        LocalizedText saying = _dice.Pick(window, "saying", speaker.Character!.Sayings);
        return CreateChatMessage(speaker, FillPlaceholders(saying, window, speaker), time);
    }

    /// <param name="recipient">Name of the player whose message is answered.</param>
    private ChatMessageInfo CreateChatAnswer(int window, string topic, int time, string recipient)
    {
        SimulatedPlayer speaker = PickSpeaker(window, "answers", speakers.Where(player => player.Name != recipient));
        string text = GetChatLine(window, "answers to " + topic, speaker).Replace("{answered}", recipient);
        int delay = MinAnswerDelay + _dice.Roll(window, "hurry", MaxAnswerDelay - MinAnswerDelay);
        return CreateChatMessage(speaker, text, time + delay);
    }

    /// <summary>Picks a random topic. In the morning and evening, it can also be a greeting.</summary>
    private string PickChatTopic(int window, int time)
    {
        string? greeting = TimeUtils.GetDateTimeBySeconds(time).Hour switch
        {
            >= 6 and < 10 => "morning",
            >= 19 => "evening",
            _ => null,
        };
        if (greeting != null && _dice.Roll(window, "greets") < GreetingChance) return greeting;

        return _dice.Pick(window, "topic", room == ChatRules.AllianceRoom ? allianceTopics : topics);
    }

    /// <summary>
    /// Picks a player for a role in the conversation, such as answering. The result stays the same even if other players join
    /// later.
    /// </summary>
    private SimulatedPlayer PickSpeaker(int window, string role, IEnumerable<SimulatedPlayer> candidates)
    {
        return candidates.MaxBy(GetSpeakerPriority)!;

        double GetSpeakerPriority(SimulatedPlayer player)
        {
            bool hasJoined = player.Joined <= window * WindowSeconds;
            return hasJoined ? _dice.Roll(player.Id, $"{role}{window}") : -1;
        }
    }

    private string GetChatLine(int window, string topic, SimulatedPlayer speaker)
    {
        // Use the lines in order, so that none of them repeats soon. Each conversation begins with a different line.
        IReadOnlyList<string[]> lines = texts[topic];
        int firstLine = _dice.Roll(id: 0, topic, lines.Count);
        string[] line = lines[(window + firstLine) % lines.Count];
        return FillPlaceholders(new LocalizedText(line[0], line[1]), window, speaker);
    }

    private string FillPlaceholders(LocalizedText text, int window, SimulatedPlayer speaker)
    {
        return PlaceholderPattern().Replace(text.In(game.Language), GetReplacement);

        string GetReplacement(Match match) => GetPlaceholderText(match.Groups[1].Value, window, speaker) ?? match.Value;
    }

    /// <summary>Returns the text for a placeholder, or null if the placeholder is unknown.</summary>
    private string? GetPlaceholderText(string placeholder, int window, SimulatedPlayer speaker)
    {
        ConfigDataMgr config = game.Config;
        Hero hero = _dice.Pick(window, "hero", speaker.Heroes);
        return placeholder switch
        {
            "hero" => GetItemName(hero.mHeroId),
            "stars" => $"{hero.starLevel}",
            // Round the level, so that the message doesn't change while it's still shown.
            "level" => $"{Math.Max(speaker.Level / 10 * 10, 5)}",
            "damage" => $"{Titan.EstimateDamage(speaker.Power) / 1000 * 1000}",
            "player" => PickSpeaker(window, "other", speakers).Name,
            "building" => game.Localize(Pick(City.GetPossibleBuildings(config)).Name),
            "item" => GetItemName(Pick(config.EquipListConfigs.Value!.Keys)),
            "place" => game.Localize(Pick(GetEarlyDungeons()).Name),
            "monster" => GetItemName(Pick(config.SceneDungeonMonsterConfigs.Value!.Values).MonsterID),
            _ => null,
        };

        T Pick<T>(IEnumerable<T> items) => _dice.Pick(window, placeholder, [.. items]);
    }

    /// <summary>
    /// Returns the dungeons of the first two chapters. Chat messages only mention these, because every player knows them.
    /// </summary>
    private IEnumerable<NewSceneDungeonListConfig> GetEarlyDungeons() =>
        game.Config.NewSceneChapterListConfigs.Value!.Keys.Order().Take(2)
        .SelectMany(chapter => game.Config.NewSceneDungeonListConfigs.Value![chapter]!.Values);

    private string GetItemName(int itemId)
    {
        // An item's name can consist of several text keys, separated by vertical bars.
        string textKeys = game.Config.GetItemListConfig(itemId)?.Name ?? "";
        return string.Concat(textKeys.Split('|').Select(game.Localize));
    }

    private ChatMessageInfo CreateChatMessage(SimulatedPlayer speaker, string text, int time) => new()
    {
        messageId = game.Save.Chat.GetIdAt(time),
        messageText = text,
        messageTime = time,
        sender = AllianceMembers.GetMemberSummary(game, speaker),
    };

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex PlaceholderPattern();
}
