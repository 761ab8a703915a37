using System.Text.RegularExpressions;
using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// Simulates the conversation in a chat room. It depends only on the seed and the time, so returning players find the same
/// messages.
/// </summary>
/// <param name="speakers">The players who can talk in the room.</param>
internal sealed partial class SimulatedChat(GameSession game, int room, IReadOnlyCollection<SimulatedPlayer> speakers)
{
    /// <summary>
    /// Length of a time window, in seconds. In each one, somebody may say something, and somebody else may answer.
    /// </summary>
    private const int Window = 240;

    private const double MessageChance = 0.5, AnswerChance = 0.45, CharacterChance = 0.25, GreetingChance = 0.3;
    private const int MinAnswerDelay = 15;

    public const int MaxAnswerDelay = 90;

    /// <summary>Number of speakers below which there are fewer messages.</summary>
    private const int BusyRoomSize = 10;

    private static readonly WorldTextFile texts = new("chat.txt");

    private static readonly string[] topics =
        ["won", "lost", "new hero", "asks for help", "thanks", "small talk", "small talk", "jokes"];

    private static readonly string[] allianceTopics = [.. topics, "titan hit", "titan hit"];

    private readonly SeededDice _dice = new(game.Save.World.Seed + room);

    /// <summary>Returns the messages that were sent after one time and until another.</summary>
    public IEnumerable<ChatMessageInfo> GetMessages(int after, int until)
    {
        for (int turn = (after - MaxAnswerDelay) / Window; turn <= until / Window; turn++)
            foreach (ChatMessageInfo line in GetWindowMessages(turn))
                if (line.messageTime > after && line.messageTime <= until) yield return line;
    }

    /// <summary>Returns an answer to a message from the player, or null if nobody answers.</summary>
    public ChatMessageInfo? FindAnswer(ChatMessageInfo line)
    {
        if (speakers.Count == 0 || _dice.Roll(line.messageId, "answered") > AnswerChance) return null;
        string topic = line.messageText.Contains('?') ? "asks for help" : "small talk";
        return CreateAnswer(line.messageTime / Window, topic, line.messageTime, game.Save.User.nickname);
    }

    private IEnumerable<ChatMessageInfo> GetWindowMessages(int turn)
    {
        if (_dice.Roll(turn, "speaks") >= MessageChance * Math.Min(speakers.Count, BusyRoomSize) / BusyRoomSize) yield break;
        int time = turn * Window + _dice.Roll(turn, "when", Window);
        SimulatedPlayer speaker = PickSpeaker(turn, "who");
        if (_dice.Roll(turn, "known") < CharacterChance && speakers.Any(one => one.Character != null))
        {
            speaker = PickSpeaker(turn, "known", speakers.Where(one => one.Character != null));
            yield return CreateMessage(speaker, FillPlaceholders(_dice.Pick(turn, "saying", speaker.Character!.Sayings), turn, speaker), time);
            yield break;
        }
        string topic = PickTopic(turn, time);
        yield return CreateMessage(speaker, GetText(turn, topic, speaker), time);
        if (speakers.Count > 1 && _dice.Roll(turn, "answered") < AnswerChance)
            yield return CreateAnswer(turn, topic, time, speaker.Name);
    }

    private ChatMessageInfo CreateAnswer(int turn, string topic, int time, string answered)
    {
        SimulatedPlayer speaker = PickSpeaker(turn, "answers", speakers.Where(one => one.Name != answered));
        string words = GetText(turn, "answers to " + topic, speaker).Replace("{answered}", answered);
        return CreateMessage(speaker, words, time + MinAnswerDelay + _dice.Roll(turn, "hurry", MaxAnswerDelay - MinAnswerDelay));
    }

    private string PickTopic(int turn, int time)
    {
        int hour = TimeUtils.GetDateTimeBySeconds(time).Hour;
        string? greeting = hour is >= 6 and < 10 ? "morning" : hour is >= 19 and < 24 ? "evening" : null;
        if (greeting != null && _dice.Roll(turn, "greets") < GreetingChance) return greeting;
        return _dice.Pick(turn, "topic", room == ChatRules.AllianceRoom ? allianceTopics : topics);
    }

    /// <summary>Picks a speaker for a role. The choice stays the same if others join later.</summary>
    private SimulatedPlayer PickSpeaker(int turn, string role, IEnumerable<SimulatedPlayer>? among = null) =>
        (among ?? speakers).MaxBy(one => one.Joined <= turn * Window ? _dice.Roll(one.Id, $"{role}{turn}") : -1)!;

    private string GetText(int turn, string topic, SimulatedPlayer speaker)
    {
        // Use the lines in order, so that none of them repeats soon.
        IReadOnlyList<string[]> lines = texts[topic];
        string[] line = lines[turn % lines.Count];
        return FillPlaceholders(new LocalizedText(line[0], line[1]), turn, speaker);
    }

    private string FillPlaceholders(LocalizedText words, int turn, SimulatedPlayer speaker) =>
        PlaceholderPattern().Replace(words.In(game.Language), place => GetPlaceholderText(place.Groups[1].Value, turn, speaker) ?? place.Value);

    /// <summary>Returns the text for a placeholder, or null if the placeholder is unknown.</summary>
    private string? GetPlaceholderText(string place, int turn, SimulatedPlayer speaker)
    {
        ConfigDataMgr config = game.Config;
        Hero hero = _dice.Pick(turn, "hero", speaker.Heroes);
        return place switch
        {
            "hero" => GetItemName(hero.mHeroId),
            "stars" => $"{hero.starLevel}",
            // Round it, so that the message doesn't change while it's still shown.
            "level" => $"{Math.Max(speaker.Level / 10 * 10, 5)}",
            "damage" => $"{Titan.EstimateDamage(speaker.Power) / 1000 * 1000}",
            "player" => PickSpeaker(turn, "other").Name,
            "building" => game.Localize(_dice.Pick(turn, place, [.. config.CityBuildingBuildConfigs.Value!.Values]).Name),
            "item" => GetItemName(_dice.Pick(turn, place, [.. config.EquipListConfigs.Value!.Keys])),
            "place" => game.Localize(_dice.Pick(turn, place, [.. GetEarlyDungeons()]).Name),
            "monster" => GetItemName(_dice.Pick(turn, place, [.. config.SceneDungeonMonsterConfigs.Value!.Values]).MonsterID),
            _ => null,
        };
    }

    /// <summary>Returns the dungeons of the first two chapters, which everybody knows.</summary>
    private IEnumerable<NewSceneDungeonListConfig> GetEarlyDungeons() =>
        game.Config.NewSceneChapterListConfigs.Value!.Keys.Order().Take(2)
        .SelectMany(chapter => game.Config.NewSceneDungeonListConfigs.Value![chapter]!.Values);

    private string GetItemName(int itemId) =>
        string.Concat((game.Config.GetItemListConfig(itemId)?.Name ?? "").Split('|').Select(game.Localize));

    private ChatMessageInfo CreateMessage(SimulatedPlayer speaker, string words, int time) => new()
    {
        messageId = game.Save.Chat.GetIdAt(time), messageText = words, messageTime = time,
        sender = AllianceMembers.GetSummary(game, speaker),
    };

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex PlaceholderPattern();
}
