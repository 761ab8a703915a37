using System.IO.Compression;
using System.Text;

namespace VelkGame;

// The types of frames that client and server exchange. The client uses EncodePackage and DecodePackage, and the server uses the
// other methods.

/// <summary>The first frame of a connection, which identifies the player.</summary>
public static class PackageLogin
{
    public const int cmd = 1;

    public static byte[] EncodePackage(string userid, string server, string sessionKey, string? version)
    {
        if (string.IsNullOrEmpty(version)) version = "0.0.0.0";
        return new FrameWriter(cmd)
            .WriteText(userid)
            .WriteText(server)
            .WriteText(sessionKey)
            .WriteText(version)
            .ToArray();
    }

    public static (string UserId, string Server, string SessionKey, string Version) Read(Frame frame) =>
        (frame.ReadText(), frame.ReadText(), frame.ReadText(), frame.ReadText());
}

/// <summary>A frame that keeps the connection open when there's nothing else to send.</summary>
public static class PackagePing
{
    public const int cmd = 34, ReplyCmd = 46;

    /// <param name="time">The client's Unix time in milliseconds.</param>
    public static byte[] EncodePackage(string time) => new FrameWriter(cmd).WriteText(time).ToArray();

    public static byte[] WriteReply() => new FrameWriter(ReplyCmd).ToArray();
}

/// <summary>A frame that tells the client that the server is ending the connection.</summary>
public static class PackageKickOut
{
    public const int cmd = 25;

    /// <summary>A reason that tells the client not to reconnect.</summary>
    public const int FinalReason = 5;

    public static byte[] Write(int reason) => new FrameWriter(cmd).WriteInt(reason).ToArray();

    public static int DecodePackage(Frame frame) => frame.ReadInt();
}

/// <summary>A frame that contains a request or a reply, encrypted with the session key.</summary>
public static class PackageProtobuf
{
    public const int cmd = 35, ReplyCmd = 47, ZipReplyCmd = 2;

    /// <summary>Maximum size of a reply after decompression, in bytes.</summary>
    public const int MaxDecompressedSize = 64 << 20;

    /// <summary>Replies that are longer than this number of bytes are compressed.</summary>
    private const int CompressionThreshold = 1024;

    /// <param name="uin">The player's account number.</param>
    /// <param name="mode">1 for the login, 0 for all other requests.</param>
    public static byte[] EncodePackage(ReadOnlySpan<byte> data, string uin, byte mode, string cryptKey)
    {
        byte[] account = Encoding.UTF8.GetBytes(uin);
        byte[] encrypted = Encrypt(data, cryptKey);
        int length = sizeof(byte) + sizeof(short) + account.Length + encrypted.Length;
        return new FrameWriter(cmd)
            .WriteInt(length)
            .WriteByte(mode)
            .WriteShort((short)account.Length)
            .WriteBytes(account)
            .WriteBytes(encrypted)
            .ToArray();
    }

    /// <summary>Returns the decrypted request.</summary>
    public static byte[] ReadRequest(Frame frame, string cryptKey)
    {
        frame.ReadInt(); // length
        frame.ReadByte(); // mode
        int accountLength = frame.ReadShort();
        frame.ReadBytes(accountLength);
        return Aes.AESEncrypt(frame.ReadRest(), cryptKey, "", enCrypt: false);
    }

    public static byte[] WriteReply(ReadOnlySpan<byte> data, string cryptKey)
    {
        const int success = 0;
        if (data.Length <= CompressionThreshold)
        {
            byte[] encrypted = Encrypt(data, cryptKey);
            return new FrameWriter(ReplyCmd)
                .WriteInt(success)
                .WriteInt(encrypted.Length)
                .WriteBytes(encrypted)
                .ToArray();
        }

        byte[] compressed = Encrypt(Compress(data), cryptKey);
        return new FrameWriter(ZipReplyCmd)
            .WriteInt(data.Length)
            .WriteInt(compressed.Length)
            .WriteBytes(compressed)
            .ToArray();
    }

    /// <summary>Creates a frame with an error code. The client closes the connection when it arrives.</summary>
    public static byte[] WriteError(int errCode) => new FrameWriter(ReplyCmd).WriteInt(errCode).ToArray();

    /// <summary>Returns the decrypted reply, or null if the server has sent an error.</summary>
    public static byte[]? DecodePackage(Frame frame, string cryptKey, out int errCode)
    {
        errCode = frame.ReadInt();
        if (errCode != 0) return null;

        int length = frame.ReadInt();
        return Aes.AESEncrypt(frame.ReadBytes(length), cryptKey, "", enCrypt: false);
    }

    /// <summary>
    /// Returns the decrypted and decompressed reply, or null if it's damaged. The connection stays open in that case.
    /// </summary>
    public static byte[]? DecodeZipPackage(Frame frame, string cryptKey)
    {
        int size = frame.ReadInt();
        if (size is < 0 or > MaxDecompressedSize) throw new InvalidDataException($"a reply of {size} bytes");

        int compressedSize = frame.ReadInt();
        byte[] compressed = Aes.AESEncrypt(frame.ReadBytes(compressedSize), cryptKey, "", enCrypt: false);
        return Decompress(compressed, size);
    }

    /// <summary>Returns the decompressed data, or null if it's damaged or doesn't have the expected size.</summary>
    private static byte[]? Decompress(byte[] compressed, int size)
    {
        var data = new byte[size];
        try
        {
            using var zlib = new ZLibStream(new MemoryStream(compressed), CompressionMode.Decompress);
            int actualSize = zlib.ReadAtLeast(data, size, throwOnEndOfStream: false);
            bool isComplete = actualSize == size && zlib.ReadByte() < 0;
            if (isComplete) return data;

            Debug.LogError($"unzip error. size:{actualSize}, realsiz:{size}");
        }
        catch (InvalidDataException e)
        {
            Debug.LogError("unzip error. ret:" + e.Message);
        }
        return null;
    }

    private static byte[] Compress(ReadOnlySpan<byte> data)
    {
        using var compressed = new MemoryStream();
        // Close the stream before using the result, because some of the data is only written then.
        using (var zlib = new ZLibStream(compressed, CompressionLevel.Fastest, leaveOpen: true)) zlib.Write(data);
        return compressed.ToArray();
    }

    private static byte[] Encrypt(ReadOnlySpan<byte> data, string cryptKey)
    {
        byte[] dataWithLength = [.. BitConverter.GetBytes(data.Length), .. data];
        return Aes.AESEncrypt(dataWithLength, cryptKey, "", enCrypt: true);
    }
}
