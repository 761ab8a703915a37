using System.Text;

namespace VelkGame;

/// <summary>The game's one way to web addresses.</summary>
public static class Web
{
    /// <summary>More than the longest answer that makes sense: one without end must not fill the memory.</summary>
    private const int MostBytes = 1 << 20;

    private static HttpClient _client = Open(new SocketsHttpHandler { PooledConnectionLifetime = TimeSpan.FromMinutes(5) });

    /// <summary>Lets something else than the network answer all requests.</summary>
    public static void AnswerFrom(HttpMessageHandler site) => _client = Open(site);

    public static WebAnswer Get(string address) => new(() => _client.GetAsync(address));

    /// <summary>Posts a text as the login site wants it: under the type of a form, whatever it is.</summary>
    public static WebAnswer Post(string address, string body) =>
        new(() => _client.PostAsync(address, new StringContent(body, Encoding.UTF8, "application/x-www-form-urlencoded")));

    public static WebAnswer PostForm(string address, params IEnumerable<KeyValuePair<string, string>> fields) =>
        new(() => _client.PostAsync(address, new FormUrlEncodedContent(fields)));

    private static HttpClient Open(HttpMessageHandler handler) =>
        new(handler) { Timeout = TimeSpan.FromSeconds(10), MaxResponseContentBufferSize = MostBytes };
}

/// <summary>The answer to a web request, which a routine can wait for. No address at all fails like a silent one.</summary>
public sealed class WebAnswer(Func<Task<HttpResponseMessage>> ask) : IPolled
{
    private readonly Task<string> _text = Read(ask);

    public bool Done => _text.IsCompleted;

    /// <summary>What kept the answer away; null if it has come.</summary>
    public string? Error =>
        _text.IsFaulted ? _text.Exception.InnerException!.Message : _text.IsCanceled ? "no answer in time" : null;

    /// <summary>Empty without an answer.</summary>
    public string Text => _text.IsCompletedSuccessfully ? _text.Result : "";

    private static async Task<string> Read(Func<Task<HttpResponseMessage>> ask)
    {
        using HttpResponseMessage response = await ask().ConfigureAwait(false);
        response.EnsureSuccessStatusCode();
        return await response.Content.ReadAsStringAsync().ConfigureAwait(false);
    }
}
