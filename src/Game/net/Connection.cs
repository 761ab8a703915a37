using System.Net;
using System.Net.Sockets;

namespace VelkGame;

/// <summary>One socket to the game server with the bytes on their way in and out. They end with it.</summary>
public sealed class Connection : IDisposable
{
    private readonly Socket _socket;
    private readonly ReceiveBuffer _received = new();
    private readonly Queue<byte[]> _toSend = new();
    private int _sent;

    private Connection(Socket socket)
    {
        _socket = socket;
        _socket.Blocking = false;
        _socket.NoDelay = true;
    }

    /// <summary>Dials a server; fails with a <see cref="SocketException"/> or <see cref="OperationCanceledException"/>.</summary>
    public static async Task<Connection> Dial(IPEndPoint server, CancellationToken cancel)
    {
        var socket = new Socket(server.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            await socket.ConnectAsync(server, cancel);
            return new Connection(socket);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    /// <summary>When the first frame was sent after which nothing has come; null while the server owes no sign of life.</summary>
    public double? AskedAt { get; private set; }

    public void Send(byte[] frame)
    {
        AskedAt ??= App.Current.Clock.UnscaledTime;
        _toSend.Enqueue(frame);
    }

    /// <summary>Gives the socket all that it takes now. False if it took nothing although it was ready.</summary>
    public bool Flush()
    {
        while (_toSend.TryPeek(out byte[]? frame) && _socket.Poll(0, SelectMode.SelectWrite))
        {
            int count = _socket.Send(frame.AsSpan(_sent), SocketFlags.None, out SocketError error);
            if (error == SocketError.WouldBlock) return true;
            if (error != SocketError.Success) throw new SocketException((int)error);
            if (count == 0) return false;
            _sent += count;
            if (_sent < frame.Length) continue;
            _toSend.Dequeue();
            _sent = 0;
        }
        return true;
    }

    /// <summary>
    /// Takes some of what has come and counts it: 0 if the server closed the connection, -1 if nothing is there.
    /// </summary>
    public int Receive()
    {
        if (!_socket.Poll(0, SelectMode.SelectRead)) return -1;
        int count = _socket.Receive(_received.GetMemory().Span, SocketFlags.None, out SocketError error);
        if (error == SocketError.WouldBlock) return -1;
        if (error != SocketError.Success) throw new SocketException((int)error);
        _received.Advance(count);
        AskedAt = null;
        return count;
    }

    /// <summary>Whether all has been sent and nothing has come.</summary>
    public bool IsQuiet => _toSend.Count == 0 && !_socket.Poll(0, SelectMode.SelectRead);

    public bool TryTake(out Frame frame) => _received.TryReadFrame(out frame);

    public void Dispose() => _socket.Dispose();
}
