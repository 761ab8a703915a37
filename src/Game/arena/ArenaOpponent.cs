using Common;
using Server;

namespace VelkGame;

/// <summary>An arena opponent, with their team and what's at stake in the fight.</summary>
public sealed class ArenaOpponent
{
    private readonly FormationData _team;

    /// <param name="isRevenge">Whether the player is taking revenge for an attack.</param>
    public ArenaOpponent(GetPvpTargetReply reply, bool isRevenge)
    {
        Reply = reply;
        IsRevenge = isRevenge;
        _team = FormationData.Create(reply.team ?? new());
        Heroes = [.. reply.targetDefHeroList.Select(hero => new HeroDevelopData(hero, HeroOwner.Stranger))];
    }

    public GetPvpTargetReply Reply { get; private set; }
    public bool IsRevenge { get; }
    public UserSummary User => Reply.targetInfo ?? new();

    /// <summary>The opponent's heroes, without the bonuses from the player's research.</summary>
    public IReadOnlyList<HeroDevelopData> Heroes { get; }

    public int Power => Heroes.Sum(hero => hero.m_Power);

    /// <summary>The opponent's heroes as fighters, with positions and formation bonuses.</summary>
    public IReadOnlyList<FighterData> Fighters
    {
        get
        {
            FormationModel teams = PlayerContext.Instance.formationModel;
            FormationPreData? stance = teams.preFormationList.GetValueOrDefault(_team.EmbattleID)?[0];
            return
            [
                .. Heroes.Select((hero, i) => (hero, Place: _team.GetIndexByHeroId(hero.m_Uid) is >= 0 and var place ? place : i))
                    .Select(stand => ConfigDataMgr.Instance.Fighters.FromHero(stand.hero, stand.Place, stance)),
            ];
        }
    }

    /// <summary>Updates the opponent's cups, rank and stakes after a fight.</summary>
    internal void UpdateFrom(GetPvpRewardReply reply)
    {
        GetPvpTargetReply now = ProtocolSerializer.Clone(Reply);
        (now.targetCup, now.targetRank) = (reply.targetCup, reply.targetRank);
        (now.showAddFood, now.showAddOre) = (reply.showAddFood, reply.showAddOre);
        (now.showWinCup, now.showLoseCup) = (reply.showWinCup, reply.showLoseCup);
        Reply = now;
    }
}
