using System.Net;
using System.Net.Sockets;
using Client;
using Server;

namespace VelkGame.Tests;

/// <summary>
/// A game server with replies from a test: none, one or several for each request. Instead of a reply, null sends an error that
/// ends the connection.
/// </summary>
public sealed class ReplyingServer : IDisposable
{
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly Func<ClientMessage, ServerMessage?[]> _getReplies;
    private Socket? _client;

    public ReplyingServer(Func<ClientMessage, ServerMessage?[]> answer)
    {
        _getReplies = answer;
        _listener.Start();
        _ = Task.Run(async () =>
        {
            while (true) _ = Serve(_client = await _listener.AcceptSocketAsync());
        });
    }

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    /// <summary>The code of the errors.</summary>
    public int ErrorCode { get; set; } = 7;

    /// <summary>Whether the server answers pings.</summary>
    public bool AnswersPings { get; set; } = true;

    public void Disconnect() => _client!.Dispose();

    public void Dispose()
    {
        _listener.Dispose();
        _client?.Dispose();
    }

    private async Task Serve(Socket client)
    {
        var received = new ReceiveBuffer();
        string key = "";
        while (await client.ReceiveAsync(received.GetMemory()) is var count and > 0)
        {
            received.Advance(count);
            while (received.TryReadFrame(out Frame frame))
            {
                if (frame.Command == PackagePing.cmd && AnswersPings) client.Send(PackagePing.WriteReply());
                if (frame.Command == PackageLogin.cmd) key = PackageLogin.Read(frame).SessionKey;
                if (frame.Command != PackageProtobuf.cmd) continue;
                var request = ProtocolSerializer.Read<ClientMessage>(PackageProtobuf.ReadRequest(frame, key));
                foreach (ServerMessage? answer in _getReplies(request))
                    client.Send(answer == null ? PackageProtobuf.WriteError(ErrorCode)
                        : PackageProtobuf.WriteReply(ProtocolSerializer.Write(answer), key));
            }
        }
    }
}
