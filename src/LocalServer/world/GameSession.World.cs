namespace VelkGame.LocalServer;

/// <summary>The seed of the simulated world, and everything that the player has changed in it.</summary>
public sealed class WorldSave
{
    public int Seed { get; set; }

    /// <summary>Unix time at which the player started to play. It's moved forward after a very long absence.</summary>
    public int Began { get; set; }

    /// <summary>The last day on which the player was in the game, counted like <see cref="GameSession.Today"/>.</summary>
    public int LastDay { get; set; }

    /// <summary>Power of the player's strongest heroes before some of them became weaker.</summary>
    public int TopPower { get; set; }

    /// <summary>
    /// Total number of cups that each of the other players has won from the player, by user ID. It's negative if the player has
    /// won more from them.
    /// </summary>
    public Dictionary<int, int> CupsGained { get; set; } = [];

    /// <summary>
    /// Alliance IDs of simulated players who have joined or left an alliance because of the real player, by user ID; 0 for those
    /// without an alliance.
    /// </summary>
    public Dictionary<int, int> Homes { get; set; } = [];

    /// <summary>The last alliance that the player founded. It no longer exists if it has no members.</summary>
    public Common.Alliance? Founded { get; set; }

    /// <summary>Alliances that the player founded before the one in <see cref="Founded"/>.</summary>
    public List<Common.Alliance> FoundedBefore { get; set; } = [];

    /// <summary>Alliances whose settings the player has changed.</summary>
    public Dictionary<int, Common.Alliance> SetUps { get; set; } = [];

    /// <summary>Ranks of members in alliances that the player has left, by user ID.</summary>
    public Dictionary<int, int> Ranks { get; set; } = [];

    /// <summary>Levels of the Titans in alliances that the player has left, by alliance ID.</summary>
    public Dictionary<int, int> TitanLevels { get; set; } = [];

    /// <summary>
    /// Number of changes that have to affect other players immediately. Whenever it increases, the other players are updated.
    /// </summary>
    public int Changes { get; set; }

    public void AddCups(int userId, int cups) => CupsGained[userId] = CupsGained.GetValueOrDefault(userId) + cups;

    /// <summary>Moves another player to the given alliance. If the ID is 0, the player leaves their current one.</summary>
    public void MoveToAlliance(int userId, int allianceId)
    {
        Homes[userId] = allianceId;
        Ranks.Remove(userId);
        Changes++;
    }
}

public sealed partial class PlayerSave
{
    public WorldSave World { get; set; } = new();
}

// Provides the simulated players, and calculates the player's own power.
public sealed partial class GameSession
{
    /// <summary>Interval at which other players are updated, in seconds.</summary>
    private const int WorldUpdateSeconds = 600;

    /// <summary>
    /// Maximum absence in days. If the player has been away for longer, or the computer's date was wrong, the other players don't
    /// make any progress during the absence.
    /// </summary>
    private const int MaxDaysAway = 180;

    private Population? _population;
    private World? _world;

    /// <summary>
    /// The saved data that <see cref="_world"/> was created from, and its number of changes at that time. Undoing a refused
    /// request replaces the saved data.
    /// </summary>
    private (WorldSave?, int) _worldSource;

    /// <summary>
    /// Returns another player's rank in a ranking that includes the real player, or 0 if the other player has too few cups. If
    /// both have the same number of cups, the real player comes first.
    /// </summary>
    public int GetArenaRank(SimulatedPlayer player)
    {
        if (!ArenaRanks.HasEnoughCups(player.Cups)) return 0;
        return player.Rank + (Save.Arena.Cups >= player.Cups ? 1 : 0);
    }

    /// <summary>The other players as they are now.</summary>
    public World World
    {
        get
        {
            // Don't let other players lose progress while the computer's clock is set back.
            int latestTime = Math.Max(Now, Save.World.LastDay * SecondsPerDay - TimeZone);
            int updateTime = latestTime / WorldUpdateSeconds * WorldUpdateSeconds;
            (WorldSave, int) source = (Save.World, Save.World.Changes);
            // Reuse the world as long as neither the time nor the saved data has changed.
            if (_world?.Now != updateTime || source != _worldSource)
                _world = GetWorldAt(updateTime);

            _worldSource = source;
            return _world;
        }
    }

    /// <summary>Updates the other players immediately, so that they react to something that the player has changed.</summary>
    internal void InvalidateWorld() => Save.World.Changes++;

    /// <summary>Total power of the player's five strongest heroes.</summary>
    public int Power => Save.Heroes.Select(hero => new HeroDevelopData(hero, HeroOwner).m_Power)
        .OrderDescending().Take(FormationData.SlotCount).Sum();

    /// <summary>
    /// Saves the power of the player's heroes. Call this before heroes become weaker, so that the named characters who keep pace
    /// with the player don't become weaker, too.
    /// </summary>
    public void UpdateTopPower() => Save.World.TopPower = Math.Max(Power, Save.World.TopPower);

    /// <summary>The player's research and heroes, which affect the attributes of each hero.</summary>
    public HeroOwner HeroOwner => new SavedOwner(this);

    /// <summary>Returns the other players as they are at the given time.</summary>
    /// <param name="playersPower">Power of the real player's strongest heroes at that time; null for their current power.</param>
    public World GetWorldAt(int time, int? playersPower = null)
    {
        if (_population?.Began != Save.World.Began)
            _population = new Population(new SeededDice(Save.World.Seed), Save.World.Began);
        int power = playersPower ?? Math.Max(Power, Save.World.TopPower);
        return new World(Config, _population, Save.World, time, power, Save.Alliance.Own?.allianceId);
    }

    /// <summary>
    /// After a very long absence, moves the start of the world forward by the length of the absence, so that other players don't
    /// get too far ahead.
    /// </summary>
    internal void AdjustWorldToClock()
    {
        WorldSave world = Save.World;
        bool isNew = world.LastDay == 0;
        int daysAway = Today - world.LastDay;
        bool wasAwayTooLong = !isNew && Math.Abs(daysAway) > MaxDaysAway;
        if (wasAwayTooLong)
        {
            MoveWorldStart(daysAway * SecondsPerDay);
            world.LastDay = Today;
        }
        else
        {
            // The computer's clock may have been set back a little.
            world.LastDay = Math.Max(world.LastDay, Today);
        }
    }

    private void MoveWorldStart(int seconds)
    {
        Save.World.Began += seconds;
        Save.Alliance.Joined += seconds;
        Save.Alliance.Watched += seconds;
        // Otherwise, mail that was sent while the date was wrong would expire as soon as the date is corrected.
        Save.Letters = [.. Save.Letters.Select(mail => mail with { Time = mail.Time + seconds })];
        // The start of the world has moved, so there may not have been any other players in the season in which the player last
        // played. Pretend that it was the previous season.
        if (Save.Arena.Season != 0) Save.Arena.Season = ArenaSeason.At(Now).Id - 1;
    }

    /// <summary>The owner of the player's heroes, with the research and bonds from the saved game.</summary>
    private sealed class SavedOwner(GameSession game) : HeroOwner(game.Config)
    {
        public override IEnumerable<IntIntFloat> Research =>
            from row in Config.CityBuildingAcademyConfigs.Value?.Values ?? []
            where row.Type == (int)EMResearchType.Military
            let level = Config.GetAcademyLevelupConfigByIdLv(
                row.ScienceID, CityResearchRules.GetTechnologyLevel(game, row.ScienceID))
            let effect = CityUtil.GetEffectValueIntIntIntFloat(level)
            where effect != null
            select new IntIntFloat(effect.m_Key2, effect.m_Key3, effect.m_Value);

        public override int? GetHeroStars(int roleId) =>
            game.Save.Heroes.Where(hero => hero.mHeroId == roleId).Max(hero => (int?)hero.starLevel);
    }
}
