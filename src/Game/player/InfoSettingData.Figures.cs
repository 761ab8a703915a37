namespace VelkGame;

/// <summary>One figure of the player's profile page.</summary>
/// <param name="icon">The figure stands beside a cup.</param>
public sealed record InfoData(string key, string value, bool icon = false);

/// <summary>A kind of message that the game may send to the player's machine.</summary>
public sealed record PushData(int PushID, MessagePushConfig Cfg)
{
    public bool Switch { get; set; } = true;
}

// What the profile page shows.
public sealed partial class InfoSettingData
{
    public List<PushData> PushList =>
        field ??= [.. (Config.MessagePushConfigs.Value?.Values ?? []).Select(row => new PushData(row.PushID, row))];

    public List<InfoData> InfoList =>
    [
        new(Text("PrefabText103"), $"{User.UserID}"),
        new(Text("PrefabText104"), $"{PlayerContext.Instance.cityData.m_MainCastleData?.m_Level ?? 1}"),
        new(Text("PrefabText105"), $"{PlayerContext.Instance.m_DevelopData.GetHeroCount()}"),
        new(Text("PrefabText106"), $"{PlayerContext.Instance.formationModel.GetDefFormationData()?.power ?? 0}"),
        new(Text("PrefabText107"), User.AllianceName ?? Text("PrefabText634")),
    ];

    /// <summary>The player's standing in the arena.</summary>
    public List<InfoData> InfoList2 =>
    [
        new(Text("PrefabText109"), VelkUtil.GetGradeName(User.ArenaGrade)),
        new(Text("PrefabText110"), $"{User.Cup}", icon: true),
        new(Text("PrefabText111"), $"{User.Cup_history}", icon: true),
        new(Text("PrefabText112"), $"{User.Rank}"),
        new(Text("PrefabText113"), $"{User.Rank_best}"),
    ];

    private static string Text(string key) => LocalizationManager.Instance.GetString(key);
}
