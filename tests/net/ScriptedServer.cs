/*
 * Accepts clients in a background task, sends them the given bytes and then closes the connection
 * or keeps it open until `Dispose`. The loop has no exit of its own: disposing the listener makes
 * the pending accept fail, which ends it.
 */
using System.Net;
using System.Net.Sockets;

namespace VelkGame.Tests;

/// <summary>A server that always sends the same bytes to each client.</summary>
public sealed class ScriptedServer : IDisposable
{
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly List<Socket> _clients = [];

    public ScriptedServer(byte[] data, bool closes = false)
    {
        _listener.Start();
        _ = Task.Run(async () =>
        {
            while (true)
            {
                Socket client = await _listener.AcceptSocketAsync();
                client.Send(data);
                if (closes)
                    client.Dispose();
                else
                    lock (_clients) _clients.Add(client);
                // Counted after sending, so a test that sees the new number knows that the data
                // was sent.
                Connections++;
            }
        });
    }

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;
    public int Connections { get; private set; }

    public void Dispose()
    {
        _listener.Dispose();
        lock (_clients) _clients.ForEach(client => client.Dispose());
    }
}
