using System.Globalization;
using Common;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>Parses parameters for opening a screen, which are written as "key=value".</summary>
internal static class LookParameter
{
    /// <summary>
    /// Parses a parameter. The value can be a number, true, false, an enum value such as "EMGetItemChannel.Hero", any other text,
    /// or one of these:
    /// "hero:2001", "soldier:104001101": the ID of a hero or soldier that the player owns.
    /// "card:2001": all data of a hero or soldier that the player owns.
    /// "building:1", "item:1101": a building or an item that the player owns.
    /// "plot:0": a free plot.
    /// "goods:1101": any item, as a shop offers it.
    /// "gains:1101": any item, as a reward.
    /// "drawn:2001": any item, as the result of a lucky draw.
    /// "box:TEXT": a message box with this text.
    /// "talk:1": the tutorial's first dialogue of this type.
    /// "lesson:0": the tutorial's first step with this type of target.
    /// </summary>
    public static (string Key, object? Value) Parse(string text)
    {
        string[] parts = text.Split('=', 2);
        return (parts[0], ParseValue(parts[^1]));
    }

    private static object? ParseValue(string text)
    {
        if (int.TryParse(text, CultureInfo.InvariantCulture, out int number)) return number;
        if (bool.TryParse(text, out bool flag)) return flag;

        if (text.Split(':') is [var kind, var argument])
        {
            if (kind == "box") return new PopUpPanelParams { Msg = argument };
            if (int.TryParse(argument, out int id)) return FindObject(kind, id);
        }
        return ParseEnum(text) ?? text;
    }

    private static object? ParseEnum(string text)
    {
        if (text.Split('.') is not [var typeName, var name]) return null;

        Type? type = typeof(UIManager).Assembly.GetType("VelkGame." + typeName)
            ?? typeof(ConfigDataMgr).Assembly.GetType("VelkGame." + typeName);
        if (type is not { IsEnum: true }) return null;

        return Enum.TryParse(type, name, out object? value) ? value : null;
    }

    /// <summary>Finds or creates the object that a value such as "building:1" describes.</summary>
    private static object? FindObject(string kind, int id)
    {
        PlayerContext player = PlayerContext.Instance;
        return kind switch
        {
            "hero" => FindHero(id)?.m_Uid,
            "soldier" => FindSoldier(id)?.m_Uid,
            "card" => FindHero(id) ?? (object?)FindSoldier(id),
            "building" => player.cityData.GetBuildingByType((EMBuildingType)id),
            "plot" => player.cityData.GetFreeArea(),
            "item" => player.AllItems.Find(item => item.ConfigId == id),
            "goods" => ConfigDataMgr.Instance.GetItemListConfig(id),
            "gains" => new List<Item> { CreateItem(id) },
            "drawn" => LuckyTurnData.Create(CreateItem(id)),
            "talk" => FindDialogue(id),
            "lesson" => FindTutorialStep(id),
            _ => null,
        };
    }

    private static HeroDevelopData? FindHero(int role) =>
        PlayerContext.Instance.m_DevelopData.GetHeroData().Values.FirstOrDefault(hero => hero.m_RoleID == role);

    private static SoldierDevelopData? FindSoldier(int type) =>
        PlayerContext.Instance.m_DevelopData.GetSoldierData().Values.FirstOrDefault(soldier => soldier.m_SoldierID == type);

    private static DialogueUIParam? FindDialogue(int type)
    {
        GuideTalkComposeConfig? dialogue =
            ConfigDataMgr.Instance.GuideTalkComposeConfigs.Value?.Values.FirstOrDefault(row => row.TalkType == type);
        if (dialogue == null) return null;

        string[] lines = dialogue.ComposeContent.Split('|');
        int[] lineIds = [.. lines.Select(line => int.Parse(line, CultureInfo.InvariantCulture))];
        return new DialogueUIParam(lineIds, m_CB: null, m_NotCloseSelf: true);
    }

    private static GuideUIParam? FindTutorialStep(int targetType)
    {
        GuideForcedClickConfig? step =
            ConfigDataMgr.Instance.GuideForcedClickConfigs.Value?.Values.FirstOrDefault(row => row.TargetType == targetType);
        return step == null ? null : new GuideUIParam(step, m_CB: null);
    }

    private static Item CreateItem(int id) => new() { configId = id, count = 1 };
}
