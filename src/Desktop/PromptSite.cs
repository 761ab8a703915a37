namespace VelkGame.Desktop;

/// <summary>Lets a site answer the game's web requests while time stands still, however busy the machine is.</summary>
internal sealed class PromptSite(HttpMessageHandler site) : DelegatingHandler(site)
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        var answer = Task.Run(() => base.SendAsync(request, cancel), cancel);
        Task.WaitAny(answer);
        return answer;
    }
}
