/*
 * Logs in with a save of 30 simulated days and checks the models of the client directly, without
 * any user interface. WaitForLoginData has to come first in each test, because the data arrives in
 * several replies. The second test then uses up the daily limits and moves the time forward by a
 * day, to see that the client gets fresh values while it stays connected.
 */
using Common;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>Tests what the client knows about a player after the login, before any screen has been opened.</summary>
[Collection("Game")]
public sealed class DataAfterLoginTests : IDisposable
{
    /// <summary>
    /// These values are chosen so that they differ from those of an untouched account. All vigor is
    /// spent because a full amount doesn't regenerate and would have no next point to wait for. The
    /// card ends in exactly one day, so it counts as 1 day now and 0 after the day has been
    /// skipped.
    /// </summary>
    private readonly PlayerGame _game = new(prepare: game =>
    {
        game.SimulateProgress(days: 30);
        game.Pay(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, game.Amount(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR));
        game.Save.User.nicknameUpdateNum = 1;
        game.AddToDailyCount($"{EASY_BUY_TYPE.PVE_VIGOR}");
        game.Save.MonthCards[1] = new() { Until = game.Now + GameSession.SecondsPerDay };
    });

    /// <summary>
    /// Looked up at each use and not stored, because PlayerGame begins a new session for each test.
    /// </summary>
    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Data_of_all_features_is_loaded_after_the_login()
    {
        WaitForLoginData();
        ActivitiesModel events = Player.activitiesModel;
        // Collects all results before checking them, so that one run names every feature whose
        // data is missing. Where a model may be null, a comparison such as "?.Count > 0" gives
        // false instead of an exception.
        var isLoaded = new Dictionary<string, bool>
        {
            ["number of name changes"] = PlayerContext.UserBase.NicknameUpdateNum == 1,
            ["technologies"] = Player.cityData.GetResearchLevelByID(201) > 0,
            ["city"] = Player.cityData.m_MainCastleData?.m_Level > 1,
            ["regeneration of vigor"] = Player.GetSecondsToNextPoint(Regeneration.Vigor) > 0,
            ["skill points"] = PlayerGame.Roster.m_SkillPoint > 0,
            ["today's purchases"] = Player.buyModel.GetBuyNumByType(EASY_BUY_TYPE.PVE_VIGOR) == 1,
            ["monthly card"] = Player.SweepCardDays() == 1,
            ["alliance gift"] = Player.AllianceModuleData.HasGift,
            ["alliance"] = Player.AllianceModuleData.haveAlliance,
            ["arena"] = Player.arenaData.Grade > 1,
            ["portrait frames"] = Player.InfoSettingData.HeadBoxDic[2].Exists(frame => frame.UnLock),
            ["mail"] = Player.MailBoxData.MailList.Count > 0,
            ["story"] = Player.MissionsModelData.StoryMissionsList.Count > 0,
            ["daily missions"] = Player.MissionsModelData.DailyMissionsList.Count > 0,
            ["deeds"] = Player.MissionsModelData.AchievementMissionsList.Count > 0,
            ["alliance missions"] = Player.MissionsModelData.AllianceMissionsList.Count > 0,
            ["lucky draw"] = Player.luckyModel.datas.Count > 0,
            ["heroes of the lucky draw"] = Player.luckyModel.dynamicList?.Count > 0,
            ["Five Days"] = Player.rookieActivityModel.activitylist.Count > 0,
            ["daily sign-in"] = events.nextTime > 0,
            ["feasts"] = events.sunTime > 0 && events.moonTime > 0,
            ["diamond chests"] = Enumerable.Range(1, 3).All(events.endTimeDic.ContainsKey),
            ["campaign"] = WorldMap.Instance.farestChapterIndex > 0,
            ["Daily Trials"] = Player.DailyCopyMgr.AllDatas.Count > 0,
        };
        AssertAllTrue(isLoaded);
    }

    [Fact]
    public void Daily_limits_and_gifts_are_reset_at_midnight()
    {
        WaitForLoginData();
        // Each limit has to be used up first, or its value after midnight would prove nothing. The
        // refresh count, for example, goes from 0 to 1 here and must be 0 again on the next day.
        Player.AllianceModuleData.ClaimGift();
        Player.MissionsModelData.RefreshAllianceMission();
        Player.ReloadPvpInfo();
        _game.Online.WaitUntil(() => Player.MissionsModelData.AllianceMissionsFreeRefreshCount == 1);
        _game.Online.WaitUntil(() => Player.arenaData.Endtime > 0);
        // The badge is cleared after the arena's data has arrived, so that it's the new day that
        // turns it on again.
        Player.arenaData.isRed = false;
        _game.Online.App.Step(3);

        // A whole day passes midnight whatever the time at the start, and it also uses up the
        // monthly card.
        _game.Online.AdvanceTime(TimeSpan.FromDays(1));
        _game.Online.App.Step(5);
        var isReset = new Dictionary<string, bool>
        {
            ["alliance gift"] = Player.AllianceModuleData.HasGift,
            ["refreshes of alliance missions"] = Player.MissionsModelData.AllianceMissionsFreeRefreshCount == 0,
            ["arena gift"] = Player.arenaData.isRed,
            ["today's purchases"] = Player.buyModel.GetBuyNumByType(EASY_BUY_TYPE.PVE_VIGOR) == 0,
            ["monthly card"] = Player.SweepCardDays() == 0,
        };
        AssertAllTrue(isReset);
    }

    /// <summary>
    /// Waits until all data requested after the login has arrived. The server replies in order, so it's enough to send one more
    /// request and wait for its reply.
    /// </summary>
    private void WaitForLoginData() =>
        _game.Online.Send<Server.GetChatBlacklistReply>(new Client.ClientMessage { getChatBlacklist = new() });

    /// <summary>
    /// Lists the names of the failed entries in the error message, which a plain check for true
    /// wouldn't do.
    /// </summary>
    private static void AssertAllTrue(Dictionary<string, bool> results) =>
        Assert.Empty(results.Where(result => !result.Value).Select(result => result.Key));
}
