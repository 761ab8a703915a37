using System.Net;
using System.Net.Sockets;
using Client;
using Server;

namespace VelkGame.Tests;

/// <summary>
/// A game server with replies from a test: none, one or several for each request. If a reply is null, the server sends an error
/// instead, which ends the connection. It runs on the test's thread whenever <see cref="Process"/> is called.
/// </summary>
public sealed class ReplyingServer : IDisposable
{
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly List<ConnectedClient> _clients = [];
    private readonly Func<ClientMessage, ServerMessage?[]> _getReplies;
    private bool _isDisposed;

    public ReplyingServer(Func<ClientMessage, ServerMessage?[]> getReplies)
    {
        _getReplies = getReplies;
        _listener.Start();
    }

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    /// <summary>The error code that's sent instead of a reply.</summary>
    public int ErrorCode { get; set; } = 7;

    /// <summary>Whether the server answers pings.</summary>
    public bool AnswersPings { get; set; } = true;

    /// <summary>Accepts new clients and answers everything that has arrived. Returns false if there was nothing to do.</summary>
    public bool Process()
    {
        if (_isDisposed) return false;

        bool hasNewClient = _listener.Pending();
        if (hasNewClient) _clients.Add(new ConnectedClient(_listener.AcceptSocket()));

        ConnectedClient[] waiting = [.. _clients.Where(client => client.Socket.Available > 0)];
        foreach (ConnectedClient client in waiting) Answer(client);
        return hasNewClient || waiting.Length > 0;
    }

    /// <summary>Ends the latest connection.</summary>
    public void Disconnect()
    {
        _clients[^1].Socket.Dispose();
        _clients.RemoveAt(_clients.Count - 1);
    }

    public void Dispose()
    {
        _isDisposed = true;
        _listener.Dispose();
        _clients.ForEach(client => client.Socket.Dispose());
    }

    private void Answer(ConnectedClient client)
    {
        int count = client.Socket.Receive(client.Received.GetMemory().Span);
        client.Received.Advance(count);
        while (client.Received.TryReadFrame(out Frame frame))
        {
            switch (frame.Command)
            {
                case PackageLogin.cmd:
                    client.Key = PackageLogin.Read(frame).SessionKey;
                    break;
                case PackagePing.cmd when AnswersPings:
                    client.Send(PackagePing.WriteReply());
                    break;
                case PackageProtobuf.cmd:
                    var request = ProtocolSerializer.Read<ClientMessage>(PackageProtobuf.ReadRequest(frame, client.Key));
                    foreach (ServerMessage? reply in _getReplies(request)) client.Send(Encode(reply, client.Key));
                    break;
            }
        }
    }

    private byte[] Encode(ServerMessage? reply, string key) => reply == null
        ? PackageProtobuf.WriteError(ErrorCode)
        : PackageProtobuf.WriteReply(ProtocolSerializer.Write(reply), key);

    private sealed class ConnectedClient(Socket socket)
    {
        public Socket Socket { get; } = socket;
        public ReceiveBuffer Received { get; } = new();
        public string Key { get; set; } = "";

        /// <summary>Sends data, unless the client has already closed the connection.</summary>
        public void Send(byte[] frame) => Socket.Send(frame, SocketFlags.None, out _);
    }
}
