using System.Text;

namespace VelkGame;

/// <summary>The game's one way to web addresses.</summary>
public static class Web
{
    /// <summary>More than the longest answer that makes sense: one without end must not fill the memory.</summary>
    private const int MaxReplyBytes = 1 << 20;

    private const double DefaultTimeout = 10;

    private static HttpMessageHandler _site = new SocketsHttpHandler { PooledConnectionLifetime = TimeSpan.FromMinutes(5) };

    /// <summary>Lets something else than the network answer all requests.</summary>
    public static void UseHandler(HttpMessageHandler site) => _site = site;

    public static WebReply Get(string address) => new(() => Client().GetAsync(address));

    /// <summary>Posts a text as the login site wants it: under the type of a form, whatever it is.</summary>
    /// <param name="seconds">After which nobody waits for the answer any longer.</param>
    public static WebReply Post(string address, string body, double seconds = DefaultTimeout) => new(
        () => Client(seconds).PostAsync(address, new StringContent(body, Encoding.UTF8, "application/x-www-form-urlencoded")));

    public static WebReply PostForm(string address, params IEnumerable<KeyValuePair<string, string>> fields) =>
        new(() => Client().PostAsync(address, new FormUrlEncodedContent(fields)));

    private static HttpClient Client(double seconds = DefaultTimeout) =>
        new(_site, disposeHandler: false)
        {
            Timeout = TimeSpan.FromSeconds(seconds),
            MaxResponseContentBufferSize = MaxReplyBytes,
        };
}

/// <summary>The answer to a web request, which a routine can wait for. No address at all fails like a silent one.</summary>
public sealed class WebReply(Func<Task<HttpResponseMessage>> ask) : IWaitable
{
    private readonly Task<(string Text, string? Refusal)> _answer = Read(ask);

    public bool Done => _answer.IsCompleted;

    /// <summary>Something has answered, if only to refuse.</summary>
    public bool HasArrived => _answer.IsCompletedSuccessfully;

    /// <summary>What kept the answer away, or how the site refused; null if it did what it was asked for.</summary>
    public string? Error =>
        _answer.IsFaulted ? _answer.Exception.InnerException!.Message
        : _answer.IsCanceled ? "no answer in time" : HasArrived ? _answer.Result.Refusal : null;

    /// <summary>Empty without an answer.</summary>
    public string Text => HasArrived ? _answer.Result.Text : "";

    private static async Task<(string, string?)> Read(Func<Task<HttpResponseMessage>> ask)
    {
        using HttpResponseMessage response = await ask().ConfigureAwait(false);
        string text = await response.Content.ReadAsStringAsync().ConfigureAwait(false);
        return (text, response.IsSuccessStatusCode ? null : $"{(int)response.StatusCode} {response.ReasonPhrase}");
    }
}
