namespace VelkGame.Desktop;

/// <summary>
/// Sends requests to the login site and blocks the game until the reply arrives. Otherwise, game time would pass during the wait,
/// which can be long on a busy computer.
/// </summary>
internal sealed class BlockingSite(HttpMessageHandler site) : DelegatingHandler(site)
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        var reply = Task.Run(() => base.SendAsync(request, cancel), cancel);
        Task.WaitAny(reply);
        return reply;
    }
}
