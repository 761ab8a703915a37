using System.Globalization;
using Common;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>Parses parameters for opening a screen, which are written as "key=value".</summary>
internal static class LookParameter
{
    /// <summary>
    /// Parses a parameter. The value can be a number, true, false, a value of one of the game's enums ("EMGetItemChannel.Hero"),
    /// a text, or one of these:
    /// "hero:2001", "soldier:104001101", "building:1", "item:1101": something that the player owns, by type.
    /// "plot:0": a free plot.
    /// "card:2001": the data of a hero or soldier that the player owns.
    /// "goods:1101", "gains:1101", "drawn:2001": any item, as in a shop, a reward or a lucky draw.
    /// "box:TEXT": a message box.
    /// "talk:1", "lesson:0": the tutorial's first dialogue of a type, or its first step with a type of target.
    /// </summary>
    public static (string, object?) Parse(string text)
    {
        string[] parts = text.Split('=', 2);
        string value = parts[^1];
        if (int.TryParse(value, CultureInfo.InvariantCulture, out int number)) return (parts[0], number);
        if (bool.TryParse(value, out bool truth)) return (parts[0], truth);
        if (value.Split(':') is ["box", var words]) return (parts[0], new PopUpPanelParams { Msg = words });
        if (value.Split(':') is [var what, var id] && int.TryParse(id, out int kind)) return (parts[0], FindObject(what, kind));
        return value.Split('.') is [var type, var entry]
            && (FindType(typeof(UIManager), type) ?? FindType(typeof(ConfigDataMgr), type)) is { IsEnum: true } names
            && Enum.TryParse(names, entry, out object? found)
            ? (parts[0], found)
            : (parts[0], value);

        static Type? FindType(Type knownType, string name) => knownType.Assembly.GetType("VelkGame." + name);
    }

    /// <summary>
    /// Finds or creates the object that the screens expect. For heroes and soldiers, most screens expect an ID.
    /// </summary>
    private static object? FindObject(string what, int kind)
    {
        PlayerContext player = PlayerContext.Instance;
        DevelopDataMgr owned = player.m_DevelopData;
        return what switch
        {
            "hero" => owned.GetHeroData().Values.FirstOrDefault(hero => hero.m_RoleID == kind)?.m_Uid,
            "soldier" => owned.GetSoldierData().Values.FirstOrDefault(soldier => soldier.m_SoldierID == kind)?.m_Uid,
            "building" => player.cityData.GetBuildingByType((EMBuildingType)kind),
            "item" => player.AllItems.Find(item => item.ConfigId == kind),
            "card" => owned.GetHeroData().Values.FirstOrDefault(hero => hero.m_RoleID == kind)
                ?? (object?)owned.GetSoldierData().Values.FirstOrDefault(soldier => soldier.m_SoldierID == kind),
            "plot" => player.cityData.GetFreeArea(),
            "goods" => ConfigDataMgr.Instance.GetItemListConfig(kind),
            "gains" => new List<Item> { CreateItem(kind) },
            "drawn" => LuckyTurnData.Create(CreateItem(kind)),
            "talk" => FindDialogue(kind),
            "lesson" => ConfigDataMgr.Instance.GuideForcedClickConfigs.Value?.Values
                .Where(step => step.TargetType == kind).Select(step => new GuideUIParam(step, null)).FirstOrDefault(),
            _ => null,
        };
    }

    private static DialogueUIParam? FindDialogue(int kind) => ConfigDataMgr.Instance.GuideTalkComposeConfigs.Value?.Values
        .Where(talk => talk.TalkType == kind).Select(talk => new DialogueUIParam(
            [.. talk.ComposeContent.Split('|').Select(line => int.Parse(line, CultureInfo.InvariantCulture))], null, true))
        .FirstOrDefault();

    private static Item CreateItem(int kind) => new() { configId = kind, count = 1 };
}
