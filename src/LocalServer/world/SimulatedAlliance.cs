using Common;

namespace VelkGame.LocalServer;

/// <summary>An alliance of neighbours as it is at a moment.</summary>
public sealed class SimulatedAlliance
{
    private const int Officers = 3;
    private const int Trusted = 9;

    private const int CupsCondition = 1, LevelCondition = 2;

    private readonly World _world;
    private readonly Banner _banner;
    private readonly Alliance? _settings;

    /// <param name="members">Those who have been there longest lead, unless the player saw to it that others do.</param>
    internal SimulatedAlliance(World world, Banner banner, IReadOnlyList<SimulatedPlayer> members, WorldSave save)
    {
        _world = world;
        _banner = banner;
        _settings = save.SetUps.GetValueOrDefault(banner.Id);
        for (int i = 0; i < members.Count; i++)
        {
            members[i].Alliance = this;
            int usual = i switch { 0 => 1, < Officers => 2, < Trusted => 3, _ => 4 };
            members[i].AlliancePosition = save.Ranks.GetValueOrDefault(members[i].Id, usual);
        }
        Members = [.. members.OrderBy(member => member.AlliancePosition)];
        // Where the player led, the first deputy does now.
        Leader.AlliancePosition = 1;
    }

    public int Id => _banner.Id;
    public string Name => _banner.Name;
    public LocalizedText Declaration => _banner.Declaration;

    /// <summary>The numbers of the flag's ground and sign.</summary>
    public int FlagBackground => _settings?.flagBG ?? _banner.Ground;
    public int FlagSymbol => _settings?.flagDP ?? _banner.Sign;

    /// <summary>The leader first, the newest last.</summary>
    public IReadOnlyList<SimulatedPlayer> Members { get; }
    public SimulatedPlayer Leader => Members[0];

    /// <summary>As it travels.</summary>
    /// <param name="language">In which it speaks.</param>
    public Alliance ToMessage(string language)
    {
        Alliance record = _settings != null ? ProtocolSerializer.Clone(_settings) : CreateDefault(language);
        (record.adminName, record.alliancePeople, record.allianceCup) = (Leader.Name, Members.Count, Cups);
        Translate(record, language);
        return record;
    }

    /// <summary>As the others set it up.</summary>
    private Alliance CreateDefault(string language) => new()
    {
        allianceId = Id, allianceName = Name, allianceMessage = Declaration.In(language),
        allianceNotice = Declaration.In(language),
        flagBG = FlagBackground, flagDP = FlagSymbol, allianceflag = GetLanguageFlag(language),
        joinType = HasConditions("members") ? ALLIANCE_JOIN_TYPE.PRIVATE_JOIN : ALLIANCE_JOIN_TYPE.PUBLIC_JOIN,
        joinCup = GetCondition(CupsCondition, Members.Average(member => member.Cups)),
        joinLevel = GetCondition(LevelCondition, Members.Average(member => member.Level)),
    };

    /// <summary>Lets a record speak another language, unless the player has changed what it says.</summary>
    public void Translate(Alliance record, string language)
    {
        string said = record.allianceMessage;
        string? spoken = Array.Find(
            ["en", "de"], known => said == Declaration.In(known) && record.allianceflag == GetLanguageFlag(known));
        if (spoken == null || record.allianceNotice != said) return;
        record.allianceMessage = record.allianceNotice = Declaration.In(language);
        record.allianceflag = GetLanguageFlag(language);
    }

    private static int GetLanguageFlag(string language) => language.StartsWith("de") ? 2 : 1;

    public int Cups => field == 0 ? field = Members.Sum(member => member.Cups) : field;

    /// <summary>Where everybody is known by name everybody is welcome.</summary>
    private bool HasConditions(string about) => Leader.Character == null && _world.Dice.Roll(Id, about) < 0.4;

    /// <summary>The choice that asks for about half of what the members have; the first one asks for nothing.</summary>
    private int GetCondition(int type, double average) => !HasConditions($"condition{type}") ? 1
        : _world.Config.AllianceJoinConditionConfigs.Value![type]!.Values.Last(row => row.Value <= average / 2).Sort;
}
