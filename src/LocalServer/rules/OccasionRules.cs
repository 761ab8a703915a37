/*
 * Turns the player's progress and the calendar into mail. Register adds handlers for three
 * triggers to the rule book: a new player, passing time and player events. The event handler picks
 * the mail by kind of event and leaves invitations, alliance news and finished chapters to helpers
 * that make further checks. Festival and chapter mail is recorded in the player's save, so that a
 * repeated trigger doesn't send it again, while the other mail relies on its event alone.
 */
namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>The last festival for which the player got mail.</summary>
    public string LastFestival { get; set; } = "";

    /// <summary>Completed chapters for which the player got mail.</summary>
    public HashSet<int> PaintedChapters { get; set; } = [];
}

/// <summary>Sends the player mail on special occasions, such as festivals.</summary>
internal static class OccasionRules
{
    private const int LevelsPerMail = 5;
    private const int OldGrimMailLevel = 12;
    private const int LongAbsenceDays = 7;
    /// <summary>
    /// The first day counts, so a festival that starts on the 20th can send its mail up to and
    /// including the 24th.
    /// </summary>
    private const int FestivalDays = 5;

    /// <summary>
    /// The kind is both the mail's key and part of the name saved in LastFestival. The periods must
    /// not overlap, because the save remembers a single festival, nor run past the end of the year,
    /// because the start is computed in the current year.
    /// </summary>
    private static readonly (string Kind, int Month, int Day)[] Festivals =
        [("festival-spring", 3, 20), ("festival-midsummer", 6, 21), ("festival-harvest", 9, 22), ("festival-winter", 12, 21)];

    public static void Register(RuleBook rules)
    {
        rules.OnNewPlayer("letters", game => game.SendMail("welcome", [], game.Save.User.nickname), step: 2);
        rules.OnTimePassed(SendFestivalMail);
        rules.OnPlayerEvent(SendMailForEvent);
    }

    /// <summary>
    /// Sends mail about some events. <see cref="PlayerEvent"/> describes what their subjects and amounts mean.
    /// </summary>
    private static void SendMailForEvent(GameSession game, PlayerEventData data)
    {
        switch (data.Event)
        {
            case PlayerEvent.DailyLogin when data.Subject >= LongAbsenceDays:
                game.SendMail("welcome-back", [], game.Save.User.nickname);
                break;
            case PlayerEvent.PlayerLeveledUp:
                int playerLevel = data.Amount;
                // Level 10 gets this mail because 10 % 5 is 0, while level 12 gets only the one
                // below.
                if (playerLevel % LevelsPerMail == 0) game.SendMail("player-level", [], $"{playerLevel}");
                if (playerLevel == OldGrimMailLevel) game.SendMail("old-grim", []);
                break;
            case PlayerEvent.BuildingCompleted when data.Subject == (int)EMBuildingType.MainCastle:
                int castleLevel = data.Amount;
                int levelForAllianceHall = game.Config.GetBuildingUnlockLevelByID((int)EMBuildingType.AllianceHall);
                // Testing for the exact level keeps later castle upgrades from sending the
                // invitation again.
                if (castleLevel == levelForAllianceHall) SendAllianceInvitation(game);
                break;
            case PlayerEvent.NodeWon:
                SendChapterMail(game, dungeonId: data.Subject, node: data.Amount);
                break;
            // News whose amount is another user's ID matches no case and sends nothing.
            case PlayerEvent.AllianceNews when data.Amount == game.Save.User.userId:
                SendAllianceMail(game, (AllianceMessage)data.Subject);
                break;
        }
    }

    private static void SendFestivalMail(GameSession game)
    {
        DateTime today = TimeUtils.GetDateTimeBySeconds(game.Now).Date;
        foreach ((string kind, int month, int day) in Festivals)
        {
            // Both dates are at midnight, so the difference is in whole days: -1 on the day before
            // the start, 0 on the first day and 4 on the last that qualifies.
            int daysSinceStart = (today - new DateTime(today.Year, month, day)).Days;
            if (daysSinceStart is < 0 or >= FestivalDays) continue;

            // The year makes the same festival count as a new one when it returns.
            string festival = $"{kind} {today.Year}";
            if (game.Save.LastFestival == festival) continue;

            game.Save.LastFestival = festival;
            game.SendMail(kind, []);
        }
    }

    /// <summary>Invites the player to an alliance when the Alliance Hall has been unlocked.</summary>
    private static void SendAllianceInvitation(GameSession game)
    {
        if (game.Save.Alliance.Own != null) return;

        SimulatedAlliance? alliance = AllianceRules.GetJoinableAlliances(game, game.World.Alliances).FirstOrDefault();
        if (alliance != null) game.SendMail("alliance-invitation", [], alliance.Leader.Name, alliance.Name);
    }

    private static void SendAllianceMail(GameSession game, AllianceMessage message)
    {
        // The alliance must already be in the save when the news of joining is raised, as its name
        // is read without a null check.
        if (message == AllianceMessage.Joined) game.SendMail("alliance-joined", [], game.Save.Alliance.Own!.allianceName);
        if (message == AllianceMessage.FinalBlow) game.SendMail("titan-last-blow", [], game.Save.User.nickname);
    }

    /// <summary>Sends mail when the player wins the last node of a chapter for the first time.</summary>
    private static void SendChapterMail(GameSession game, int dungeonId, int node)
    {
        NewSceneDungeonListConfig? dungeon = CampaignRules.FindDungeon(game.Config, dungeonId);
        if (dungeon == null) return;

        int chapterId = dungeon.ChapterID;
        // Nodes are looked up by number: if a dungeon's nodes end at 10, winning node 10 finds no
        // key 11 and so counts as the last.
        bool isLastNode = !CampaignRules.GetNodes(game.Config, dungeonId).ContainsKey(node + 1);
        bool isLastDungeon = dungeon == CampaignRules.GetDungeons(game.Config).Last(other => other.ChapterID == chapterId);
        if (!isLastNode || !isLastDungeon) return;

        // Add returns false if the chapter is already in the set, so this both checks and records
        // it. It has to follow the check above, or winning an earlier node would use up the
        // chapter's mail.
        bool isFirstTime = game.Save.PaintedChapters.Add(chapterId);
        if (!isFirstTime) return;

        NewSceneChapterListConfig chapter = game.Config.NewSceneChapterListConfigs.Value![chapterId]!;
        game.SendMail("chapter-finished", [], GameSession.MarkAsTextKey(chapter.Name));
    }
}
