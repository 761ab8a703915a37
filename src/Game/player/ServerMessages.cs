using Common;

namespace VelkGame;

/// <summary>Subscribes to server messages by type, and tells the player about errors.</summary>
public static class ServerMessages
{
    /// <summary>
    /// Subscribes to successful replies of the given type. Errors are passed to <paramref name="onFailure"/>, or logged if
    /// there's no such callback.
    /// </summary>
    public static void On<TReply>(Action<TReply> handler, Action<RESULT>? onFailure = null) where TReply : Record, IReply =>
        MessagePublisher.Instance.Subscribe<TReply>(reply =>
        {
            if (reply.result == RESULT.RESULT_SUCCESS) handler(reply);
            else (onFailure ?? LogError)(reply.result);
        });

    public static void LogError(RESULT result) => Debug.LogError(result);

    /// <summary>Tells the player why the server has refused a request.</summary>
    public static void ShowError(RESULT result) => TipsUtil.OpenTips(GetErrorKey(result));

    /// <summary>Returns the key of an error message. Unknown errors get a general message.</summary>
    public static string GetErrorKey(RESULT result) => $"{(Enum.IsDefined(result) ? result : RESULT.RESULT_FAIL)}";
}
