using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Synchronizes game time with the server and with background threads, so that tests don't depend on the computer's speed.
/// </summary>
internal static class Lockstep
{
    private const double MaxWait = 600;

    private static readonly TimeSpan maxFrameTime = TimeSpan.FromSeconds(30);

    private static readonly Func<Task> noDelay = () => Task.CompletedTask;

    /// <summary>Starts a local server. The game waits for its replies, except while a test delays them.</summary>
    public static GameServer StartServer(this HeadlessApp app, string saveFile)
    {
        var server = new GameServer(saveFile, time: app.App.Clock, random: new Random(1));
        app.WaitForBackgroundWork(IsServerSilent);
        return server;

        bool IsServerSilent()
        {
            Func<Task>? delay = server.Faults.BeforeSending;
            return delay == noDelay ? !NetworkManager.Instance.IsAwaitingReply : delay != null;
        }
    }

    /// <summary>
    /// Lets the game continue as soon as anything has arrived since the last request. Call this if some replies will be missing.
    /// Normally, each frame waits for all of them.
    /// </summary>
    public static void ExpectMissingReplies(this GameServer server) => server.Faults.BeforeSending = noDelay;

    /// <summary>
    /// Makes each frame wait until the server has replied, and until drawing and loading in the background are finished.
    /// </summary>
    /// <param name="isServerSilent">Returns whether a test is currently delaying the server's replies.</param>
    public static void WaitForBackgroundWork(this HeadlessApp app, Func<bool>? isServerSilent = null)
    {
        app.Stepped += () =>
        {
            bool isReady = SpinWait.SpinUntil(IsReady, maxFrameTime);
            Assert.True(isReady, "Timed out waiting for the server, drawing or loading");
        };

        bool IsReady()
        {
            if (Pictures.IsDrawing || !ProLoadPrefabMgr.Instance.ProLoadBasePrefabIsAllReady) return false;
            return isServerSilent?.Invoke() == true || !NetworkManager.Instance.MustWaitForServer;
        }
    }

    /// <summary>
    /// Runs frames until a condition is met. If that takes too long, the test fails with a screenshot and the text on the screen.
    /// </summary>
    public static void WaitUntil(this HeadlessApp app, Func<bool> condition)
    {
        bool isMet = app.StepUntil(condition, MaxWait);
        if (isMet) return;

        // The compiler names lambdas after their method: "<MethodName>b__0".
        string picture = Path.Combine(AppContext.BaseDirectory, condition.Method.Name.Trim('<').Split('>')[0] + ".png");
        app.SaveScreenshot(picture);
        string text = app.App.Root.VisibleText();
        Assert.Fail($"Timed out waiting for a condition. Screenshot: {picture}\nText on the screen: {text}");
    }
}
