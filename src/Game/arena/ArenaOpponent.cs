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
        Heroes = [.. reply.targetDefHeroList.Select(hero => new HeroDevelopData(hero, HeroOwner.WithoutBonuses))];
    }

    public GetPvpTargetReply Reply { get; }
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
            // The opponent's stance always has the lowest level.
            FormationModel teams = PlayerContext.Instance.formationModel;
            FormationPreData? stance = teams.preFormationList.GetValueOrDefault(_team.EmbattleID)?[0];

            var fighters = new List<FighterData>();
            for (int i = 0; i < Heroes.Count; i++)
            {
                HeroDevelopData hero = Heroes[i];
                int teamPosition = _team.GetIndexByHeroId(hero.m_Uid);
                bool isInTeam = teamPosition >= 0;
                int position = isInTeam ? teamPosition : i;
                fighters.Add(ConfigDataMgr.Instance.Fighters.CreateFromHero(hero, position, stance));
            }
            return fighters;
        }
    }

    /// <summary>Updates the opponent's cups, rank and stakes after a fight.</summary>
    internal void UpdateFrom(GetPvpRewardReply reply)
    {
        Reply.targetCup = reply.targetCup;
        Reply.targetRank = reply.targetRank;
        Reply.showAddFood = reply.showAddFood;
        Reply.showAddOre = reply.showAddOre;
        Reply.showWinCup = reply.showWinCup;
        Reply.showLoseCup = reply.showLoseCup;
    }
}
