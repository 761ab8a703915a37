namespace VelkGame.LocalServer;

/// <summary>Network problems that tests can cause. They affect what the server sends.</summary>
public sealed class NetworkFaults
{
    /// <summary>Awaited before anything is sent. All requests that arrive in the meantime are answered together.</summary>
    public Func<Task>? BeforeSending { get; set; }

    /// <summary>Splits messages into pieces of this size.</summary>
    public int MaxBytesPerSend { get; set; } = int.MaxValue;

    /// <summary>Closes the connection after this many bytes of the next reply. Happens once.</summary>
    public int? DisconnectAfterBytes { get; set; }

    /// <summary>Sends a kick-out with this reason instead of the next reply. Happens once.</summary>
    public int? KickOutReason { get; set; }

    /// <summary>Changes each reply, for example to leave out what other servers don't send.</summary>
    public Action<Server.ServerMessage>? EditReply { get; set; }
}
