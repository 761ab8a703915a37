using Common;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>
    /// Progress toward each kind of mission. It's only saved here if it can't be derived from other saved data.
    /// </summary>
    public Dictionary<MissionKind, int> Done { get; set; } = [];

    /// <summary>Total amount that the player has collected of each resource.</summary>
    public Dictionary<CURRENCY_TYPE, int> Collected { get; set; } = [];
}

/// <summary>Tracks the progress of all missions.</summary>
internal static class MissionCounts
{
    /// <summary>Number of items that a hero has to wear for a promotion, which uses them up.</summary>
    private const int ItemsPerPromotion = 6;

    public static void Register(RuleBook rules) => rules.OnPlayerEvent(CountEventForMissions);

    private static void CountEventForMissions(GameSession game, PlayerEventData data)
    {
        // Jobs that end overnight are finished before the first request of the day. Reset the daily missions first, so that these
        // jobs count toward the new ones.
        bool isFinishedJob = data.Event is PlayerEvent.BuildingCompleted or PlayerEvent.Researched;
        if (isFinishedJob) MissionRules.ResetDailyMissionsOnNewDay(game);

        if (data.Event == PlayerEvent.ResourceCollected)
        {
            var resource = (CURRENCY_TYPE)data.Subject;
            int collected = game.Save.Collected.GetValueOrDefault(resource);
            game.Save.Collected[resource] = GameSession.AddWithoutOverflow(collected, data.Amount);
        }

        (MissionKind kind, int amount) = GetCountedMission(game, data);
        if (amount > 0) Add(kind, amount);

        // The subject of an arena fight is 1 if the player has won.
        bool isArenaWon = data is { Event: PlayerEvent.ArenaFought, Subject: 1 };
        if (isArenaWon) Add(MissionKind.ArenaWon, 1);

        void Add(MissionKind kind, int amount)
        {
            int count = GetMissionCount(game, kind, subject: 0);
            game.Save.Done[kind] = GameSession.AddWithoutOverflow(count, amount);
        }
    }

    /// <summary>Returns the player's progress toward a kind of mission.</summary>
    /// <param name="subject">The building type, resource or chapter that the mission is about; 0 for any.</param>
    public static int GetMissionCount(GameSession game, MissionKind kind, int subject)
    {
        PlayerSave save = game.Save;
        IEnumerable<Building> buildings = save.City.Buildings.Where(building => subject == 0 || building.buildingId == subject);
        return kind switch
        {
            MissionKind.BuildingLevel => GetHighest(buildings, building => building.level),
            MissionKind.Buildings => buildings.Count(building => building.level > 0),
            MissionKind.NodesWon => save.Campaign.Values.Sum(dungeon => dungeon.Stars.Count),
            MissionKind.ChaptersDone => CampaignRules.GetChapters(game.Config)
                .Where((_, index) => subject == 0 || subject == index + 1)
                .Count(chapter => IsChapterCompleted(game, chapter)),
            MissionKind.Stars => save.Campaign.Values.Sum(dungeon => dungeon.Stars.Sum()),
            MissionKind.Heroes => save.Heroes.Count,
            MissionKind.Collected => save.Collected.GetValueOrDefault((CURRENCY_TYPE)subject),
            // Older saved games didn't count calls, so begin with the draugs that the heroes already have.
            MissionKind.Draugs => Math.Max(save.Done.GetValueOrDefault(kind), save.Heroes.Sum(hero => hero.draugList.Count)),
            // Older saved games didn't count the equipment that "Raise Quality" adds, but each promotion has used up a full set.
            MissionKind.ItemsWorn => Math.Max(
                save.Done.GetValueOrDefault(kind), ItemsPerPromotion * save.Done.GetValueOrDefault(MissionKind.HeroQualities)),
            MissionKind.TeamSize => GetHighest(save.Teams, CountHeroes),
            MissionKind.PlayerLevel => save.User.level,
            MissionKind.TopHeroLevel => GetHighest(save.Heroes, hero => GetHighestLevelReached(game, hero)),
            MissionKind.TopHeroQuality => GetHighest(save.Heroes, hero => hero.qualityLevel),
            MissionKind.TopHeroStar => GetHighest(save.Heroes, hero => hero.starLevel),
            MissionKind.SecondsPlayed => save.SecondsPlayed,
            _ => save.Done.GetValueOrDefault(kind),
        };

        static int CountHeroes(Team team) => FormationData.Create(team).heroList.Count(hero => hero > 0);
    }

    /// <summary>Returns the highest value, or 0 if there are no items.</summary>
    private static int GetHighest<T>(IEnumerable<T> items, Func<T, int> getValue) =>
        items.Select(getValue).DefaultIfEmpty().Max();

    /// <summary>Returns the highest level that a hero has ever reached. Promotions reset the current level.</summary>
    private static int GetHighestLevelReached(GameSession game, Hero hero)
    {
        RoleListConfig? role = game.Config.GetRoleListConfig4ID(hero.mHeroId);
        if (role == null || hero.qualityLevel <= 0) return hero.level;

        int levelBeforePromotion = game.Config.GetTopLevelByRatingQuality(role.Rating, hero.qualityLevel - 1);
        return Math.Max(hero.level, levelBeforePromotion);
    }

    /// <summary>
    /// Returns the kind of mission that an event counts toward, and how much progress it adds. The amount is 0 if the event
    /// doesn't count toward any mission.
    /// </summary>
    private static (MissionKind Kind, int Amount) GetCountedMission(GameSession game, PlayerEventData data) => data.Event switch
    {
        PlayerEvent.BuildingCompleted => (MissionKind.BuildingsGrown, 1),
        PlayerEvent.HeroLeveledUp => (MissionKind.HeroLevels, data.Amount),
        PlayerEvent.HeroPromoted => (MissionKind.HeroQualities, 1),
        PlayerEvent.HeroStarAdded => (MissionKind.HeroStars, 1),
        PlayerEvent.HeroSkillUpgraded => (MissionKind.SkillLevels, 1),
        PlayerEvent.Trained when game.Config.GetItemListConfig(data.Subject)?.Type == (int)ItemBase.ItemType.Soldier =>
            (MissionKind.SoldiersTrained, data.Amount),
        PlayerEvent.Trained => (MissionKind.HeroesCalled, data.Amount),
        PlayerEvent.SoldierStarAdded => (MissionKind.SoldierStars, 1),
        PlayerEvent.CardsDrawn => (MissionKind.CardsDrawn, data.Amount),
        PlayerEvent.Researched => (MissionKind.Researched, 1),
        PlayerEvent.Traded => (MissionKind.Traded, data.Amount),
        PlayerEvent.SongHeard => (MissionKind.SongsHeard, 1),
        PlayerEvent.ArenaFought => (MissionKind.ArenaFought, 1),
        PlayerEvent.AllianceNews when IsJoiningFirstAlliance(game, data) => (MissionKind.InAlliance, 1),
        PlayerEvent.Helped => (MissionKind.Helped, data.Amount),
        PlayerEvent.TitanFought => (MissionKind.TitanFought, 1),
        PlayerEvent.MissionCompleted when data.Subject == (int)MissionType.Daily => (MissionKind.MissionsDone, 1),
        PlayerEvent.TrialWon => (MissionKind.TrialsWon, 1),
        PlayerEvent.DraugRinsed => (MissionKind.Draugs, 1),
        PlayerEvent.Equipped => (MissionKind.ItemsWorn, 1),
        PlayerEvent.NodeWon => (MissionKind.BattlesWon, 1),
        PlayerEvent.Swept => (MissionKind.Swept, data.Amount),
        PlayerEvent.SpedUp => (MissionKind.MinutesSaved, data.Amount),
        _ => (default, 0),
    };

    private static bool IsJoiningFirstAlliance(GameSession game, PlayerEventData data)
    {
        bool isJoining = (AllianceMessage)data.Subject is AllianceMessage.Joined or AllianceMessage.Founded;
        bool isPlayer = data.Amount == game.Save.User.userId;
        return isJoining && isPlayer && !game.Save.Done.ContainsKey(MissionKind.InAlliance);
    }

    private static bool IsChapterCompleted(GameSession game, NewSceneChapterListConfig chapter)
    {
        IEnumerable<int>? dungeons = game.Config.NewSceneDungeonListConfigs.Value?[chapter.ChapterID]?.Keys;
        return dungeons != null
            && dungeons.All(dungeon => game.GetNodesWon(dungeon) >= CampaignRules.GetNodes(game.Config, dungeon).Count);
    }
}
