using System.Net;
using System.Net.Sockets;

namespace VelkGame;

/// <summary>A connection to the game server, with buffers for what's sent and received.</summary>
public sealed class Connection : IDisposable
{
    private readonly Socket _socket;
    private readonly ReceiveBuffer _received = new();
    private readonly Queue<byte[]> _toSend = new();
    private int _sentBytes;

    private Connection(Socket socket)
    {
        _socket = socket;
        _socket.Blocking = false;
        _socket.NoDelay = true;
    }

    /// <summary>
    /// Connects to a server. Throws a <see cref="SocketException"/> or an <see cref="OperationCanceledException"/> if that fails.
    /// </summary>
    public static async Task<Connection> Open(IPEndPoint server, CancellationToken cancel)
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

    /// <summary>
    /// When the client started to wait for data from the server. Null if it hasn't sent anything since the last data arrived.
    /// </summary>
    public double? WaitingSince { get; private set; }

    public void Send(byte[] frame)
    {
        WaitingSince ??= App.Current.Clock.UnscaledTime;
        _toSend.Enqueue(frame);
    }

    /// <summary>
    /// Sends as much as the socket accepts right now. Returns false if the socket was ready, but accepted nothing.
    /// </summary>
    public bool Flush()
    {
        while (_toSend.TryPeek(out byte[]? frame) && _socket.Poll(microSeconds: 0, SelectMode.SelectWrite))
        {
            int count = _socket.Send(frame.AsSpan(_sentBytes), SocketFlags.None, out SocketError error);
            if (error == SocketError.WouldBlock) return true;
            if (error != SocketError.Success) throw new SocketException((int)error);
            if (count == 0) return false;

            _sentBytes += count;
            if (_sentBytes == frame.Length)
            {
                _toSend.Dequeue();
                _sentBytes = 0;
            }
        }
        return true;
    }

    /// <summary>
    /// Receives data, if there is any. Returns the number of bytes, 0 if the server has closed the connection, or -1 if there's
    /// no data.
    /// </summary>
    public int Receive()
    {
        if (!_socket.Poll(microSeconds: 0, SelectMode.SelectRead)) return -1;

        int count = _socket.Receive(_received.GetMemory().Span, SocketFlags.None, out SocketError error);
        if (error == SocketError.WouldBlock) return -1;
        if (error != SocketError.Success) throw new SocketException((int)error);

        _received.Advance(count);
        WaitingSince = null;
        return count;
    }

    /// <summary>Whether everything has been sent and no new data has arrived.</summary>
    public bool IsIdle => _toSend.Count == 0 && !_socket.Poll(microSeconds: 0, SelectMode.SelectRead);

    public bool TryReadFrame(out Frame frame) => _received.TryReadFrame(out frame);

    public void Dispose() => _socket.Dispose();
}
