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
    private const char TextKeyMark = '\t';

    /// <summary>Names a thing in a letter. The player may read another language by the time he opens it.</summary>
    public static string MarkAsTextKey(string key) => TextKeyMark + key;

    /// <summary>What fills a place in a letter's words, as the player reads it now.</summary>
    public string LocalizeArgument(string part) => part.StartsWith(TextKeyMark) ? Localize(part[1..]) : part;

    /// <summary>Writes to the player; what the letter brings is his when he takes it out.</summary>
    /// <param name="arguments">What fills the places in its words: people and numbers as they are, things <see cref="MarkAsTextKey"/>.</param>
    public void SendMail(string kind, IEnumerable<IntInt> items, params string[] arguments) =>
        Save.Letters.Add(new Letter(NewId(), kind, arguments, [.. CombineItems(items)], Now));

    /// <summary>Sends what the player has earned and not taken, before it is forgotten.</summary>
    /// <param name="rewards">The cells that name it.</param>
    public void SendUnclaimedRewards(string kind, IEnumerable<string> rewards, params string[] arguments)
    {
        IntInt[] left = [.. rewards.SelectMany(cell => CityUtil.GetIntInt(cell))];
        if (left.Length > 0) SendMail(kind, left, arguments);
    }

    /// <summary>Each kind of thing once, with all that there is of it.</summary>
    public static IEnumerable<Item> CombineItems(IEnumerable<IntInt> items) => items.GroupBy(item => item.m_Key)
        .Select(same => new Item { configId = same.Key, count = same.Sum(item => item.m_Value) });
}
