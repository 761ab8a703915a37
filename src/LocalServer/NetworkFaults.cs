namespace VelkGame.LocalServer;

/// <summary>Troubles of the network that tests order. They apply to the frames that the server sends.</summary>
public sealed class NetworkFaults
{
    /// <summary>
    /// Waited for before anything is sent: a delay, or whatever the test decides. What came meanwhile is answered in one go.
    /// </summary>
    public Func<Task>? BeforeSending { get; set; }

    /// <summary>Sends so many bytes at a time.</summary>
    public int MaxBytesPerSend { get; set; } = int.MaxValue;

    /// <summary>Sends only so many bytes of the next answer to a request, then closes the connection. Happens once.</summary>
    public int? DisconnectAfterBytes { get; set; }

    /// <summary>Sends a kick-out with this reason in place of the next frames. Happens once.</summary>
    public int? KickOutReason { get; set; }

    /// <summary>Takes out of each answer what other servers don't tell.</summary>
    public Action<Server.ServerMessage>? EditReply { get; set; }
}
