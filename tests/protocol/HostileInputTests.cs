/*
 * Damages valid messages and frames at random and checks that reading them ends in a result or an
 * InvalidDataException, and that memory use stays in proportion to the input. Another exception
 * escapes IgnoreInvalidData and fails the test. Damage and the record generator share one seeded
 * Random, and each test gets a new instance of the class, so a failing round comes back in the
 * next run. Two tests use fixed input instead: frames cut at all possible places, and a long run
 * of tiny fields.
 */
using Client;
using Server;

namespace VelkGame.Tests;

/// <summary>
/// Reads damaged data on the client and the server. For a long run: HOSTILE_ROUNDS=1000000 ./test --filter HostileInputTests
/// </summary>
[Collection("Game")]
public sealed class HostileInputTests : IDisposable
{
    /// <summary>
    /// Writes and reads the frames alike, so that a frame whose damage spares the content is
    /// decoded and reaches the serializer.
    /// </summary>
    private const string Key = "0123456789abcdef";

    /// <summary>
    /// Read once for the class. A value that isn't a number makes int.Parse throw, which fails the
    /// tests instead of falling back to 20000.
    /// </summary>
    private static readonly int Rounds = int.Parse(Environment.GetEnvironmentVariable("HOSTILE_ROUNDS") ?? "20000");

    private readonly RandomRecords _records = new(1);

    /// <summary>
    /// Logger.Enable is static and outlives the test, so Dispose turns it on again.
    /// </summary>
    public HostileInputTests() => Logger.Enable = false;

    private Random Random => _records.Random;

    public void Dispose() => Logger.Enable = true;

    [Fact]
    public void Reading_damaged_messages_does_not_use_too_much_memory()
    {
        // The low density keeps the messages small. They are made once and reused in turn, since
        // Damage works on a copy.
        byte[][] messages =
            [.. Enumerable.Range(0, 200).Select(_ => ProtocolSerializer.Write(_records.Create<ServerMessage>(density: 0.02)))];
        for (int round = 0; round < Rounds; round++)
        {
            byte[] message = Damage(messages[round % messages.Length]);
            // Taken after Damage, whose own allocations must not count.
            long previousBytes = GC.GetAllocatedBytesForCurrentThread();
            IgnoreInvalidData(() => ProtocolSerializer.Read<ServerMessage>(message));
            long usedBytes = GC.GetAllocatedBytesForCurrentThread() - previousBytes;
            // The limit grows with the input: 100 bytes may cost 20,000 + 40,000 = 60,000. A
            // damaged length that claims a huge field must therefore not lead to an allocation of
            // that size. The message is printed in hex so that it can be replayed.
            Assert.True(usedBytes < 20_000 + 400 * message.Length, $"{usedBytes} bytes for {Convert.ToHexString(message)}");
        }
    }

    [Fact]
    public void Damaged_frames_do_not_crash_the_client_or_the_server()
    {
        // Covers both directions, with a reply of two bytes next to a larger one. ReadContent
        // knows a command for plain and one for zipped replies.
        byte[][] frames =
        [
            PackageLogin.EncodePackage("1", "2", Key, ""),
            PackageProtobuf.EncodePackage(ProtocolSerializer.Write(_records.Create<ClientMessage>(0.05)), "42", 0, Key),
            PackageProtobuf.WriteReply([0x08, 0x02], Key),
            PackageProtobuf.WriteReply(ProtocolSerializer.Write(_records.Create<ServerMessage>(0.2)), Key),
            PackageKickOut.Write(2),
        ];
        for (int round = 0; round < Rounds; round++)
        {
            var buffer = new ReceiveBuffer();
            // Three frames share a buffer, so a damaged length in one makes the reader start the
            // next in the wrong place.
            for (int i = 0; i < 3; i++) Receive(buffer, Damage(frames[Random.Next(frames.Length)]));
            // The first invalid frame ends the loop and the rest of the buffer is dropped. The
            // next round starts with a new one.
            IgnoreInvalidData(() =>
            {
                while (buffer.TryReadFrame(out Frame frame)) ReadContent(frame);
            });
        }
    }

    [Fact]
    public void Frames_are_complete_even_if_they_arrive_in_pieces()
    {
        byte[][] frames = [PackagePing.EncodePackage("1000"), PackageKickOut.Write(2), PackagePing.WriteReply()];
        byte[] stream = [.. frames.SelectMany(frame => frame)];
        // Tries each pair of cuts, equal ones included, so pieces can be empty. With both cuts at
        // 0, the whole stream arrives as the third piece.
        for (int first = 0; first <= stream.Length; first++)
        {
            for (int second = first; second <= stream.Length; second++)
            {
                int[] commands = ReadCommands(stream[..first], stream[first..second], stream[second..]);
                Assert.Equal([PackagePing.cmd, PackageKickOut.cmd, PackagePing.ReplyCmd], commands);
            }
        }
    }

    /// <summary>
    /// The first field is unknown to ItemManager, the second is an empty item.
    /// </summary>
    [Theory]
    [InlineData("a00601")]
    [InlineData("0a00")]
    public void Reading_many_tiny_fields_does_not_use_too_much_memory(string field)
    {
        byte[] fields = [.. Enumerable.Repeat(Convert.FromHexString(field), 1_000_000).SelectMany(bytes => bytes)];
        long previousBytes = GC.GetAllocatedBytesForCurrentThread();
        IgnoreInvalidData(() => ProtocolSerializer.Read<Common.ItemManager>(fields));
        // 64 << 20 is 67,108,864 bytes, about 67 for each of the million fields. Rejecting the
        // input is fine too.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - previousBytes, 0, 64 << 20);
    }

    /// <summary>
    /// Takes out complete frames after each piece. An incomplete rest has to stay in the buffer
    /// until the next piece arrives.
    /// </summary>
    private static int[] ReadCommands(params byte[][] pieces)
    {
        var buffer = new ReceiveBuffer();
        var commands = new List<int>();
        foreach (byte[] piece in pieces)
        {
            Receive(buffer, piece);
            while (buffer.TryReadFrame(out Frame frame)) commands.Add(frame.Command);
        }
        return [.. commands];
    }

    /// <summary>
    /// CopyTo throws if the buffer offers less room than the piece needs. The bytes count as
    /// received once Advance is called.
    /// </summary>
    private static void Receive(ReceiveBuffer buffer, byte[] bytes)
    {
        bytes.CopyTo(buffer.GetMemory());
        buffer.Advance(bytes.Length);
    }

    private static void ReadContent(Frame frame)
    {
        // Damage can produce other commands, which are skipped. A reply that decodes to null
        // matches no case and is skipped as well.
        switch (frame.Command)
        {
            case PackageLogin.cmd:
                PackageLogin.Read(frame);
                break;
            case PackageProtobuf.cmd:
                ProtocolSerializer.Read<ClientMessage>(PackageProtobuf.ReadRequest(frame, Key));
                break;
            case PackageProtobuf.ReplyCmd when PackageProtobuf.DecodePackage(frame, Key, out _) is { } reply:
                ProtocolSerializer.Read<ServerMessage>(reply);
                break;
            case PackageProtobuf.ZipReplyCmd when PackageProtobuf.DecodeZipPackage(frame, Key) is { } reply:
                ProtocolSerializer.Read<ServerMessage>(reply);
                break;
            case PackageKickOut.cmd:
                PackageKickOut.DecodePackage(frame);
                break;
        }
    }

    private static void IgnoreInvalidData(Action read)
    {
        try
        {
            read();
        }
        catch (InvalidDataException)
        {
        }
    }

    /// <summary>Changes some bytes, and sometimes removes or repeats a part.</summary>
    private byte[] Damage(byte[] original)
    {
        // A copy, because the callers use the same originals again in later rounds.
        var bytes = new List<byte>(original);
        // Makes 0 to 3 changes, so some data stays intact. The check of Count covers an empty
        // original, which has no position to change.
        for (int changes = Random.Next(4); changes > 0 && bytes.Count > 0; changes--)
        {
            int position = Random.Next(bytes.Count);
            int remaining = bytes.Count - position;
            switch (Random.Next(4))
            {
                case 0:
                    bytes[position] = (byte)Random.Next(256);
                    break;
                case 1:
                    // Flips a single bit, for example 0x08 to 0x0a, which turns a number field
                    // into one with a length.
                    bytes[position] ^= (byte)(1 << Random.Next(8));
                    break;
                case 2:
                    // Removes at most remaining - 1 bytes, so the list can't become empty here.
                    bytes.RemoveRange(position, Random.Next(remaining));
                    break;
                case 3:
                    // Repeats up to 29 bytes right before themselves: 3 bytes from position 2 turn
                    // "abcdef" into "abcdecdef".
                    int length = Random.Next(Math.Min(remaining, 30));
                    bytes.InsertRange(position, bytes.GetRange(position, length));
                    break;
            }
        }
        return [.. bytes];
    }
}
