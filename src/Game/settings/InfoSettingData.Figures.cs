namespace VelkGame;

/// <summary>A line on the player's profile page.</summary>
/// <param name="icon">Whether to show a cup icon with the value.</param>
public sealed record InfoData(string key, string value, bool icon = false);

/// <summary>A type of push notification.</summary>
public sealed record PushData(int PushID, MessagePushConfig Cfg)
{
    public bool Switch { get; set; } = true;
}

// The values on the profile page.
public sealed partial class InfoSettingData
{
    private static PlayerContext Player => PlayerContext.Instance;

    public List<PushData> PushList =>
        field ??= [.. (Config.MessagePushConfigs.Value?.Values ?? []).Select(row => new PushData(row.PushID, row))];

    public List<InfoData> InfoList =>
    [
        new(Localize(Texts.PlayerId), $"{User.UserID}"),
        new(Localize(Texts.CastleLevel), $"{Player.cityData.m_MainCastleData?.m_Level ?? 1}"),
        new(Localize(Texts.Heroes), $"{Player.m_DevelopData.GetHeroCount()}"),
        new(Localize(Texts.DefensePower), $"{Player.formationModel.GetDefFormationData()?.power ?? 0}"),
        new(
            Localize(Texts.Alliance),
            Player.AllianceModuleData.MyAllianceInfoData.alliance?.allianceName ?? Localize(Texts.None)),
    ];

    /// <summary>The player's arena results.</summary>
    public List<InfoData> InfoList2 =>
    [
        new(Localize(Texts.ArenaLeague), VelkUtil.GetGradeName(Player.arenaData.Grade)),
        new(Localize(Texts.Cups), $"{User.Cup}", icon: true),
        new(Localize(Texts.BestCups), $"{User.Cup_history}", icon: true),
        new(Localize(Texts.Rank), FormatRank(Player.arenaData.IsRanked ? Player.arenaData.GlobalRank : 0)),
        new(Localize(Texts.BestRank), FormatRank(User.Rank_best)),
    ];

    /// <summary>Returns the rank as text, or an empty string if the player isn't ranked.</summary>
    private static string FormatRank(int rank) => rank > 0 ? $"{rank}" : "";
}
