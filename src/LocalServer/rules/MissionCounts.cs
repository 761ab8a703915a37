using Common;

namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>
    /// How much of each kind the player has done since the first day. What the save shows by itself isn't counted.
    /// </summary>
    public Dictionary<MissionKind, int> Done { get; set; } = [];

    /// <summary>What was brought in of each resource.</summary>
    public Dictionary<CURRENCY_TYPE, int> Collected { get; set; } = [];
}

/// <summary>Counts what missions ask for, in one place.</summary>
internal static class MissionCounts
{
    public static void Register(RuleBook rules) => rules.Listen((game, happening) =>
    {
        if (happening.Deed == Deed.Collected)
        {
            var resource = (CURRENCY_TYPE)happening.Subject;
            game.Save.Collected[resource] = Sum(game.Save.Collected.GetValueOrDefault(resource), happening.Amount);
        }
        (MissionKind Kind, int Amount) counted = Read(game, happening);
        if (counted.Amount > 0)
            game.Save.Done[counted.Kind] = Sum(game.Save.Done.GetValueOrDefault(counted.Kind), counted.Amount);
        if (happening is { Deed: Deed.ArenaFought, Subject: 1 })
            game.Save.Done[MissionKind.ArenaWon] = game.Save.Done.GetValueOrDefault(MissionKind.ArenaWon) + 1;
    });

    /// <param name="which">The type of buildings, the resource or the chapter, where the kind asks for one.</param>
    public static int Of(GameSession game, MissionKind kind, int which)
    {
        PlayerSave save = game.Save;
        IEnumerable<Building> buildings = save.City.Buildings.Where(building => which == 0 || building.buildingId == which);
        return kind switch
        {
            MissionKind.BuildingLevel => buildings.Max(building => (int?)building.level) ?? 0,
            MissionKind.Buildings => buildings.Count(building => building.level > 0),
            MissionKind.NodesWon => save.Campaign.Values.Sum(dungeon => dungeon.Stars.Count),
            MissionKind.ChaptersDone => CampaignPath.Chapters(game.Config)
                .Where((_, place) => which == 0 || which == place + 1).Count(chapter => IsDone(game, chapter)),
            MissionKind.Stars => save.Campaign.Values.Sum(dungeon => dungeon.Stars.Sum()),
            MissionKind.Heroes => save.Heroes.Count,
            MissionKind.Collected => save.Collected.GetValueOrDefault((CURRENCY_TYPE)which),
            MissionKind.Draugs => save.Heroes.Sum(hero => hero.draugList.Count),
            MissionKind.TeamSize =>
                save.Teams.Select(FormationData.Create).Max(team => (int?)team.heroList.Count(hero => hero > 0)) ?? 0,
            MissionKind.PlayerLevel => save.User.level,
            MissionKind.TopHeroLevel => save.Heroes.Max(hero => (int?)TopLevel(game, hero)) ?? 0,
            MissionKind.TopHeroQuality => save.Heroes.Max(hero => (int?)hero.qualityLevel) ?? 0,
            MissionKind.TopHeroStar => save.Heroes.Max(hero => (int?)hero.starLevel) ?? 0,
            MissionKind.SecondsPlayed => save.SecondsPlayed,
            _ => save.Done.GetValueOrDefault(kind),
        };
    }

    /// <summary>The highest level that a hero has reached: with a new quality he begins anew.</summary>
    private static int TopLevel(GameSession game, Hero hero) =>
        hero.qualityLevel > 0 && game.Config.GetRoleListConfig4ID(hero.mHeroId) is { } role
            ? Math.Max(hero.level, game.Config.GetTopLevelByRatingQuality(role.Rating, hero.qualityLevel - 1))
            : hero.level;

    private static (MissionKind Kind, int Amount) Read(GameSession game, Happening happening) => happening.Deed switch
    {
        Deed.BuildingGrew => (MissionKind.BuildingsGrown, 1),
        Deed.HeroLevel => (MissionKind.HeroLevels, happening.Amount),
        Deed.HeroQuality => (MissionKind.HeroQualities, 1),
        Deed.HeroStar => (MissionKind.HeroStars, 1),
        Deed.HeroSkill => (MissionKind.SkillLevels, 1),
        Deed.Trained when game.Config.GetItemListConfig(happening.Subject)?.Type == (int)ItemBase.ItemType.Soldier =>
            (MissionKind.SoldiersTrained, happening.Amount),
        Deed.Trained => (MissionKind.HeroesCalled, happening.Amount),
        Deed.SoldierStar => (MissionKind.SoldierStars, 1),
        Deed.Drawn => (MissionKind.CardsDrawn, happening.Amount),
        Deed.Researched => (MissionKind.Researched, 1),
        Deed.Traded => (MissionKind.Traded, happening.Amount),
        Deed.SongHeard => (MissionKind.SongsHeard, 1),
        Deed.ArenaFought => (MissionKind.ArenaFought, 1),
        Deed.AllianceNews when (AllianceMessage)happening.Subject is AllianceMessage.Joined or AllianceMessage.Founded
            && happening.Amount == game.Save.User.userId && !game.Save.Done.ContainsKey(MissionKind.InAlliance) =>
            (MissionKind.InAlliance, 1),
        Deed.Helped => (MissionKind.Helped, happening.Amount),
        Deed.TitanFought => (MissionKind.TitanFought, 1),
        Deed.MissionDone when happening.Subject == (int)MissionType.Daily => (MissionKind.MissionsDone, 1),
        Deed.DailyWon => (MissionKind.TrialsWon, 1),
        Deed.Equipped => (MissionKind.ItemsWorn, 1),
        Deed.NodeWon => (MissionKind.BattlesWon, 1),
        Deed.Swept => (MissionKind.Swept, happening.Amount),
        Deed.SpedUp => (MissionKind.MinutesSaved, happening.Amount),
        _ => (default, 0),
    };

    private static bool IsDone(GameSession game, NewSceneChapterListConfig chapter) =>
        game.Config.NewSceneDungeonListConfigs.Value?[chapter.ChapterID]?.Keys
            .All(dungeon => game.NodesWon(dungeon) >= CampaignPath.Nodes(game.Config, dungeon).Count) == true;

    private static int Sum(int held, int more) => (int)Math.Min((long)held + more, int.MaxValue);
}
