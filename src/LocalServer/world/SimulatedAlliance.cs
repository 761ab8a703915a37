using Common;

namespace VelkGame.LocalServer;

/// <summary>An alliance of simulated players at a certain time.</summary>
public sealed class SimulatedAlliance
{
    private const int FirstVeteranIndex = 3;
    private const int FirstRegularIndex = 9;

    private const int CupsCondition = 1, LevelCondition = 2;

    private readonly World _world;
    private readonly AllianceProfile _profile;
    private readonly Alliance? _settings;

    /// <param name="members">
    /// The members, longest-serving first. Their positions follow from this order, unless the player has changed them.
    /// </param>
    internal SimulatedAlliance(World world, AllianceProfile profile, IReadOnlyList<SimulatedPlayer> members, WorldSave save)
    {
        _world = world;
        _profile = profile;
        _settings = save.SetUps.GetValueOrDefault(profile.Id);
        for (int i = 0; i < members.Count; i++)
        {
            int defaultPosition = GetDefaultMemberRank(i);
            members[i].Alliance = this;
            members[i].AlliancePosition = save.Ranks.GetValueOrDefault(members[i].Id, defaultPosition);
        }
        Members = [.. members.OrderBy(member => member.AlliancePosition)];
        // If the player was the leader, the highest-ranking member takes over.
        Leader.AlliancePosition = AllianceMembers.Leader;
    }

    public int Id => _profile.Id;
    public string Name => _profile.Name;
    public LocalizedText Declaration => _profile.Declaration;

    /// <summary>IDs of the flag's background and symbol.</summary>
    public int FlagBackground => _settings?.flagBG ?? _profile.FlagBackground;
    public int FlagSymbol => _settings?.flagDP ?? _profile.FlagSymbol;

    /// <summary>The members, from the leader to the newest.</summary>
    public IReadOnlyList<SimulatedPlayer> Members { get; }
    public SimulatedPlayer Leader => Members[0];

    /// <param name="index">Index of a member, from the longest-serving to the newest.</param>
    private static int GetDefaultMemberRank(int index) => index switch
    {
        0 => AllianceMembers.Leader,
        < FirstVeteranIndex => AllianceMembers.Officer,
        < FirstRegularIndex => AllianceMembers.Veteran,
        _ => AllianceMembers.NewMember,
    };

    /// <summary>Creates the protocol's record of this alliance.</summary>
    /// <param name="language">Language of its texts.</param>
    public Alliance ToMessage(string language)
    {
        Alliance record = _settings != null ? ProtocolSerializer.Clone(_settings) : CreateDefaultSettings(language);
        record.adminName = Leader.Name;
        record.alliancePeople = Members.Count;
        record.allianceCup = Cups;
        TranslateUnchangedTexts(record, language);
        return record;
    }

    /// <summary>Creates the alliance's default settings, which apply until the player changes them.</summary>
    private Alliance CreateDefaultSettings(string language) => new()
    {
        allianceId = Id,
        allianceName = Name,
        allianceMessage = Declaration.In(language),
        allianceNotice = Declaration.In(language),
        flagBG = FlagBackground,
        flagDP = FlagSymbol,
        allianceflag = GetLanguageFlag(language),
        joinType = HasJoinConditions("members") ? ALLIANCE_JOIN_TYPE.PRIVATE_JOIN : ALLIANCE_JOIN_TYPE.PUBLIC_JOIN,
        joinCup = GetJoinConditionNumber(CupsCondition, Members.Average(member => member.Cups)),
        joinLevel = GetJoinConditionNumber(LevelCondition, Members.Average(member => member.Level)),
    };

    /// <summary>Translates an alliance's texts, unless the player has changed them.</summary>
    public void TranslateUnchangedTexts(Alliance record, string language)
    {
        // If the player hasn't changed them, both texts are the alliance's declaration, and the flag shows their language.
        bool isOriginal = record.allianceNotice == record.allianceMessage && (HasOriginalTextIn("en") || HasOriginalTextIn("de"));
        if (!isOriginal) return;

        string declaration = Declaration.In(language);
        record.allianceMessage = declaration;
        record.allianceNotice = declaration;
        record.allianceflag = GetLanguageFlag(language);

        bool HasOriginalTextIn(string original) =>
            record.allianceMessage == Declaration.In(original) && record.allianceflag == GetLanguageFlag(original);
    }

    private static int GetLanguageFlag(string language) => language.StartsWith("de") ? 2 : 1;

    public int Cups => field == 0 ? field = Members.Sum(member => member.Cups) : field;

    /// <summary>Whether players need to meet conditions to join. Alliances led by a named character accept everybody.</summary>
    private bool HasJoinConditions(string purpose) => Leader.Character == null && _world.Dice.Roll(Id, purpose) < 0.4;

    /// <summary>
    /// Returns the number of the strictest joining condition that requires at most half of the members' average. Number 1 means
    /// that there's no condition.
    /// </summary>
    private int GetJoinConditionNumber(int type, double average)
    {
        if (!HasJoinConditions(purpose: $"condition{type}")) return 1;

        ICollection<AllianceJoinConditionConfig> conditions =
            _world.Config.AllianceJoinConditionConfigs.Value![type]!.Values;
        return conditions.Last(condition => condition.Value <= average / 2).Sort;
    }
}
