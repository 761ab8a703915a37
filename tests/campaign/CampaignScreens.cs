using Common;
using PVE;
using SkiaSharp;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>
/// Base class for tests of the campaign and the Daily Trials. The player has won all nodes of the first dungeon except the last.
/// </summary>
public abstract class CampaignScreens : IDisposable
{
    protected const CURRENCY_TYPE Vigor = CURRENCY_TYPE.CURRENCY_TYPE_VIGOR;
    protected const CURRENCY_TYPE Diamonds = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
    protected const CURRENCY_TYPE Experience = CURRENCY_TYPE.CURRENCY_TYPE_EXP;

    /// <summary>Number of the last node in the first dungeon.</summary>
    protected const int LastNode = 7;

    /// <summary>Vigor cost of a fight in the first dungeon.</summary>
    protected const int VigorCost = 6;

    protected MainScreenGame Game { get; } = new(server =>
    {
        server.Give(Vigor, 100);
        server.GiveItem(CampaignRules.SweepTicket, 20);
        server.Save.User.level = TrialStatus.UnlockLevel;
        server.GetDungeonProgress(GetFirstDungeon(server.Config)).Stars.AddRange([3, 3, 2, 3, 3, 3]);
    });

    protected static WorldMap Map => WorldMap.Instance;
    protected static UIManager Screens => UIManager.Instance;
    protected static PlayerContext Player => PlayerContext.Instance;
    protected static int FirstDungeon => GetFirstDungeon(ConfigDataMgr.Instance);

    protected static UI_NodeListPanel NodeList => Panel<UI_NodeListPanel>(ComDef.NodeListPanel);
    protected static UI_NodeDetailPanel FightPage => Panel<UI_NodeDetailPanel>(ComDef.NodeDetailPanel);

    protected HeadlessApp App => Game.App;

    public void Dispose() => Game.Dispose();

    protected void WaitUntil(Func<bool> condition) => Game.Online.WaitUntil(condition);

    protected void EditServer(Action<GameSession> change) => Game.Online.Server.Edit(change);

    /// <summary>Sets the amount of a currency that the player has, both on the server and in the client.</summary>
    protected void SetAmount(CURRENCY_TYPE currency, int amount)
    {
        EditServer(server => server.Give(currency, amount - server.Amount(currency)));
        Player.UpdateCurrency4Server(new Currency { type = currency, num = amount });
    }

    /// <summary>Opens the campaign map, which shows the dungeons of the first chapter.</summary>
    protected void GoToMap()
    {
        MainScreenGame.MainScreen.EventOnPveBtnClick();
        WaitUntil(() => GameSceneMgr.CurState == GameSceneState.AtPve);
    }

    /// <summary>Opens the campaign map and the nodes of the first dungeon.</summary>
    protected UI_NodeListPanel OpenFirstDungeon()
    {
        GoToMap();
        Game.Tap(GetDungeonButton(0));
        WaitUntil(() => NodeList.GetListItem(LastNode - 1) != null);
        App.Step(1);
        return NodeList;
    }

    /// <summary>Opens the page of a fight in the first dungeon.</summary>
    protected UI_NodeDetailPanel OpenFight(int node)
    {
        NodeDetails.Open(PveFights.ForNode(Map.GetNodeById(FirstDungeon, node)!.config));
        App.Step(1);
        return FightPage;
    }

    /// <summary>Follows a link to a map and waits until the clouds have opened.</summary>
    protected void FollowLink(string link, GameSceneState destination)
    {
        VelkUtil.Goto(link);
        WaitUntil(() => GameSceneMgr.CurState == destination && !GameSceneMgr.AreCloudsClosed);
        App.Step(2);
    }

    /// <summary>Returns the link to a node of the first dungeon.</summary>
    protected static string GetNodeLink(int node) => $"1;{FirstDungeon};{node}";

    protected static UI_DungeonBtn GetDungeonButton(int index) =>
        (UI_DungeonBtn)GetTutorialTarget(ComDef.PVEUITask, "ListItem", index)!;

    protected static Node GetChapterTitle(int index) => GetTutorialTarget(ComDef.PVEUITask, "ChapterItem", index)!;

    /// <summary>Returns the control that the tutorial would highlight on a screen.</summary>
    protected static Node? GetTutorialTarget(string screen, string control, int index) =>
        Screens.GetTaskBaseByName(screen)!.GetUIByFunc(control, $"{index}");

    /// <summary>Starts the fight whose page is open, checks the data that the fight starts with, and reports a victory.</summary>
    protected void Win(int stars = 3)
    {
        Game.Tap(FightPage.m_SingleEnter);
        WaitUntil(() => FightUtil.FightContr.View != null);

        FightEnterData fight = FightUtil.Session.Model.enterData!;
        NewSceneNodeListConfig node = FightUtil.Session.Setup.Node;
        FormationData team = Player.formationModel.GetDefaultFormationData();
        Assert.Equal((node.BoutRestrict, node.ChessboardInitialize), (fight.maxBout, fight.mapid));
        Assert.Equal(team.heroList.Where(hero => hero > 0).Order(), fight.heroList.Select(hero => hero.Uid).Order());
        // Because the player's team is slightly too weak, the fight is made easier, but not as easy as possible.
        Assert.InRange(fight.Difficulty, 1 - FightEntry.MaxDifficulty, -1);

        ReportVictory(stars);
        WaitUntil(() => Screens.IsUIShow(ComDef.PveWinUITask));
    }

    protected static void ReportVictory(int stars = 3) =>
        FightUtil.FightContr.Report(new FightOutcome(Won: true, Stars: stars, HasWithdrawn: false));

    /// <summary>Leaves the result screen after a victory.</summary>
    protected void ConfirmVictory()
    {
        App.Step(3);
        Game.Tap(Panel<UI_PveWin>(ComDef.PveWinUITask).m_Confirm);
        App.Step(2);
    }

    /// <summary>Returns the color that the screen shows at the center of a control.</summary>
    protected SKColor GetColor(Node control)
    {
        (float x, float y) = control.LocalToGlobal(control.Width / 2, control.Height / 2);
        using SKBitmap screenshot = SKBitmap.FromImage(App.Draw());
        return screenshot.GetPixel((int)x, (int)y);
    }

    /// <summary>
    /// Taps a button that claims rewards, checks that the player gets what the pop-up shows, and returns the rewards.
    /// </summary>
    protected (int Id, int Count)[] Claim(Node button)
    {
        Dictionary<int, int> before = GetBelongings();
        Game.Tap(button);
        WaitUntil(() => Screens.IsUIShow(ComDef.ObtainingItems));
        (int, int)[] rewards = GetItems(Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList);
        Assert.Equal(rewards.Order(), GetChangesSince(before));
        Screens.CloseUI(ComDef.ObtainingItems);
        App.Step(1);
        return rewards;
    }

    /// <summary>Returns the IDs and amounts that item cells show.</summary>
    protected static (int Id, int Count)[] GetItems(List cells) =>
        [.. cells.Children.Select(cell => GetItem(cell is UI_ItemCell2 framed ? framed.m_Btn_ItemCell : (UI_ItemCell)cell))];

    protected static (int Id, int Count) GetItem(UI_ItemCell cell) => (cell._configId, int.Parse(cell.m_Count.Text));

    /// <summary>Returns all currencies and items that the player owns, by ID.</summary>
    protected static Dictionary<int, int> GetBelongings()
    {
        IEnumerable<(int Id, int Count)> currencies = Player.AllCurrency.Select(currency => (currency.ConfigId, currency.Num));
        IEnumerable<(int Id, int Count)> items = Player.AllItems.Select(item => (item.ConfigId, item.Count));
        return currencies.Concat(items).GroupBy(owned => owned.Id)
            .ToDictionary(owned => owned.Key, owned => owned.Sum(part => part.Count));
    }

    /// <summary>Returns the currencies and items whose amounts have changed, with the difference.</summary>
    protected static IEnumerable<(int Id, int Count)> GetChangesSince(Dictionary<int, int> before) =>
        from owned in GetBelongings()
        let change = owned.Value - before.GetValueOrDefault(owned.Key)
        where change != 0
        orderby owned.Key
        select (owned.Key, change);

    private static int GetFirstDungeon(ConfigDataMgr config) => CampaignRules.GetDungeons(config).First().DungeonID;
}
