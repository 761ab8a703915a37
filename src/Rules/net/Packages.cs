using System.IO.Compression;
using System.Text;

namespace VelkGame;

// The types of frames. The client uses EncodePackage and DecodePackage, and the server uses the other methods.

/// <summary>The first frame of a connection, which identifies the player.</summary>
public static class PackageLogin
{
    public const int cmd = 1;

    public static byte[] EncodePackage(string userid, string server, string sessionKey, string? version) =>
        new FrameWriter(cmd).Text(userid).Text(server).Text(sessionKey)
            .Text(string.IsNullOrEmpty(version) ? "0.0.0.0" : version).Done();

    public static (string UserId, string Server, string SessionKey, string Version) Read(Frame frame) =>
        (frame.Text(), frame.Text(), frame.Text(), frame.Text());
}

/// <summary>Keeps the connection open when there's nothing else to send.</summary>
public static class PackagePing
{
    public const int cmd = 34, ReplyCmd = 46;

    /// <param name="time">The client's Unix time in milliseconds.</param>
    public static byte[] EncodePackage(string time) => new FrameWriter(cmd).Text(time).Done();

    public static byte[] WriteReply() => new FrameWriter(ReplyCmd).Done();
}

/// <summary>Tells the client that the server is ending the connection.</summary>
public static class PackageKickOut
{
    public const int cmd = 25;

    /// <summary>The reason after which the client must not reconnect.</summary>
    public const int Final = 5;

    public static byte[] Write(int reason) => new FrameWriter(cmd).Int(reason).Done();

    public static int DecodePackage(Frame frame) => frame.Int();
}

/// <summary>Contains a request or a reply, encrypted with the session key.</summary>
public static class PackageProtobuf
{
    public const int cmd = 35, ReplyCmd = 47, ZipReplyCmd = 2;

    /// <summary>Maximum size of a reply after decompression, in bytes.</summary>
    public const int MaxInflated = 64 << 20;

    /// <summary>Replies with more bytes are compressed.</summary>
    private const int ZipFrom = 1024;

    public static byte[] EncodePackage(ReadOnlySpan<byte> data, string uin, byte mode, string cryptKey)
    {
        byte[] account = Encoding.UTF8.GetBytes(uin), cipher = Encipher(data, cryptKey);
        return new FrameWriter(cmd).Int(3 + account.Length + cipher.Length).Byte(mode)
            .Short((short)account.Length).Bytes(account).Bytes(cipher).Done();
    }

    /// <summary>Returns the decrypted request.</summary>
    public static byte[] ReadRequest(Frame frame, string cryptKey)
    {
        frame.Int();
        frame.Byte();
        frame.Bytes(frame.Short());
        return Aes.AESEncrypt(frame.Rest(), cryptKey, "", enCrypt: false);
    }

    public static byte[] WriteReply(ReadOnlySpan<byte> data, string cryptKey)
    {
        if (data.Length <= ZipFrom)
        {
            byte[] cipher = Encipher(data, cryptKey);
            return new FrameWriter(ReplyCmd).Int(0).Int(cipher.Length).Bytes(cipher).Done();
        }
        using var packed = new MemoryStream();
        using (var zlib = new ZLibStream(packed, CompressionLevel.Fastest, leaveOpen: true)) zlib.Write(data);
        byte[] packedCipher = Encipher(packed.ToArray(), cryptKey);
        return new FrameWriter(ZipReplyCmd).Int(data.Length).Int(packedCipher.Length).Bytes(packedCipher).Done();
    }

    /// <summary>Creates an error. The client closes the connection when it arrives.</summary>
    public static byte[] WriteError(int errCode) => new FrameWriter(ReplyCmd).Int(errCode).Done();

    /// <summary>Returns the decrypted reply, or null if the server has sent an error.</summary>
    public static byte[]? DecodePackage(Frame frame, string cryptKey, out int errCode)
    {
        errCode = frame.Int();
        return errCode == 0 ? Aes.AESEncrypt(frame.Bytes(frame.Int()), cryptKey, "", enCrypt: false) : null;
    }

    /// <summary>
    /// Returns the decrypted and decompressed reply, or null if it's damaged. The connection stays open in that case.
    /// </summary>
    public static byte[]? DecodeZipPackage(Frame frame, string cryptKey)
    {
        int size = frame.Int();
        if (size is < 0 or > MaxInflated) throw new InvalidDataException($"an envelope of {size} bytes");
        byte[] packed = Aes.AESEncrypt(frame.Bytes(frame.Int()), cryptKey, "", enCrypt: false);
        var data = new byte[size];
        try
        {
            using var zlib = new ZLibStream(new MemoryStream(packed), CompressionMode.Decompress);
            int inflated = zlib.ReadAtLeast(data, size, throwOnEndOfStream: false);
            if (inflated == size && zlib.ReadByte() < 0) return data;
            Debug.LogError($"unzip error. size:{inflated}, realsiz:{size}");
        }
        catch (InvalidDataException e)
        {
            Debug.LogError("unzip error. ret:" + e.Message);
        }
        return null;
    }

    private static byte[] Encipher(ReadOnlySpan<byte> data, string cryptKey)
    {
        byte[] plain = [.. BitConverter.GetBytes(data.Length), .. data];
        return Aes.AESEncrypt(plain, cryptKey, "", enCrypt: true);
    }
}
