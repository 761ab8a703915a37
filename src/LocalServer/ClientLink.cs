using System.Net.Sockets;
using Client;

namespace VelkGame.LocalServer;

/// <summary>A connection to the game client. It processes the client's requests and sends the replies.</summary>
internal sealed class ClientLink(GameServer server, Socket socket)
{
    private const int LoginRefused = 101;
    private const int MaxLoginBytes = 4096;
    private static readonly TimeSpan LoginTimeout = TimeSpan.FromSeconds(10);

    private readonly ReceiveBuffer _received = new();
    private string? _cryptKey;
    private bool _isClosing;

    public void Close() => socket.Dispose();

    public async Task Run(CancellationToken shutdown)
    {
        using var timeout = CancellationTokenSource.CreateLinkedTokenSource(shutdown);
        timeout.CancelAfter(LoginTimeout);
        try
        {
            socket.NoDelay = true;
            int bytesBeforeLogin = 0;
            while (!_isClosing)
            {
                int count = await socket.ReceiveAsync(_received.GetMemory(), timeout.Token);
                if (count <= 0) break;

                _received.Advance(count);
                byte[] replies = ProcessFrames(out bool containsRequest);

                bool isLoggedIn = _cryptKey != null;
                if (isLoggedIn)
                {
                    timeout.CancelAfter(Timeout.InfiniteTimeSpan);
                }
                else if (!_isClosing)
                {
                    bytesBeforeLogin += count;
                    if (bytesBeforeLogin > MaxLoginBytes) break;
                }

                if (replies.Length > 0) await Send(replies, containsRequest, shutdown);
            }
        }
        catch (Exception e) when (e is SocketException or OperationCanceledException or ObjectDisposedException)
        {
            // The client disconnected, opened another connection, or didn't log in within ten seconds.
        }
        catch (InvalidDataException) when (_cryptKey == null)
        {
            // Some other program has connected instead of the game, so there's no error to log.
        }
        catch (Exception e)
        {
            Debug.LogError($"The local server closed a connection because of an error: {e}");
        }
        finally
        {
            socket.Dispose();
        }
    }

    /// <summary>Processes all frames that have arrived completely, and returns the replies.</summary>
    private byte[] ProcessFrames(out bool containsRequest)
    {
        var replies = new List<byte>();
        containsRequest = false;
        while (!_isClosing && _received.TryReadFrame(out Frame frame))
        {
            replies.AddRange(ProcessFrame(frame));
            if (frame.Command == PackageProtobuf.cmd) containsRequest = true;
        }
        return [.. replies];
    }

    private byte[] ProcessFrame(Frame frame)
    {
        if (frame.Command == PackageLogin.cmd) return LogIn(frame);
        if (_cryptKey == null) throw new InvalidDataException("The client hasn't logged in");

        switch (frame.Command)
        {
            case PackagePing.cmd:
                byte[] lostUpdates = WriteMessage(server.TakeLostUpdates(this));
                return [.. PackagePing.WriteReply(), .. lostUpdates, .. WriteMessage(server.GetUpdates(this))];
            case PackageProtobuf.cmd:
                var request = ProtocolSerializer.Read<ClientMessage>(PackageProtobuf.ReadRequest(frame, _cryptKey));
                return [.. WriteMessage(server.TakeLostUpdates(this)), .. WriteMessage(server.HandleMessage(this, request))];
            default:
                return [];
        }
    }

    /// <summary>Returns a frame with the message, or nothing if there's none.</summary>
    private byte[] WriteMessage(Server.ServerMessage? message) =>
        message == null ? [] : PackageProtobuf.WriteReply(ProtocolSerializer.Write(message), _cryptKey!);

    private byte[] LogIn(Frame frame)
    {
        string sessionKey = PackageLogin.Read(frame).SessionKey;
        bool isConnected = server.TryConnect(this, sessionKey);
        if (!isConnected)
        {
            _isClosing = true;
            return PackageProtobuf.WriteError(LoginRefused);
        }

        // Only a failed login gets a reply.
        _cryptKey = sessionKey;
        return [];
    }

    /// <summary>Sends frames to the client. Tests can delay them or split them into small pieces.</summary>
    private async Task Send(byte[] frames, bool containsReply, CancellationToken shutdown)
    {
        Func<Task>? wait = server.Faults.BeforeSending;
        if (wait != null) await wait();

        byte[] bytes = ApplyNetworkFaults(frames, containsReply);
        int sent = 0;
        while (sent < bytes.Length)
        {
            int size = Math.Min(server.Faults.MaxBytesPerSend, bytes.Length - sent);
            sent += await socket.SendAsync(bytes.AsMemory(sent, size), shutdown);
        }
    }

    /// <summary>
    /// Returns the frames to send. If a test simulates network problems, this can be a kick-out message or only a part of the
    /// frames.
    /// </summary>
    private byte[] ApplyNetworkFaults(byte[] frames, bool containsReply)
    {
        NetworkFaults faults = server.Faults;
        int? kickOutReason = faults.KickOutReason;
        if (kickOutReason != null)
        {
            faults.KickOutReason = null;
            frames = PackageKickOut.Write(kickOutReason.Value);
        }

        int? maxBytes = faults.DisconnectAfterBytes;
        bool mustDisconnect = containsReply && maxBytes < frames.Length;
        if (!mustDisconnect) return frames;

        faults.DisconnectAfterBytes = null;
        _isClosing = true;
        return frames[..maxBytes!.Value];
    }
}
