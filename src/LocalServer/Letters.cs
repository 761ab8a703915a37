using Common;

namespace VelkGame.LocalServer;

/// <summary>A letter that waits for the player.</summary>
/// <param name="Kind">Which one: the name of its words.</param>
/// <param name="With">What fills the places in its words.</param>
public sealed record Letter(string Kind, string[] With, List<Item> Items, int Time);

public sealed partial class PlayerSave
{
    public List<Letter> Letters { get; set; } = [];
}

public sealed partial class GameSession
{
    /// <summary>Writes to the player; what the letter brings is his when he takes it out.</summary>
    public void Write(string kind, IEnumerable<IntInt> items, params string[] with) => Save.Letters.Add(
        new Letter(kind, with, [.. items.Select(item => new Item { configId = item.m_Key, count = item.m_Value })], Now));
}
