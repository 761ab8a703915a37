using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Opens and closes every screen that there is, again and again: nothing may stay behind.</summary>
[Collection("Game")]
[Trait("Category", "Slow")]
public sealed class SoakTests : IDisposable
{
    private const int Rounds = 1000, WarmUp = 30;

    private readonly PlayerGame _game = new();

    /// <summary>What a screen must be told to open at all.</summary>
    private static readonly Dictionary<string, Func<(string, object?)[]>> Parameters = new()
    {
        [ComDef.PopUpPanel] = () => [("params", new PopUpPanelParams { Msg = "Go on?" })],
        [ComDef.UpdatePatchUI] = () => [("params", new PopUpPanelParams { StyleType = MessageBoxStyleType.None })],
        [ComDef.PopUpPanelWithSkipUITask] = () => [("params", new PopUpPanelParams { Msg = "Go on?" })],
        [ComDef.TipsPanel] = () => [("word", "Done")],
        [ComDef.ItemTipUI] = () => [("configId", 1101), ("target", App.Current.Root)],
        [ComDef.ItemOperateUI] = () => [("nowitem", PlayerContext.Instance.AllItems[0])],
        [ComDef.ObtainingItems] = () => [("list", new List<Item> { new() { configId = 1101, count = 3 } })],
        [ComDef.GetItemUITask] = () => [("Open", ConfigDataMgr.Instance.GetItemListConfig(1101)), ("Need", 3)],
    };

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Screens_leave_nothing_behind()
    {
        string[] screens = [.. ScreenAttribute.All.Select(screen => screen.Name)];
        foreach (string screen in screens) OpenAndClose(screen, WarmUp);
        if (Grown(screens, Rounds).Count == 0) return;
        // Something did: find out where.
        foreach (string screen in screens) Assert.Empty(Grown([screen], Rounds / 10).Select(what => $"{screen} leaves {what}"));
    }

    /// <summary>What there is more of after opening and closing some screens, at least one in every fourth round.</summary>
    private List<string> Grown(string[] screens, int rounds)
    {
        Dictionary<string, int> before = ObjectCensus.Take();
        foreach (string screen in screens) OpenAndClose(screen, rounds);
        // What ends by itself gets the time for it.
        _game.Online.App.Step(3);
        return [.. from entry in ObjectCensus.Take()
            let more = entry.Value - before.GetValueOrDefault(entry.Key)
            where more >= rounds / 4
            select $"{more} {entry.Key}"];
    }

    private void OpenAndClose(string screen, int times)
    {
        for (int i = 0; i < times; i++)
        {
            (string, object?)[] parameters = Parameters.GetValueOrDefault(screen)?.Invoke() ?? [];
            UITaskBase? task = UIManager.Instance.Open(screen, push: i % 2 == 0, parameters);
            Assert.NotNull(task);
            if (i % 10 == 0) _game.Online.App.Step();
            UIManager.Instance.CloseUI(task);
            if (i % 100 == 99) Answered();
        }
        Answered();
    }

    /// <summary>Waits for all that the screens asked: the server answers in turn.</summary>
    private void Answered()
    {
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        _game.Online.App.Step();
    }
}
