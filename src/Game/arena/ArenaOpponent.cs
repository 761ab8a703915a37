using Common;
using Server;

namespace VelkGame;

/// <summary>Somebody whom the player can fight in the arena, with what a fight may bring.</summary>
public sealed class ArenaOpponent
{
    private readonly FormationData _team;

    /// <param name="isRevenge">He attacked the player, who pays him back.</param>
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

    /// <summary>His team, with their own attributes: what the player found out doesn't help them.</summary>
    public IReadOnlyList<HeroDevelopData> Heroes { get; }

    public int Power => Heroes.Sum(hero => hero.m_Power);

    /// <summary>The team as it goes into the fight.</summary>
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

    /// <summary>Takes over what a fight changed.</summary>
    internal void Take(GetPvpRewardReply reply)
    {
        GetPvpTargetReply now = ProtocolSerializer.Clone(Reply);
        (now.targetCup, now.targetRank) = (reply.targetCup, reply.targetRank);
        (now.showAddFood, now.showAddOre) = (reply.showAddFood, reply.showAddOre);
        (now.showWinCup, now.showLoseCup) = (reply.showWinCup, reply.showLoseCup);
        Reply = now;
    }
}
