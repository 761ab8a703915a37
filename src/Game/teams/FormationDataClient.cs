namespace VelkGame;

/// <summary>The client's half of <see cref="FormationData"/> and <see cref="FormationPreData"/>.</summary>
public static class FormationDataClient
{
    extension(FormationData team)
    {
        /// <summary>What the team's heroes are worth together.</summary>
        public int power => team.heroList.Sum(uid => Owned.GetHero(uid, out HeroDevelopData? hero) ? hero.m_Power : 0);

        /// <summary>The heroes who help the team from home.</summary>
        public List<HeroDevelopData> Helpers =>
            [.. team.helpHeroList.Select(uid => Owned.GetHero(uid, out HeroDevelopData? hero) ? hero : null).OfType<HeroDevelopData>()];

        /// <summary>The team's stance at the player's level of it.</summary>
        public FormationPreData? preData => PlayerContext.Instance.formationModel.GetFormationPreData(team.EmbattleID);
    }

    extension(FormationPreData stance)
    {
        /// <summary>Two lines that describe what the stance is good for.</summary>
        public string[] DescriptionLines => [.. Localize(stance.config.Describe).Split('|').Append("").Take(2)];
    }

    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;
}
