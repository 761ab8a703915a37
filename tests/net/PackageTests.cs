/*
 * Pins down the wire format by comparing frames with bytes written out as hex. `Frames` runs
 * requests and replies through their encoders, while the remaining tests decode frames that
 * `ReadFrame` has parsed. The first number of a frame is its total length, itself included, with
 * the lowest byte first, so 0c000000 stands for 12 bytes.
 */
namespace VelkGame.Tests;

/// <summary>The exact bytes of each type of frame.</summary>
public class PackageTests
{
    private const string Key = "0123456789abcdefXYZ";

    private const string Reply = "20000000 2f000000 00000000 10000000 fabca96f5e4695d4c378a43997abf27c";

    private const string ZipReply =
        "30000000 02000000 06000000 20000000 aa534591f7dd99038f5bce43856e9a1f193b8a6515d6c965b6578015b17a68f6";

    public static TheoryData<string, byte[]> Frames => new()
    {
        {
            "21000000 23000000 15000000 00 0200 3432 7fd7356ff4e71b3e4c68191f849769b1",
            PackageProtobuf.EncodePackage([0xE2, 0x12, 0], "42", 0, Key)
        },
        { Reply, PackageProtobuf.WriteReply([0x08, 0x80, 0xC4, 0x9F, 0xD5, 0x0C], Key) },
        {
            "29000000 01000000 03000000 343200 02000000 3100 04000000 6b657900 08000000 302e302e302e3000",
            PackageLogin.EncodePackage("42", "1", "key", "")
        },
        { "12000000 22000000 06000000 313030303000", PackagePing.EncodePackage("10000") },
        { "08000000 2e000000", PackagePing.WriteReply() },
        { "0c000000 19000000 02000000", PackageKickOut.Write(2) },
    };

    [Theory]
    [MemberData(nameof(Frames))]
    public void Frames_consist_of_the_expected_bytes(string hex, byte[] frame) => Assert.Equal(ParseHex(hex), frame);

    [Fact]
    public void Compressed_reply_has_the_same_content_as_an_uncompressed_one()
    {
        byte[]? uncompressed = PackageProtobuf.DecodePackage(ReadFrame(ParseHex(Reply)), Key, out int errCode);
        byte[]? decompressed = PackageProtobuf.DecodeZipPackage(ReadFrame(ParseHex(ZipReply)), Key);
        Assert.Equal(0, errCode);
        // The content 80 C4 9F D5 0C is the varint 3,400,000,000. Zigzag encoding doubles positive
        // numbers, so the time is 1,700,000,000.
        Assert.Equal(1_700_000_000, ProtocolSerializer.Read<Server.ServerMessage>(uncompressed).serverTime);
        Assert.Equal(uncompressed, decompressed);
    }

    [Fact]
    public void Compressed_reply_with_the_wrong_size_is_ignored()
    {
        // The lowest byte of the frame's third number, which is the size after decompression:
        // 06000000 for six bytes of content. The test tries one byte too few and one too many.
        const int sizeIndex = 8;
        byte[] frame = ParseHex(ZipReply);
        foreach (byte wrongSize in (byte[])[5, 7])
        {
            frame[sizeIndex] = wrongSize;
            Assert.Null(PackageProtobuf.DecodeZipPackage(ReadFrame(frame), Key));
        }
    }

    [Fact]
    public void Large_replies_are_compressed()
    {
        var data = new byte[100_000];
        byte[] frame = PackageProtobuf.WriteReply(data, Key);
        // 100,000 zero bytes can only get this small through compression.
        Assert.InRange(frame.Length, 1, 2000);
        Assert.Equal(data, PackageProtobuf.DecodeZipPackage(ReadFrame(frame), Key));
    }

    private static byte[] ParseHex(string hex) => Convert.FromHexString(hex.Replace(" ", ""));

    private static Frame ReadFrame(byte[] bytes)
    {
        Assert.True(Frame.TryRead(bytes, out Frame frame, out int length));
        // The frame must use up the whole input, so a wrong length in its first number is noticed
        // here.
        Assert.Equal(bytes.Length, length);
        return frame;
    }
}
