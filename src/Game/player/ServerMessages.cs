using Common;

namespace VelkGame;

/// <summary>Subscriptions to what the server sends, by the type of the reply or push.</summary>
public static class ServerMessages
{
    /// <summary>
    /// Calls <paramref name="handler"/> with each successful reply of its type. Any other result goes to
    /// <paramref name="onFailure"/>, or to the log.
    /// </summary>
    public static void On<TReply>(Action<TReply> handler, Action<RESULT>? onFailure = null) where TReply : Record, IReply =>
        MessagePublisher.Instance.Subscribe<TReply>(reply =>
        {
            if (reply.result == RESULT.RESULT_SUCCESS) handler(reply);
            else (onFailure ?? LogError)(reply.result);
        });

    public static void LogError(RESULT result) => Debug.LogError(result);

    /// <summary>Tells the player why the server refused.</summary>
    public static void ShowError(RESULT result) => TipsUtil.OpenTips(GetErrorKey(result));

    /// <summary>The key of a refusal's words. A newer server may have reasons that have none here.</summary>
    public static string GetErrorKey(RESULT result) => $"{(Enum.IsDefined(result) ? result : RESULT.RESULT_FAIL)}";
}
