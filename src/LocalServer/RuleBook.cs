using Common;

namespace VelkGame.LocalServer;

/// <summary>
/// What the server does for each kind of request. A domain registers its rules in <c>rules/&lt;Domain&gt;Rules.cs</c>;
/// a request without a rule gets an empty reply.
/// </summary>
public sealed class RuleBook
{
    private readonly Dictionary<Type, Func<GameSession, Record, Record>> _rules = [];
    private readonly List<(string Domain, Action<GameSession> Give)> _starts = [];

    /// <summary>The whole game: each domain has its line here.</summary>
    public static RuleBook OfAllDomains()
    {
        var rules = new RuleBook();
        LoginRules.Register(rules);
        ItemRules.Register(rules);
        QuickBuyRules.Register(rules);
        PlayerRules.Register(rules);
        VipRules.Register(rules);
        TeamRules.Register(rules);
        SoldierRules.Register(rules);
        HeroRules.Register(rules);
        HeroEquipmentRules.Register(rules);
        HeroSkillRules.Register(rules);
        HeroDraugRules.Register(rules);
        BattleRules.Register(rules);
        CityBuildingRules.Register(rules);
        CityWorkRules.Register(rules);
        CityResearchRules.Register(rules);
        CityMarketRules.Register(rules);
        return rules;
    }

    /// <summary>
    /// Adds the rule for one request. A reply whose result isn't RESULT_SUCCESS undoes whatever the rule changed,
    /// so a rule may pay first and find out later.
    /// </summary>
    public void On<TRequest, TReply>(Func<GameSession, TRequest, TReply> rule) where TRequest : Record where TReply : Record =>
        _rules.Add(typeof(TRequest), (game, request) => rule(game, (TRequest)request));

    /// <summary>What a player owns of a domain at first. A player from before the domain gets it at the next start.</summary>
    public void StartWith(string domain, Action<GameSession> give) => _starts.Add((domain, give));

    internal void Start(GameSession game)
    {
        foreach ((string domain, Action<GameSession> give) in _starts)
            if (game.Save.Started.Add(domain)) give(game);
    }

    internal Record Answer(GameSession game, Record request, Type replyType) =>
        _rules.GetValueOrDefault(request.GetType())?.Invoke(game, request) ?? Empty(replyType);

    /// <summary>
    /// The reply to a request without a rule. "None" is an honest answer to a question for lists; anything else wasn't done.
    /// </summary>
    internal static Record Empty(Type replyType)
    {
        var reply = (Record)Activator.CreateInstance(replyType)!;
        if (reply is not IReply told) return reply;
        IEnumerable<Field> content = RecordType.Of(replyType).Fields.Where(field => field.Name != nameof(IReply.result));
        told.result = content.Any() && content.All(field => field.IsList) ? RESULT.RESULT_SUCCESS : RESULT.RESULT_FAIL;
        return reply;
    }
}
