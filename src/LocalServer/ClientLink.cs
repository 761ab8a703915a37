using System.Net.Sockets;
using Client;

namespace VelkGame.LocalServer;

/// <summary>A client's connection.</summary>
internal sealed class ClientLink(GameServer server, Socket socket)
{
    private const int LoginRefused = 101, MaxLoginBytes = 4096;

    private readonly ReceiveBuffer _received = new();
    private string? _cryptKey;
    private bool _isClosing;

    public void Close() => socket.Dispose();

    public async Task Run(CancellationToken end)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(end);
        limit.CancelAfter(TimeSpan.FromSeconds(10));
        try
        {
            socket.NoDelay = true;
            int strange = 0;
            while (!_isClosing && await socket.ReceiveAsync(_received.GetMemory(), limit.Token) is var count and > 0)
            {
                _received.Advance(count);
                var frames = new List<byte>();
                bool answersRequest = false;
                while (!_isClosing && _received.TryReadFrame(out Frame frame))
                {
                    frames.AddRange(ProcessFrame(frame));
                    answersRequest |= frame.Command == PackageProtobuf.cmd;
                }
                if (_cryptKey != null) limit.CancelAfter(Timeout.InfiniteTimeSpan);
                else if (!_isClosing && (strange += count) > MaxLoginBytes) break;
                if (frames.Count > 0) await Send(frames.ToArray(), answersRequest, end);
            }
        }
        catch (Exception e) when (e is SocketException or OperationCanceledException or ObjectDisposedException)
        {
            // The client disconnected, opened another connection, or didn't log in within ten seconds.
        }
        catch (InvalidDataException) when (_cryptKey == null)
        {
            // Some other program has connected, not the game.
        }
        catch (Exception e)
        {
            Debug.LogError($"The local server closes a connection: {e}");
        }
        finally
        {
            socket.Dispose();
        }
    }

    private byte[] ProcessFrame(Frame frame)
    {
        if (frame.Command == PackageLogin.cmd)
        {
            string sessionKey = PackageLogin.Read(frame).SessionKey;
            if (!server.TryConnect(this, sessionKey))
            {
                _isClosing = true;
                return PackageProtobuf.WriteError(LoginRefused);
            }
            _cryptKey = sessionKey;
            return [];
        }
        if (_cryptKey == null) throw new InvalidDataException("it didn't log in");
        switch (frame.Command)
        {
            case PackagePing.cmd:
                return server.GetUpdates(this) is { } news
                    ? [.. PackagePing.WriteReply(), .. PackageProtobuf.WriteReply(ProtocolSerializer.Write(news), _cryptKey)]
                    : PackagePing.WriteReply();
            case PackageProtobuf.cmd:
                var request = ProtocolSerializer.Read<ClientMessage>(PackageProtobuf.ReadRequest(frame, _cryptKey));
                return PackageProtobuf.WriteReply(ProtocolSerializer.Write(server.Handle(this, request)), _cryptKey);
            default:
                return [];
        }
    }

    private async Task Send(byte[] frames, bool answersRequest, CancellationToken end)
    {
        NetworkFaults faults = server.Faults;
        if (faults.BeforeSending is { } wait) await wait();
        if (faults.KickOutReason is { } reason)
        {
            faults.KickOutReason = null;
            frames = PackageKickOut.Write(reason);
        }
        if (answersRequest && faults.DisconnectAfterBytes is { } most && most < frames.Length)
        {
            faults.DisconnectAfterBytes = null;
            frames = frames[..most];
            _isClosing = true;
        }
        for (int sent = 0; sent < frames.Length;)
            sent += await socket.SendAsync(frames.AsMemory(sent, Math.Min(faults.MaxBytesPerSend, frames.Length - sent)), end);
    }
}
