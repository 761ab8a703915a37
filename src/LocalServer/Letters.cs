using Common;

namespace VelkGame.LocalServer;

/// <summary>Mail to the player.</summary>
/// <param name="Kind">Name of the mail's texts, such as "welcome".</param>
/// <param name="With">Values for the placeholders in the texts.</param>
/// <param name="Items">
/// The attached items. If there are none, the mail contains the items that the tables list for its kind.
/// </param>
public sealed record Letter(int Id, string Kind, string[] With, List<Item> Items, int Time)
{
    public bool IsRead { get; set; }

    /// <summary>Whether the player has claimed the attached items.</summary>
    public bool IsClaimed { get; set; }
}

public sealed partial class PlayerSave
{
    public List<Letter> Letters { get; set; } = [];
}

public sealed partial class GameSession
{
    /// <summary>If a placeholder's value begins with this character, the rest of it is the key of a text to translate.</summary>
    private const char TextKeyMark = '\t';

    /// <summary>
    /// Marks a value for <see cref="SendMail"/> as the key of a text. The text is only translated when the player reads the mail,
    /// because the language may have changed by then.
    /// </summary>
    public static string MarkAsTextKey(string key) => TextKeyMark + key;

    /// <summary>Returns the value of a placeholder in the player's language.</summary>
    public string LocalizeArgument(string part) => part.StartsWith(TextKeyMark) ? Localize(part[1..]) : part;

    /// <summary>Sends the player mail with items to claim.</summary>
    /// <param name="arguments">
    /// Values for the placeholders in the mail's texts. Use <see cref="MarkAsTextKey"/> for anything that has to be translated.
    /// </param>
    public void SendMail(string kind, IEnumerable<IntInt> items, params string[] arguments) =>
        Save.Letters.Add(new Letter(NewId(), kind, arguments, [.. CombineItems(items)], Now));

    /// <summary>Sends the player mail with rewards that were earned but not claimed, so that they aren't lost.</summary>
    /// <param name="rewards">Table cells that contain the rewards.</param>
    public void SendUnclaimedRewards(string kind, IEnumerable<string> rewards, params string[] arguments)
    {
        IntInt[] items = [.. rewards.SelectMany(cell => CityUtil.GetIntInt(cell))];
        if (items.Length > 0) SendMail(kind, items, arguments);
    }

    /// <summary>Combines items of the same kind.</summary>
    public static IEnumerable<Item> CombineItems(IEnumerable<IntInt> items) => items.GroupBy(item => item.m_Key)
        .Select(same => new Item { configId = same.Key, count = same.Sum(item => item.m_Value) });
}
