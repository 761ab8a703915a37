/*
 * Opens and closes each screen in ScreenAttribute.All many times and compares the object counts of
 * ObjectCounter before and after. All screens are first checked together, because one comparison
 * is enough if nothing grows; only then is each screen checked alone to name the culprit. Replies
 * and animations have to finish before counting, or objects in use would look like leaks.
 */
using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
[Trait("Category", "Slow")]
public sealed class SoakTests : IDisposable
{
    /// <summary>
    /// The joint run reports a type that gains 1000 / 4 = 250 objects. The runs of single screens
    /// use 100 rounds, so 25 are enough there.
    /// </summary>
    private const int Rounds = 1000, WarmUp = 30;

    private readonly PlayerGame _game = new();

    /// <summary>Parameters of screens that can't be opened without them.</summary>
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
    public void Opening_and_closing_screens_repeatedly_does_not_leak_memory()
    {
        string[] screens = [.. ScreenAttribute.All.Select(screen => screen.Name)];
        // Objects that are created once and then kept, such as reused screens, have to exist
        // before the first count.
        foreach (string screen in screens) OpenAndClose(screen, WarmUp);
        bool hasLeaks = FindLeaks(screens, Rounds).Count > 0;
        if (!hasLeaks) return;

        // Find out which screens cause the leaks.
        foreach (string screen in screens)
        {
            List<string> leaks = FindLeaks([screen], Rounds / 10);
            Assert.Empty(leaks.Select(leak => $"{screen} leaks {leak}"));
        }
    }

    /// <summary>Returns the types that leak, which means that they gain at least one object every four rounds.</summary>
    private List<string> FindLeaks(string[] screens, int rounds)
    {
        Dictionary<string, int> before = ObjectCounter.CountObjects();
        foreach (string screen in screens) OpenAndClose(screen, rounds);
        // Let animations and timers finish.
        _game.Online.App.Step(3);
        // A type that is missing from the first count starts at 0, so new types are found as well.
        return [.. from entry in ObjectCounter.CountObjects()
            let more = entry.Value - before.GetValueOrDefault(entry.Key)
            where more >= rounds / 4
            select $"{more} {entry.Key}"];
    }

    private void OpenAndClose(string screen, int times)
    {
        for (int i = 0; i < times; i++)
        {
            (string, object?)[] parameters = Parameters.GetValueOrDefault(screen)?.Invoke() ?? [];
            // Alternate between normal screens and pop-ups.
            UITaskBase? task = UIManager.Instance.Open(screen, push: i % 2 == 0, parameters);
            Assert.NotNull(task);
            // Runs a frame with the screen open in every tenth round; the other rounds close it
            // before any frame.
            if (i % 10 == 0) _game.Online.App.Step();
            UIManager.Instance.CloseUI(task);
            // Keeps requests from piling up. The 30 rounds of the warm-up never get here and rely
            // on the wait after the loop.
            if (i % 100 == 99) WaitForReplies();
        }
        WaitForReplies();
    }

    private void WaitForReplies()
    {
        _game.Online.WaitForReplies();
        _game.Online.App.Step();
    }
}
