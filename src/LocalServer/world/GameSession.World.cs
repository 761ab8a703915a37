namespace VelkGame.LocalServer;

/// <summary>What the player has changed in the world.</summary>
public sealed class WorldSave
{
    public int Seed { get; set; }

    /// <summary>Time at which the player started.</summary>
    public int Began { get; set; }

    /// <summary>The last day on which the player was in the game.</summary>
    public int LastDay { get; set; }

    /// <summary>Power of the player's strongest heroes before some of them became weaker.</summary>
    public int TopPower { get; set; }

    /// <summary>Cups that each of the other players has won from the player. It's negative if they have lost more.</summary>
    public Dictionary<int, int> CupsGained { get; set; } = [];

    /// <summary>New alliances of the other players who have changed alliances because of the player; 0 for none.</summary>
    public Dictionary<int, int> Homes { get; set; } = [];

    /// <summary>The last alliance that the player founded. It no longer exists if it has no members.</summary>
    public Common.Alliance? Founded { get; set; }

    /// <summary>Alliances that the player founded earlier.</summary>
    public List<Common.Alliance> FoundedBefore { get; set; } = [];

    /// <summary>Alliances whose settings the player has changed.</summary>
    public Dictionary<int, Common.Alliance> SetUps { get; set; } = [];

    /// <summary>Ranks of members in alliances that the player has left.</summary>
    public Dictionary<int, int> Ranks { get; set; } = [];

    /// <summary>Levels of the Titans in alliances that the player has left.</summary>
    public Dictionary<int, int> TitanLevels { get; set; } = [];

    /// <summary>
    /// Counts the changes that other players have to react to at once. They are updated when this number increases.
    /// </summary>
    public int Changes { get; set; }

    public void AddCups(int userId, int cups) => CupsGained[userId] = CupsGained.GetValueOrDefault(userId) + cups;

    /// <summary>Moves another player to an alliance, or out of one if the ID is 0.</summary>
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

// The simulated players, and the player's own power.
public sealed partial class GameSession
{
    /// <summary>Interval at which other players are updated, in seconds.</summary>
    private const int WorldUpdateSeconds = 600;

    /// <summary>
    /// Maximum absence in days. If the player was away for longer, or the computer's date was wrong, the world pauses in the
    /// meantime.
    /// </summary>
    private const int MaxDaysAway = 180;

    private Population? _population;
    private World? _world;

    /// <summary>The data that <see cref="_world"/> was created from. It changes when a refused request is undone.</summary>
    private (WorldSave?, int) _worldSource;

    /// <summary>
    /// Returns another player's rank in a ranking that includes the player, who comes before others with the same number of cups.
    /// </summary>
    public int RankOf(SimulatedPlayer player) => player.Rank + (Save.Arena.Cups >= player.Cups ? 1 : 0);

    /// <summary>The other players as they are now.</summary>
    public World World
    {
        get
        {
            // Don't let other players lose progress while the computer's clock is set back.
            int latestTime = Math.Max(Now, Save.World.LastDay * SecondsPerDay - TimeZone);
            int updateTime = latestTime / WorldUpdateSeconds * WorldUpdateSeconds;
            (WorldSave, int) source = (Save.World, Save.World.Changes);
            if (_world?.Now != updateTime || source != _worldSource)
                _world = WorldAt(updateTime);

            _worldSource = source;
            return _world;
        }
    }

    /// <summary>Total power of the player's five strongest heroes.</summary>
    public int Power => Save.Heroes.Select(hero => new HeroDevelopData(hero, HeroOwner).m_Power)
        .OrderDescending().Take(FormationData.SlotCount).Sum();

    /// <summary>
    /// Call this before heroes become weaker, so that friends who keep pace with the player don't become weaker, too.
    /// </summary>
    public void UpdateTopPower() => Save.World.TopPower = Math.Max(Power, Save.World.TopPower);

    /// <summary>The owner of the player's heroes, for calculations on the server.</summary>
    public HeroOwner HeroOwner => new SavedOwner(this);

    /// <summary>Returns the other players as they were at another time.</summary>
    public World WorldAt(int time)
    {
        if (_population?.Began != Save.World.Began)
            _population = new Population(new SeededDice(Save.World.Seed), Save.World.Began);
        return new World(Config, _population, Save.World, time, Math.Max(Power, Save.World.TopPower));
    }

    /// <summary>
    /// After a very long absence, shifts the world by that time, so that other players don't get too far ahead.
    /// </summary>
    internal void AdjustWorldToClock()
    {
        WorldSave world = Save.World;
        int daysAway = Today - world.LastDay;
        bool isNew = world.LastDay == 0;
        if (!isNew && Math.Abs(daysAway) > MaxDaysAway)
        {
            int secondsAway = daysAway * SecondsPerDay;
            world.Began += secondsAway;
            Save.Alliance.Joined += secondsAway;
            Save.Alliance.Watched += secondsAway;
            // Pretend that the player last played in the previous season. At the end of the real one, the other players hadn't
            // joined yet.
            if (Save.Arena.Season != 0) Save.Arena.Season = ArenaSeason.At(Now).Id - 1;
            world.LastDay = Today;
        }
        world.LastDay = Math.Max(world.LastDay, Today);
    }

    /// <summary>Research and bonds of the saved player.</summary>
    private sealed class SavedOwner(GameSession game) : HeroOwner(game.Config)
    {
        public override IEnumerable<IntIntFloat> Research =>
            from row in Config.CityBuildingAcademyConfigs.Value?.Values ?? []
            where row.Type == (int)EMResearchType.Military
            let level = Config.GetAcademyLevelupConfigByIdLv(row.ScienceID, CityResearchRules.GetLevel(game, row.ScienceID))
            let effect = CityUtil.GetEffectValueIntIntIntFloat(level)
            where effect != null
            select new IntIntFloat(effect.m_Key2, effect.m_Key3, effect.m_Value);

        public override int? GetStars(int roleId) =>
            game.Save.Heroes.Where(hero => hero.mHeroId == roleId).Max(hero => (int?)hero.starLevel);
    }
}
