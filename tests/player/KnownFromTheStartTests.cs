/*
 * Logs in a player whose save holds 30 simulated days and asks the client's models what they know,
 * with no screen open. Both tests first send a request for the chat blacklist and wait for its
 * reply, which comes after the replies to everything requested at the login. The first test then
 * compares the loaded data with the save, and the second skips a day and looks for what has been
 * renewed.
 */
using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>What a player finds who comes back after some weeks, before he has opened any screen.</summary>
[Collection("Game")]
public sealed class KnownFromTheStartTests : IDisposable
{
    /// <summary>
    /// Each line prepares something that a test looks for later: no vigor left, so that a next
    /// point is due; one name change; one purchase today, counted under the name of the enum value;
    /// and a card with one day left.
    /// </summary>
    private readonly PlayerGame _game = new(prepare: game =>
    {
        game.SimulateProgress(days: 30);
        game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR));
        game.Save.User.nicknameUpdateNum = 1;
        game.AddToDailyCount($"{EASY_BUY_TYPE.PVE_VIGOR}");
        game.Save.MonthCards[1] = new() { Until = game.Now + GameSession.SecondsPerDay };
    });

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Everything_that_he_had_is_there_again()
    {
        // The server answers in turn.
        _game.Online.Send<Server.GetChatBlacklistReply>(new Client.ClientMessage { getChatBlacklist = new() });
        // It's safe to keep this reference during the test, because the session was begun when the
        // field _game was created.
        PlayerContext player = PlayerContext.Instance;
        ActivitiesModel events = player.activitiesModel;
        // The key says what is missing if the value is false. A missing castle or list of heroes
        // gives false through "?.", while a missing group 2 of the portrait frames would throw.
        var known = new Dictionary<string, bool>
        {
            ["price of the next name"] = PlayerContext.UserBase.NicknameUpdateNum == 1,
            ["technologies"] = player.cityData.GetResearchLevelByID(201) > 0,
            ["city"] = player.cityData.m_MainCastleData?.m_Level > 1,
            ["vigor's next point"] = player.GetSecondsToNextPoint(Regeneration.Vigor) > 0,
            ["skill points"] = PlayerGame.Roster.m_SkillPoint > 0,
            ["what he bought today"] = player.buyModel.GetBuyNumByType(EASY_BUY_TYPE.PVE_VIGOR) == 1,
            ["monthly card"] = player.SweepCardDays() == 1,
            ["alliance's gift"] = player.AllianceModuleData.HasGift,
            ["alliance"] = player.AllianceModuleData.haveAlliance,
            ["arena"] = player.arenaData.Grade > 1,
            ["frames"] = player.InfoSettingData.HeadBoxDic[2].Exists(frame => frame.UnLock),
            ["letters"] = player.MailBoxData.MailList.Count > 0,
            ["story"] = player.MissionsModelData.StoryMissionsList.Count > 0,
            ["day's missions"] = player.MissionsModelData.DailyMissionsList.Count > 0,
            ["deeds"] = player.MissionsModelData.AchievementMissionsList.Count > 0,
            ["alliance's jobs"] = player.MissionsModelData.AllianceMissionsList.Count > 0,
            ["lucky draw"] = player.luckyModel.datas.Count > 0,
            ["lucky draw's heroes"] = player.luckyModel.dynamicList?.Count > 0,
            ["five days"] = player.rookieActivityModel.activitylist.Count > 0,
            ["sign-in"] = events.nextTime > 0,
            ["feasts"] = events.sunTime > 0 && events.moonTime > 0,
            ["chests for diamonds"] = Enumerable.Range(1, 3).All(events.endTimeDic.ContainsKey),
            ["campaign"] = WorldMap.Instance.farestChapterIndex > 0,
            ["trials"] = player.DailyCopyMgr.AllDatas.Count > 0,
        };
        // Shows all missing parts at once and not just the first.
        Assert.Empty(known.Where(part => !part.Value).Select(part => part.Key));
    }

    [Fact]
    public void Who_plays_on_after_midnight_finds_what_the_new_day_brings()
    {
        // The same object is read before and after midnight, so the new day has to reach the
        // models that are already in use.
        PlayerContext player = PlayerContext.Instance;
        _game.Online.Send<Server.GetChatBlacklistReply>(new Client.ClientMessage { getChatBlacklist = new() });
        // The gift, a refresh and the arena are used up today, so that they can be told apart from
        // what the next day brings.
        player.AllianceModuleData.ClaimGift();
        player.MissionsModelData.RefreshAllianceMission();
        player.ReloadPvpInfo();
        // Both replies must have arrived before the badge is cleared below, or the arena's data
        // could turn it on again on the old day.
        _game.Online.WaitUntil(
            () => player.MissionsModelData.AllianceMissionsFreeRefreshCount == 1 && player.arenaData.Endtime > 0);
        player.arenaData.isRed = false;
        _game.Online.App.Step(3);

        _game.Online.AdvanceTime(TimeSpan.FromDays(1));
        // Leaves the client time to notice the new day and to receive the new data.
        _game.Online.App.Step(5);
        // The first three come back with the new day, while the purchase counter drops from 1 to 0
        // and the card, which had one day left, has run out.
        var isNew = new Dictionary<string, bool>
        {
            ["alliance's gift"] = player.AllianceModuleData.HasGift,
            ["alliance's jobs"] = player.MissionsModelData.AllianceMissionsFreeRefreshCount == 0,
            ["arena's gift"] = player.arenaData.isRed,
            ["what he bought today"] = player.buyModel.GetBuyNumByType(EASY_BUY_TYPE.PVE_VIGOR) == 0,
            ["monthly card"] = player.SweepCardDays() == 0,
        };
        Assert.Empty(isNew.Where(part => !part.Value).Select(part => part.Key));
    }
}
