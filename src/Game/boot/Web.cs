using System.Text;

namespace VelkGame;

/// <summary>Sends the game's web requests.</summary>
public static class Web
{
    /// <summary>Maximum size of a reply, so that an endless one can't fill the memory.</summary>
    private const int MaxReplyBytes = 1 << 20;

    private const double DefaultTimeout = 10;

    private static HttpMessageHandler _site = new SocketsHttpHandler { PooledConnectionLifetime = TimeSpan.FromMinutes(5) };

    /// <summary>Replaces the network, for example with the local login site.</summary>
    public static void UseHandler(HttpMessageHandler site) => _site = site;

    public static WebReply Get(string address) => new(() => CreateClient().GetAsync(address));

    /// <summary>Posts text to the login site. It's sent with the content type of a form, which the site expects.</summary>
    /// <param name="seconds">Timeout in seconds.</param>
    public static WebReply Post(string address, string body, double seconds = DefaultTimeout)
    {
        const string formType = "application/x-www-form-urlencoded";
        return new(() => CreateClient(seconds).PostAsync(address, new StringContent(body, Encoding.UTF8, formType)));
    }

    public static WebReply PostForm(string address, params IEnumerable<KeyValuePair<string, string>> fields) =>
        new(() => CreateClient().PostAsync(address, new FormUrlEncodedContent(fields)));

    private static HttpClient CreateClient(double seconds = DefaultTimeout) =>
        new(_site, disposeHandler: false)
        {
            Timeout = TimeSpan.FromSeconds(seconds),
            MaxResponseContentBufferSize = MaxReplyBytes,
        };
}

/// <summary>The reply to a web request, which a routine can wait for.</summary>
public sealed class WebReply(Func<Task<HttpResponseMessage>> sendRequest) : IWaitable
{
    private readonly Task<(string Text, string? Error)> _reply = SendAndRead(sendRequest);

    public bool Done => _reply.IsCompleted;

    /// <summary>Whether there's a reply, even if it's an error.</summary>
    public bool HasArrived => _reply.IsCompletedSuccessfully;

    /// <summary>The error message; null if the request was successful or hasn't finished.</summary>
    public string? Error
    {
        get
        {
            if (_reply.IsFaulted) return _reply.Exception.InnerException!.Message;
            if (_reply.IsCanceled) return "The request timed out";

            return HasArrived ? _reply.Result.Error : null;
        }
    }

    /// <summary>The reply's text; empty if no reply has arrived.</summary>
    public string Text => HasArrived ? _reply.Result.Text : "";

    private static async Task<(string, string?)> SendAndRead(Func<Task<HttpResponseMessage>> sendRequest)
    {
        using HttpResponseMessage response = await sendRequest().ConfigureAwait(false);
        string text = await response.Content.ReadAsStringAsync().ConfigureAwait(false);
        string? error = response.IsSuccessStatusCode ? null : $"{(int)response.StatusCode} {response.ReasonPhrase}";
        return (text, error);
    }
}
