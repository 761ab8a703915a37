/*
 * Fills a drop-down with the fighters of a RoleModel and prints the selected one's numbers as
 * text. Show takes a snapshot of the fighters, and ConsoleResult looks them up by the drop-down's
 * index, so labels and _fighters must keep the same order.
 */
using System.Globalization;
using System.Text;
using VelkGame;

namespace UIPrefab;

/// <summary>Shows the properties and buffs of a selected fighter, for developers.</summary>
public partial class UI_ActorPropTips
{
    private const int PropertiesPerLine = 3;

    private Role[] _fighters = [];

    internal void Show(RoleModel roles)
    {
        // Dead monsters stay in the list and are labeled as dead, but dead heroes are left out.
        _fighters = [.. roles.monsters, .. roles.heros.Where(hero => !hero.isDie)];
        m_dropDown.Items = [.. _fighters.Select(GetDropDownLabel)];
        m_dropDown.ItemSelected.Set(() => ConsoleResult(m_dropDown.SelectedIndex));
        m_dropDown.SelectedIndex = 0;
        ConsoleResult(0);
        Visible = true;
    }

    private static string GetDropDownLabel(Role role)
    {
        FighterData data = role.data;
        if (role is MonsterData)
        {
            string side = role.isDie ? "敌方已死亡" : "敌方";
            return $"GM:{side}:{data.Uid}:{role.key}:站位{data.Stance}";
        }

        string name = ConfigDataMgr.Instance.GetConfigName4ItemId(data.RoleId);
        return $"GM:我方:{data.Uid}:{name}:{role.key}:站位{data.Stance}";
    }

    /// <summary>Lists the properties and buffs of a fighter.</summary>
    private void ConsoleResult(int index)
    {
        // Also covers an empty list, for which Show still passes 0; the previous text then
        // remains.
        if (index < 0 || index >= _fighters.Length) return;

        Role role = _fighters[index];
        var text = new StringBuilder();
        for (int type = 1; type < FighterData.PropertyCount; type++)
        {
            string amount = role.GetPropValue((FightPropertyType)type).ToString(CultureInfo.InvariantCulture);
            text.Append($"{type}: {amount}          ");
            // Breaks the line after types 3, 6, 9 and so on.
            if (type % PropertiesPerLine == 0) text.Append('\n');
        }

        foreach (BuffBase buff in role.buffs)
            text.Append($"id:{buff.m_config.BuffID}-bout:{buff.bout}-value:{buff.GetFunctionValue()}\n");
        m_text.PlainText = $"{text}";
    }
}
