using Common;
using PlayerInfo;
using PVP;
using Rank;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Who stands where, as a player reads it who has the fourth place.</summary>
[Collection("Game")]
public sealed class RankingTests : IDisposable
{
    private const int Clan = 3, Place = 4;

    /// <summary>The season's header and the names of the columns stand above the fighters.</summary>
    private const int Above = 2;

    private readonly PlayerGame _game;
    private readonly UI_RankPanel _panel;
    private int _cups;

    public RankingTests()
    {
        _game = new PlayerGame(prepare: game =>
        {
            LocalizationManager.Instance.Init();
            game.Save.World.Seed = 7;
            game.Save.User.nationalFlag = Clan;
            foreach (Building building in game.Save.City.Buildings) building.level = 8;
            ArenaRules.SetCups(game, _cups = game.World.Players[Place - 1].Cups + 1);
            (game.Save.Arena.LastCups, game.Save.Arena.BestCups) = (1500, _cups + 50);
        });
        UIManager.Instance.Open(ComDef.RankUITask, push: true);
        _panel = Panel<UI_RankPanel>(ComDef.RankUITask);
        _game.Online.WaitUntil(() => Model.myPersonData != null);
        _game.Online.App.Step(0.5);
    }

    private static RankModel Model => PlayerContext.Instance.rankModel;
    private UI_RankPersonPanel Fighters => _panel.m_RankPersonPanel;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_world_shows_who_is_better_and_what_the_place_brings()
    {
        List list = Fighters.m_PersonListComponent.m_List;
        var me = (UI_RankPersonItem)list.Item(Above + Place - 1)!;
        Assert.Equal(
            ("4", PlayerContext.UserBase.Nickname, $"{_cups}"), (me.m_RankText.Text, me.m_NameText.Text, me.m_CupPointText.Text));
        Assert.Equal("4", Fighters.m_MyRankItem.m_RankItem.m_RankText.Text);
        var better = (UI_RankPersonItem)list.Item(Above + Place - 2)!;
        Assert.True(int.Parse(better.m_CupPointText.Text) > _cups);
        // The third place has a medal instead of its number.
        Assert.Equal(("ui://CommonIcon/top_2", "", ""), (better.m_RankIcon.Url, better.m_RankText.Text, me.m_RankIcon.Url));

        // The first three have medals.
        Assert.Equal(
            [true, true, true, false],
            Enumerable.Range(Above, 4).Select(row => ((UI_RankPersonItem)list.Item(row)!).m_RankIcon.Visible));
        Assert.Equal("No alliance", me.m_AllianceText.Text);

        var season = (UI_AwardPanel)list.Item(0)!;
        int left = ArenaSeason.At(_game.Online.Server.Clock.Now).End - _game.Online.Server.Clock.Now;
        Assert.Equal(
            (Duration.Full(left), $"{_cups + 50}", "4"),
            (season.m_TimeText.Text, season.m_BastCupText.Text, season.m_BastRankText.Text));
        // Seven days in the arena: 2 hero tokens, 280 arena coins and 7 fragments.
        Assert.Equal(["2", "280", "7"], season.m_AwardList.Children.Cast<UI_ItemCell>().Select(cell => cell.m_Count.Text));
        season.m_PreAwardBtn.Press();
        _game.Online.App.Step(0.5);
        List bands = Panel<UI_RankReward>(ComDef.RankRewardUITask).m_RankRewardList.m_RankRewardList;
        UI_RankItemChild own = bands.Children.Cast<UI_RankItem>().Select(row => row.m_Child)
            .Single(row => row.m_DiTu1.VisibleInTree);
        Assert.Equal("4 - 10", own.m_rank.Text);
        UIManager.Instance.CloseUI(ComDef.RankRewardUITask);

        string name = better.m_NameText.Text;
        better.Click();
        _game.Online.WaitUntil(() => PlayerContext.Instance.PlayerInfo.nickname == name);
        UIManager.Instance.CloseUI(ComDef.PlayerInfoUI);

        // In the arena he has the same place.
        UIManager.Instance.Open(ComDef.ArenaUI, push: true);
        _game.Online.WaitUntil(() => PlayerContext.Instance.arenaData.Endtime > 0);
        _game.Online.App.Step();
        var arena = Panel<UI_ArenaMainPanel>(ComDef.ArenaUI);
        Assert.Equal(("4", $"{_cups}"), (arena.m_GlobalRank.Text, arena.m_Score.Text));
    }

    [Fact]
    public void Nobody_has_a_rank_while_the_season_is_settled()
    {
        _game.Online.AdvanceTime(TimeSpan.FromSeconds(Model.SeasonEnd - _game.Online.Server.Clock.Now + 60));
        _game.Online.WaitUntil(() => Model.IsSettling);
        _game.Online.App.Step(1);
        var season = (UI_AwardPanel)Fighters.m_PersonListComponent.m_List.Item(0)!;
        Assert.StartsWith("Counting ends in 58m", season.m_AwardText3.Text);
        Assert.Equal(
            (true, Localize(Texts.SeasonBeingSettled), Localize(Texts.Settling)),
            (season.m_AwardText3.VisibleInTree, season.m_AwardText.Text, Fighters.m_MyRankItem.m_JiesuanText.Text));
        Assert.Equal(Above + 3, Fighters.m_PersonListComponent.m_List.ItemCount);
        _game.Online.AdvanceTime(TimeSpan.FromHours(1));
        _game.Online.WaitUntil(() => !Model.IsSettling);
        _game.Online.App.Step(1);
        Assert.True(Fighters.m_PersonListComponent.m_List.ItemCount > 50);
    }

    [Fact]
    public void Who_has_too_few_cups_reads_how_many_it_takes()
    {
        Assert.False(Fighters.m_MyRankItem.m_NoRank.Visible);
        _game.Online.Server.Edit(game => ArenaRules.SetCups(game, 799));
        _panel.m_PersonBtn.Press();
        _game.Online.WaitUntil(() => Model.myPersonData!.cupPoint == 799);
        _game.Online.App.Step();
        Assert.Equal((true, "800+"), (Fighters.m_MyRankItem.m_NoRank.Visible, Fighters.m_MyRankItem.m_NoRankText.Text));
        var season = (UI_AwardPanel)Fighters.m_PersonListComponent.m_List.Item(0)!;
        Assert.Equal(
            (false, Localize(Texts.CupsForSeasonRewards, 800)), (season.m_AwardList.Visible, season.m_AwardText.Text));

        // Who waits sees the next ranking as soon as it is worked out.
        _game.Online.Server.Edit(game => ArenaRules.SetCups(game, 900));
        _game.Online.AdvanceTime(TimeSpan.FromMinutes(10));
        _game.Online.WaitUntil(() => Model.myPersonData!.cupPoint == 900);
    }

    [Fact]
    public void Clans_alliances_and_the_last_season_have_rankings_of_their_own()
    {
        List list = Fighters.m_PersonListComponent.m_List;
        var season = (UI_AwardPanel)list.Item(0)!;
        string left = season.m_TimeText.Text;
        season.m_UpBtn.Press();
        _game.Online.WaitUntil(() => Model.upMyPersonData != null);
        _game.Online.App.Step();
        Assert.Equal("1500", _panel.m_RankHistoryPanel.m_RankView.m_MyRankItem.m_RankItem.m_CupPointText.Text);
        _panel.m_RankHistoryPanel.m_CloseBtn.Click();
        Assert.Equal((left, "4"), (season.m_TimeText.Text, Fighters.m_MyRankItem.m_RankItem.m_RankText.Text));

        Fighters.m_LocalBtn.Press();
        _game.Online.WaitUntil(() => Model.myLocalData != null);
        _game.Online.App.Step();
        string flag = PathUtil.GetNationaliteyIconById(Clan);
        UI_RankPersonItem[] clan = [.. list.Children.OfType<UI_RankPersonItem>()];
        Assert.True(clan.Length > 3);
        Assert.All(clan, fighter => Assert.Equal(flag, fighter.m_FlagIcon.Url));

        // Who is in no alliance is led to one.
        _panel.m_AllianceBtn.Press();
        _game.Online.WaitUntil(() => Model.allianceDatas != null);
        _game.Online.App.Step();
        Text way = _panel.m_RankAlliancePanel.m_MyRankItem.m_AddText1;
        (float x, float y) = way.LocalToGlobal(way.Width / 2, way.Height / 2);
        _game.Online.App.Click(x, y);
        Assert.True(UIManager.Instance.IsUIShow(ComDef.AllianceUI));
        UIManager.Instance.CloseUI(ComDef.AllianceUI);

        AllianceModuleData found = PlayerContext.Instance.AllianceModuleData;
        found.SetAllianceJoin(found.Alliances.First(one => one.joinType == ALLIANCE_JOIN_TYPE.PUBLIC_JOIN).allianceId);
        _game.Online.WaitUntil(() => found.haveAlliance);
        _panel.m_AllianceBtn.Press();
        _game.Online.WaitUntil(() => Model.myAllianeData != null);
        _game.Online.App.Step();
        UI_RankAllianceItem[] alliances = [.. _panel.m_RankAlliancePanel.m_List.Children.Cast<UI_RankAllianceItem>().Take(5)];
        int[] cups = [.. alliances.Select(alliance => int.Parse(alliance.m_CupPointText.Text))];
        Assert.Equal(cups.OrderDescending(), cups);
        Assert.Equal("4", alliances[3].m_RankText.Text);
        Assert.Equal(
            found.MyAllianceInfoData.alliance!.allianceName, _panel.m_RankAlliancePanel.m_MyRankItem.m_RankItem.m_NameText.Text);

        Assert.EndsWith(
            $": {found.MyAllianceInfoData.alliance.alliancePeople}/25",
            _panel.m_RankAlliancePanel.m_MyRankItem.m_RankItem.m_AlliancePeopleText.Text);

        // Who comes back to the fighters sees how they stand now.
        _game.Online.Server.Edit(game => ArenaRules.SetCups(game, 900));
        _panel.m_PersonBtn.Press();
        _game.Online.WaitUntil(() => Model.myPersonData!.cupPoint == 900);
        _game.Online.App.Step();
        Assert.Equal("900", Fighters.m_MyRankItem.m_RankItem.m_CupPointText.Text);
    }
}
