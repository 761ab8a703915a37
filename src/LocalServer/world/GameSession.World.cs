namespace VelkGame.LocalServer;

/// <summary>What the player did to the others.</summary>
public sealed class WorldSave
{
    public int Seed { get; set; }

    /// <summary>When the player came.</summary>
    public int Began { get; set; }

    /// <summary>The latest day on which the player was here.</summary>
    public int LastDay { get; set; }

    /// <summary>What the player's heroes were worth before he made some weaker.</summary>
    public int TopPower { get; set; }

    /// <summary>Cups that others won from the player, or lost.</summary>
    public Dictionary<int, int> CupsGained { get; set; } = [];

    /// <summary>Those who are in another alliance than they would be without the player; 0 for none.</summary>
    public Dictionary<int, int> Homes { get; set; } = [];

    /// <summary>The alliance that the player founded last. One without members is no more.</summary>
    public Common.Alliance? Founded { get; set; }

    /// <summary>Those that he founded before.</summary>
    public List<Common.Alliance> FoundedBefore { get; set; } = [];

    /// <summary>Alliances as the player set them up.</summary>
    public Dictionary<int, Common.Alliance> SetUps { get; set; } = [];

    /// <summary>The ranks of those whom the player left behind in an alliance.</summary>
    public Dictionary<int, int> Ranks { get; set; } = [];

    /// <summary>The levels of the Titans in alliances that the player left.</summary>
    public Dictionary<int, int> TitanLevels { get; set; } = [];

    /// <summary>Counts the changes that others must notice at once.</summary>
    public int Changes { get; set; }

    public void AddCups(int userId, int cups) => CupsGained[userId] = CupsGained.GetValueOrDefault(userId) + cups;

    /// <summary>Somebody goes to an alliance, or with 0 leaves his.</summary>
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

// The other players, and how strong this one is among them.
public sealed partial class GameSession
{
    /// <summary>Others are looked at anew after so many seconds.</summary>
    private const int WorldUpdateSeconds = 600;

    /// <summary>Others wait for who was away for more days, or whose computer showed a wrong date.</summary>
    private const int MaxDaysAway = 180;

    private Population? _population;
    private World? _world;

    /// <summary>What <see cref="_world"/> was made from. A refused request puts another record in its place.</summary>
    private (WorldSave?, int) _worldFrom;

    /// <summary>A neighbour's rank as the ranking has it, where the player stands, too: before those with as many cups.</summary>
    public int RankOf(SimulatedPlayer player) => player.Rank + (Save.Arena.Cups >= player.Cups ? 1 : 0);

    /// <summary>The other players as they are now.</summary>
    public World World
    {
        get
        {
            // Nobody gets younger while a computer's clock is set back.
            int moment = Math.Max(Now, Save.World.LastDay * SecondsPerDay - TimeZone) / WorldUpdateSeconds * WorldUpdateSeconds;
            (WorldSave, int) from = (Save.World, Save.World.Changes);
            if (_world?.Now != moment || from != _worldFrom) _world = WorldAt(moment);
            _worldFrom = from;
            return _world;
        }
    }

    /// <summary>What the player's five strongest heroes are worth together.</summary>
    public int Power => Save.Heroes.Select(hero => new HeroDevelopData(hero, HeroOwner).m_Power)
        .OrderDescending().Take(FormationData.Positions).Sum();

    /// <summary>Call it before heroes get weaker: friends who keep pace with the player don't.</summary>
    public void UpdateTopPower() => Save.World.TopPower = Math.Max(Power, Save.World.TopPower);

    /// <summary>For the player's own heroes, when the server works them out.</summary>
    public HeroOwner HeroOwner => new SavedOwner(this);

    /// <summary>The other players as they were at another time.</summary>
    public World WorldAt(int time)
    {
        if (_population?.Began != Save.World.Began)
            _population = new Population(new SeededDice(Save.World.Seed), Save.World.Began);
        return new World(Config, _population, Save.World, time, Math.Max(Power, Save.World.TopPower));
    }

    /// <summary>After a leap of the time the others are as far beside the player as before.</summary>
    internal void AdjustWorldToClock()
    {
        WorldSave world = Save.World;
        int passed = Today - world.LastDay;
        if (world.LastDay != 0 && Math.Abs(passed) > MaxDaysAway)
        {
            world.Began += passed * SecondsPerDay;
            Save.Alliance.Joined += passed * SecondsPerDay;
            Save.Alliance.Watched += passed * SecondsPerDay;
            // The season that has just ended: in his own one, so long ago, the others hadn't come yet.
            if (Save.Arena.Season != 0) Save.Arena.Season = ArenaSeason.At(Now).Id - 1;
            world.LastDay = Today;
        }
        world.LastDay = Math.Max(world.LastDay, Today);
    }

    /// <summary>What the saved player's research and heroes add to a hero.</summary>
    private sealed class SavedOwner(GameSession game) : HeroOwner(game.Config)
    {
        public override IEnumerable<IntIntFloat> Research =>
            from row in Config.CityBuildingAcademyConfigs.Value?.Values ?? []
            where row.Type == (int)EMResearchType.Military
            let level = Config.GetAcademyLevelupConfigByIdLv(row.ScienceID, CityResearchRules.LevelOf(game, row.ScienceID))
            let effect = CityUtil.GetEffectValueIntIntIntFloat(level)
            where effect != null
            select new IntIntFloat(effect.m_Key2, effect.m_Key3, effect.m_Value);

        public override int? GetStars(int roleId) =>
            game.Save.Heroes.Where(hero => hero.mHeroId == roleId).Max(hero => (int?)hero.starLevel);
    }
}
