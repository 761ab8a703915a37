/*
 * Runs the ranking screen against a local server and checks what its panels show. The constructor
 * prepares a save in which the player is fourth, opens the screen and waits for the first ranking,
 * so each test starts with loaded data. Tests then change cups or time on the server, press
 * buttons, wait until the client's model has the expected data, and step the app before they read
 * the controls. Game state is reached through static instances, which is why the class belongs to
 * the "Game" collection, whose tests don't run in parallel with each other.
 */
using Common;
using PlayerInfo;
using PVP;
using Rank;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the ranking screen with a player who is ranked fourth in the world.</summary>
[Collection("Game")]
public sealed class RankingTests : IDisposable
{
    /// <summary>
    /// Rank 4 is the first one shown as a number instead of a medal, so tests can compare its text.
    /// </summary>
    private const int Clan = 3, PlayerRank = 4;

    /// <summary>Index of the best player in the list, below the season's header and the column titles.</summary>
    private const int FirstPlayer = 2;

    private readonly PlayerGame _game;
    private readonly UI_RankPanel _panel;
    /// <summary>
    /// Assigned inside the prepare callback, where C# doesn't allow assignments to readonly fields.
    /// </summary>
    private int _cups;

    public RankingTests()
    {
        _game = new PlayerGame(prepare: game =>
        {
            LocalizationManager.Instance.Init();
            game.Save.World.Seed = 7;
            game.Save.User.nationalFlag = Clan;
            foreach (Building building in game.Save.City.Buildings)
                building.level = 8;

            // One cup more than the player at index 3 puts our player just ahead of them, on rank
            // 4. This only works if the player at index 2 has more cups than that, which the first
            // test checks.
            _cups = game.World.Players[PlayerRank - 1].Cups + 1;
            ArenaRules.SetArenaCups(game, _cups);
            // These values differ from the current cups on purpose: tests expect 1500 in last
            // season's ranking and _cups + 50 as the best result, so a mix-up with the current
            // cups would show.
            game.Save.Arena.LastCups = 1500;
            game.Save.Arena.BestCups = _cups + 50;
        });
        UIManager.Instance.Open(ComDef.RankUITask, push: true);
        _panel = Panel<UI_RankPanel>(ComDef.RankUITask);
        // The model has no data of the player until the ranking has arrived. The steps afterwards
        // give the panel time to fill its list, which the tests read without waiting again.
        _game.Online.WaitUntil(() => Model.myPersonData != null);
        _game.Online.App.Step(0.5);
    }

    /// <summary>
    /// Looked up on each access, so that conditions passed to WaitUntil see the current state.
    /// </summary>
    private static RankModel Model => PlayerContext.Instance.rankModel;
    private static AllianceModuleData Alliances => PlayerContext.Instance.AllianceModuleData;
    private UI_RankPersonPanel Players => _panel.m_RankPersonPanel;
    private List PlayerList => Players.m_PersonListComponent.m_List;
    private UI_AwardPanel SeasonHeader => (UI_AwardPanel)PlayerList.Item(0)!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void World_ranking_lists_the_player_below_players_with_more_cups()
    {
        UI_RankPersonItem own = GetRow(PlayerRank);
        Assert.Equal("4", own.m_RankText.Text);
        Assert.Equal(PlayerContext.UserBase.Nickname, own.m_NameText.Text);
        Assert.Equal($"{_cups}", own.m_CupPointText.Text);
        Assert.Equal("No alliance", own.m_AllianceText.Text);
        Assert.Equal("4", Players.m_MyRankItem.m_RankItem.m_RankText.Text);
        // The row above must have at least one cup more, so a tie would fail.
        Assert.InRange(int.Parse(GetRow(PlayerRank - 1).m_CupPointText.Text), _cups + 1, int.MaxValue);
    }

    [Fact]
    public void First_three_players_in_the_ranking_have_medals_instead_of_numbers()
    {
        Assert.Equal([true, true, true, false], Enumerable.Range(1, 4).Select(rank => GetRow(rank).m_RankIcon.Visible));
        // Icon numbers start at zero, so rank 3 has number 2.
        Assert.Equal("ui://CommonIcon/top_2", GetRow(3).m_RankIcon.Url);
        Assert.Equal("", GetRow(3).m_RankText.Text);
        Assert.Equal("", GetRow(4).m_RankIcon.Url);
    }

    [Fact]
    public void Ranking_shows_the_time_left_in_the_season_and_the_players_rewards()
    {
        int now = _game.Online.Server.Clock.Now;
        Assert.Equal(Duration.Full(ArenaSeason.At(now).End - now), SeasonHeader.m_TimeText.Text);
        Assert.Equal($"{_cups + 50}", SeasonHeader.m_BastCupText.Text);
        Assert.Equal("4", SeasonHeader.m_BastRankText.Text);
        // The reward for the player's rank is worth seven days in the arena: 2 hero tokens, 280 arena coins and 7 fragments.
        Assert.Equal(["2", "280", "7"], SeasonHeader.m_AwardList.Children.Cast<UI_ItemCell>().Select(cell => cell.m_Count.Text));

        SeasonHeader.m_PreAwardBtn.Press();
        _game.Online.App.Step(0.5);
        List rewards = Panel<UI_RankReward>(ComDef.RankRewardUITask).m_RankRewardList.m_RankRewardList;
        // Single also checks that exactly one row is highlighted. Rank 4 is the lower limit of its
        // range, "4 - 10".
        UI_RankItemChild highlighted = rewards.Children.Cast<UI_RankItem>().Select(row => row.m_Child)
            .Single(row => row.m_DiTu1.VisibleInTree);
        Assert.Equal("4 - 10", highlighted.m_rank.Text);
    }

    [Fact]
    public void Tapping_a_player_in_the_ranking_opens_their_profile()
    {
        UI_RankPersonItem row = GetRow(PlayerRank - 1);
        // Remember the name before the click, to recognize the profile of this player once it has
        // been loaded.
        string name = row.m_NameText.Text;
        row.Click();
        _game.Online.WaitUntil(() => PlayerContext.Instance.PlayerInfo.nickname == name);
    }

    [Fact]
    public void Arena_and_ranking_show_the_same_rank()
    {
        UIManager.Instance.Open(ComDef.ArenaUI, push: true);
        // The end time stays at zero until the arena's data has arrived.
        _game.Online.WaitUntil(() => PlayerContext.Instance.arenaData.Endtime > 0);
        _game.Online.App.Step();
        var arena = Panel<UI_ArenaMainPanel>(ComDef.ArenaUI);
        Assert.Equal("4", arena.m_GlobalRank.Text);
        Assert.Equal($"{_cups}", arena.m_Score.Text);
    }

    [Fact]
    public void Ranking_is_updated_as_soon_as_the_season_ends()
    {
        // Stops 15 seconds before the end. After 2 seconds the season is still running with about
        // 13 left; 25 more lead about 12 seconds past the end. There's no WaitUntil, because the
        // screen has to change by itself within that time.
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(Model.SeasonEnd - EngineUtil.GetServerTime() - 15));
        _game.Online.App.Step(2);
        Assert.False(Model.IsSettling);
        _game.Online.App.Step(25);
        Assert.Equal(Localize(Texts.SeasonBeingSettled), SeasonHeader.m_AwardText.Text);
    }

    [Fact]
    public void Ranks_are_hidden_until_the_season_results_are_final()
    {
        // Goes one minute past the end. An hour of counting then has a bit less than 59 minutes
        // left, which is displayed as 58m.
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(Model.SeasonEnd - _game.Online.Server.Clock.Now + 60));
        _game.Online.WaitUntil(() => Model.IsSettling);
        _game.Online.App.Step(1);
        Assert.True(SeasonHeader.m_AwardText3.VisibleInTree);
        Assert.StartsWith("Counting ends in 58m", SeasonHeader.m_AwardText3.Text);
        Assert.Equal(Localize(Texts.SeasonBeingSettled), SeasonHeader.m_AwardText.Text);
        Assert.Equal(Localize(Texts.Settling), Players.m_MyRankItem.m_JiesuanText.Text);
        // The list only contains placeholders for the first three ranks.
        Assert.Equal(FirstPlayer + 3, PlayerList.ItemCount);

        // Now 61 minutes have passed since the end of the season, so the results are final and the
        // full list replaces the placeholders.
        _game.Online.AdvanceTime(TimeSpan.FromHours(1));
        _game.Online.WaitUntil(() => !Model.IsSettling);
        _game.Online.App.Step(1);
        Assert.InRange(PlayerList.ItemCount, 51, int.MaxValue);
    }

    [Fact]
    public void Players_with_too_few_cups_for_a_rank_see_how_many_are_required()
    {
        Assert.False(Players.m_MyRankItem.m_NoRank.Visible);

        // One cup less than the required 800. The client only learns about it when pressing the
        // tab reloads the ranking, so wait for the new number before checking the controls.
        SetCupsOnServer(799);
        _panel.m_PersonBtn.Press();
        _game.Online.WaitUntil(() => Model.myPersonData!.cupPoint == 799);
        _game.Online.App.Step();
        Assert.True(Players.m_MyRankItem.m_NoRank.Visible);
        Assert.Equal("800+", Players.m_MyRankItem.m_NoRankText.Text);
        Assert.False(SeasonHeader.m_AwardList.Visible);
        Assert.Equal(Localize(Texts.CupsForRankRewards, 800), SeasonHeader.m_AwardText.Text);
    }

    [Fact]
    public void Ranking_is_updated_every_ten_minutes_while_its_screen_is_open()
    {
        SetCupsOnServer(900);
        // Nothing is pressed here, so the new cups can only arrive through the update that the
        // open screen requests on its own.
        _game.Online.AdvanceTime(TimeSpan.FromMinutes(10));
        _game.Online.WaitUntil(() => Model.myPersonData!.cupPoint == 900);
    }

    [Fact]
    public void Opening_last_seasons_ranking_does_not_change_the_current_ranking()
    {
        // Compared as exact text at the end, so the steps in between must remain too short to
        // change the display.
        string timeLeft = SeasonHeader.m_TimeText.Text;
        SeasonHeader.m_UpBtn.Press();
        _game.Online.WaitUntil(() => Model.upMyPersonData != null);
        _game.Online.App.Step();
        Assert.Equal("1500", _panel.m_RankHistoryPanel.m_RankView.m_MyRankItem.m_RankItem.m_CupPointText.Text);

        _panel.m_RankHistoryPanel.m_CloseBtn.Click();
        Assert.Equal(timeLeft, SeasonHeader.m_TimeText.Text);
        Assert.Equal("4", Players.m_MyRankItem.m_RankItem.m_RankText.Text);
    }

    [Fact]
    public void Last_seasons_ranking_can_be_opened_before_the_client_knows_that_a_new_season_has_begun()
    {
        // Read this first, because the model's season changes during the test.
        int nextSeason = Model.seasonId + 1;
        _game.Online.Server.Clock.Advance(TimeSpan.FromDays(7));
        // There's no step or wait between this request and the press, so last season's ranking is
        // requested before the test has waited for news of the season.
        Model.GetWorldRank(0);
        SeasonHeader.m_UpBtn.Press();
        _game.Online.WaitUntil(() => Model.upMyPersonData != null);
        Assert.Equal(nextSeason, Model.seasonId);
    }

    [Fact]
    public void Clan_ranking_only_contains_members_of_the_players_clan()
    {
        Players.m_LocalBtn.Press();
        _game.Online.WaitUntil(() => Model.myLocalData != null);
        _game.Online.App.Step();
        // Filtering by type skips the header and the column titles.
        UI_RankPersonItem[] rows = [.. PlayerList.Children.OfType<UI_RankPersonItem>()];
        // Without a minimum, the next check would pass for an empty list.
        Assert.InRange(rows.Length, 4, int.MaxValue);
        Assert.All(rows, row => Assert.Equal(PathUtil.GetNationaliteyIconById(Clan), row.m_FlagIcon.Url));
    }

    [Fact]
    public void Rankings_are_already_loaded_when_they_appear()
    {
        // Each list is checked right after the tap. Don't add a wait here, because it would hide a
        // ranking that is only loaded once it's visible.
        Tap(SeasonHeader.m_UpBtn);
        Assert.True(_panel.m_RankHistoryPanel.m_RankView.m_HistoryListComponent.m_List.ItemCount > 0);
        _panel.m_RankHistoryPanel.m_CloseBtn.Click();

        Tap(Players.m_LocalBtn);
        Assert.True(PlayerList.ItemCount > 0);
        Tap(_panel.m_AllianceBtn);
        Assert.True(_panel.m_RankAlliancePanel.m_List.ItemCount > 0);

        // Clicks at the center of the button's position on the screen, so that the click takes the
        // same way as a player's, whereas Press clicks the node directly.
        void Tap(Node button)
        {
            (float x, float y) = button.LocalToGlobal(button.Width / 2, button.Height / 2);
            _game.Online.App.Click(x, y);
        }
    }

    [Fact]
    public void Alliance_ranking_invites_players_without_an_alliance_to_join_one()
    {
        _panel.m_AllianceBtn.Press();
        _game.Online.WaitUntil(() => Model.allianceDatas != null);
        _game.Online.App.Step();
        Text link = _panel.m_RankAlliancePanel.m_MyRankItem.m_AddText1;
        (float x, float y) = link.LocalToGlobal(link.Width / 2, link.Height / 2);
        _game.Online.App.Click(x, y);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.AllianceUI));
    }

    [Fact]
    public void Alliance_ranking_is_sorted_by_cups_and_shows_the_players_alliance()
    {
        // The list of alliances must be loaded before one can be chosen, and the player must have
        // joined before the ranking is opened, or else it would have no alliance of theirs to
        // show.
        Alliances.GetJoinableAlliances();
        _game.Online.WaitUntil(() => Alliances.Alliances.Count > 0);
        Alliance joined = Alliances.Alliances.First(alliance => alliance.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN);
        Alliances.SetAllianceJoin(joined.allianceId);
        _game.Online.WaitUntil(() => Alliances.haveAlliance);

        _panel.m_AllianceBtn.Press();
        _game.Online.WaitUntil(() => Model.myAllianeData != null);
        _game.Online.App.Step();
        UI_RankAllianceItem[] rows = [.. _panel.m_RankAlliancePanel.m_List.Children.Cast<UI_RankAllianceItem>().Take(5)];
        int[] cups = [.. rows.Select(row => int.Parse(row.m_CupPointText.Text))];
        // Sorting the numbers again must not change their order. Equal neighbors are allowed.
        Assert.Equal(cups.OrderDescending(), cups);
        // Unlike the list of players, this one has no header, so index 3 is rank 4.
        Assert.Equal("4", rows[3].m_RankText.Text);

        UI_RankAllianceItem own = _panel.m_RankAlliancePanel.m_MyRankItem.m_RankItem;
        Alliance alliance = Alliances.MyAllianceInfoData.alliance!;
        Assert.Equal(alliance.allianceName, own.m_NameText.Text);
        Assert.EndsWith($": {alliance.alliancePeople}/25", own.m_AlliancePeopleText.Text);
    }

    [Fact]
    public void Player_ranking_is_reloaded_when_its_tab_is_selected_again()
    {
        // Leave the tab before the cups change, so that only selecting it again can bring the new
        // number.
        _panel.m_AllianceBtn.Press();
        SetCupsOnServer(900);
        _panel.m_PersonBtn.Press();
        _game.Online.WaitUntil(() => Model.myPersonData!.cupPoint == 900);
        _game.Online.App.Step();
        Assert.Equal("900", Players.m_MyRankItem.m_RankItem.m_CupPointText.Text);
    }

    /// <summary>
    /// Ranks start at 1: rank 4 is item 2 + 4 - 1 = 5.
    /// </summary>
    private UI_RankPersonItem GetRow(int rank) => (UI_RankPersonItem)PlayerList.Item(FirstPlayer + rank - 1)!;

    /// <summary>
    /// Changes only the server's game. The client's model keeps the old cups until it loads the
    /// ranking again, so callers have to trigger that and wait for it.
    /// </summary>
    private void SetCupsOnServer(int cups) => _game.Online.Server.Edit(game => ArenaRules.SetArenaCups(game, cups));
}
