using System.Text;

namespace VelkGame;

/// <summary>The game's one way to web addresses.</summary>
public static class Web
{
    /// <summary>More than the longest answer that makes sense: one without end must not fill the memory.</summary>
    private const int MostBytes = 1 << 20;

    private const double Patience = 10;

    private static HttpMessageHandler _site = new SocketsHttpHandler { PooledConnectionLifetime = TimeSpan.FromMinutes(5) };

    /// <summary>Lets something else than the network answer all requests.</summary>
    public static void AnswerFrom(HttpMessageHandler site) => _site = site;

    public static WebAnswer Get(string address) => new(() => Client().GetAsync(address));

    /// <summary>Posts a text as the login site wants it: under the type of a form, whatever it is.</summary>
    /// <param name="seconds">After which nobody waits for the answer any longer.</param>
    public static WebAnswer Post(string address, string body, double seconds = Patience) => new(
        () => Client(seconds).PostAsync(address, new StringContent(body, Encoding.UTF8, "application/x-www-form-urlencoded")));

    public static WebAnswer PostForm(string address, params IEnumerable<KeyValuePair<string, string>> fields) =>
        new(() => Client().PostAsync(address, new FormUrlEncodedContent(fields)));

    private static HttpClient Client(double seconds = Patience) =>
        new(_site, disposeHandler: false) { Timeout = TimeSpan.FromSeconds(seconds), MaxResponseContentBufferSize = MostBytes };
}

/// <summary>The answer to a web request, which a routine can wait for. No address at all fails like a silent one.</summary>
public sealed class WebAnswer(Func<Task<HttpResponseMessage>> ask) : IPolled
{
    private readonly Task<(string Text, string? Refusal)> _answer = Read(ask);

    public bool Done => _answer.IsCompleted;

    /// <summary>Something has answered, if only to refuse.</summary>
    public bool HasCome => _answer.IsCompletedSuccessfully;

    /// <summary>What kept the answer away, or how the site refused; null if it did what it was asked for.</summary>
    public string? Error =>
        _answer.IsFaulted ? _answer.Exception.InnerException!.Message
        : _answer.IsCanceled ? "no answer in time" : HasCome ? _answer.Result.Refusal : null;

    /// <summary>Empty without an answer.</summary>
    public string Text => HasCome ? _answer.Result.Text : "";

    private static async Task<(string, string?)> Read(Func<Task<HttpResponseMessage>> ask)
    {
        using HttpResponseMessage response = await ask().ConfigureAwait(false);
        string text = await response.Content.ReadAsStringAsync().ConfigureAwait(false);
        return (text, response.IsSuccessStatusCode ? null : $"{(int)response.StatusCode} {response.ReasonPhrase}");
    }
}
