using System.Diagnostics;
using VelkGame.LocalServer;

namespace VelkGame.Tests;

/// <summary>
/// Starts local servers that live the same seconds as the game, however busy the machine is: time goes on when the server has
/// answered and other threads have drawn what they draw. A server that a test keeps from sending isn't waited for.
/// </summary>
internal static class Lockstep
{
    private static readonly TimeSpan longest = TimeSpan.FromSeconds(30);

    public static GameServer Serve(this HeadlessApp app, string saveFile)
    {
        var server = new GameServer(saveFile, time: app.App.Clock, random: new Random(1));
        app.Stepped += () =>
        {
            if (server.Faults.BeforeSending != null) return;
            bool goesOn = SpinWait.SpinUntil(() => !NetworkManager.Instance.IsServersTurn && !Pictures.Busy, longest);
            Assert.True(goesOn, "The server is silent, or a drawing never ends");
        };
        return server;
    }

    /// <summary>Lets a site answer the game's web requests while time stands still.</summary>
    public static void Serve(HttpMessageHandler site) => Web.AnswerFrom(new PromptSite(site));

    /// <summary>Runs frames until something is so.</summary>
    public static void Until(this HeadlessApp app, Func<bool> condition)
    {
        var watch = Stopwatch.StartNew();
        while (!condition())
        {
            Assert.True(watch.Elapsed < TimeSpan.FromMinutes(1), "The awaited never happened");
            app.Step();
        }
    }

    private sealed class PromptSite(HttpMessageHandler site) : DelegatingHandler(site)
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            var answer = Task.Run(() => base.SendAsync(request, cancel), cancel);
            Task.WaitAny(answer);
            return answer;
        }
    }
}
