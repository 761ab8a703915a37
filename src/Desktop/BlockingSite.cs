namespace VelkGame.Desktop;

/// <summary>
/// Blocks the game until the login site has replied. Otherwise, game time would pass while the game waits for a busy computer.
/// </summary>
internal sealed class BlockingSite(HttpMessageHandler site) : DelegatingHandler(site)
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        var answer = Task.Run(() => base.SendAsync(request, cancel), cancel);
        Task.WaitAny(answer);
        return answer;
    }
}
