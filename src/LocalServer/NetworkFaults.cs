namespace VelkGame.LocalServer;

/// <summary>Network problems that tests can cause. They affect what the server sends.</summary>
public sealed class NetworkFaults
{
    /// <summary>
    /// Delays replies until the returned task is completed. All requests that arrive in the meantime are answered together.
    /// </summary>
    public Func<Task>? BeforeSending { get; set; }

    /// <summary>Maximum number of bytes to send at once. Longer messages are split.</summary>
    public int MaxBytesPerSend { get; set; } = int.MaxValue;

    /// <summary>Closes the connection after this many bytes of the next reply. This only happens once.</summary>
    public int? DisconnectAfterBytes { get; set; }

    /// <summary>Sends a kick-out with this reason instead of the next reply. This only happens once.</summary>
    public int? KickOutReason { get; set; }

    /// <summary>Changes each reply, for example to leave out what other servers don't send.</summary>
    public Action<Server.ServerMessage>? EditReply { get; set; }
}
