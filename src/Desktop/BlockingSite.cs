namespace VelkGame.Desktop;

/// <summary>
/// Blocks the game until the login site has replied, so that game time doesn't pass while it waits on a busy computer.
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
