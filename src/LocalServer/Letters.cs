using Common;

namespace VelkGame.LocalServer;

/// <summary>A letter to the player.</summary>
/// <param name="Kind">Which one: the name of its words.</param>
/// <param name="With">What fills the places in its words.</param>
/// <param name="Items">What it brings beside what letters of its kind always do.</param>
public sealed record Letter(int Id, string Kind, string[] With, List<Item> Items, int Time)
{
    public bool IsRead { get; set; }

    /// <summary>What it brought is taken out.</summary>
    public bool IsClaimed { get; set; }
}

public sealed partial class PlayerSave
{
    public List<Letter> Letters { get; set; } = [];
}

public sealed partial class GameSession
{
    /// <summary>Stands before a text's key among what fills a letter.</summary>
    private const char KeyMark = '\t';

    /// <summary>Names a thing in a letter. The player may read another language by the time he opens it.</summary>
    public static string Named(string key) => KeyMark + key;

    /// <summary>What fills a place in a letter's words, as the player reads it now.</summary>
    public string Filling(string part) => part.StartsWith(KeyMark) ? Text(part[1..]) : part;

    /// <summary>Writes to the player; what the letter brings is his when he takes it out.</summary>
    /// <param name="with">What fills the places in its words: people and numbers as they are, things <see cref="Named"/>.</param>
    public void Write(string kind, IEnumerable<IntInt> items, params string[] with) =>
        Save.Letters.Add(new Letter(NewId(), kind, with, [.. Together(items)], Now));

    /// <summary>Sends what the player has earned and not taken, before it is forgotten.</summary>
    /// <param name="rewards">The cells that name it.</param>
    public void SendLeft(string kind, IEnumerable<string> rewards, params string[] with)
    {
        IntInt[] left = [.. rewards.SelectMany(cell => CityUtil.GetIntInt(cell))];
        if (left.Length > 0) Write(kind, left, with);
    }

    /// <summary>Each kind of thing once, with all that there is of it.</summary>
    public static IEnumerable<Item> Together(IEnumerable<IntInt> items) => items.GroupBy(item => item.m_Key)
        .Select(same => new Item { configId = same.Key, count = same.Sum(item => item.m_Value) });
}
