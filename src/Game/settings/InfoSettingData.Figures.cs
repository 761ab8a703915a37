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

    /// <summary>The player's standing in the arena.</summary>
    public List<InfoData> InfoList2 =>
    [
        new(Localize(Texts.ArenaLeague), VelkUtil.GetGradeName(Player.arenaData.Grade)),
        new(Localize(Texts.Cups), $"{User.Cup}", icon: true),
        new(Localize(Texts.BestCups), $"{User.Cup_history}", icon: true),
        new(Localize(Texts.Rank), Place(Player.arenaData.IsRanked ? Player.arenaData.GlobalRank : 0)),
        new(Localize(Texts.BestRank), Place(User.Rank_best)),
    ];

    /// <summary>Who has never fought there has no place.</summary>
    private static string Place(int rank) => rank > 0 ? $"{rank}" : "";
}
