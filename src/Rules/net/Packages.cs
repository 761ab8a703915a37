using System.IO.Compression;
using System.Text;

namespace VelkGame;

// The kinds of frames, each with what both sides do with it: EncodePackage and DecodePackage are the client's.

/// <summary>The client's first frame: who it is.</summary>
public static class PackageLogin
{
    public const int cmd = 1;

    public static byte[] EncodePackage(string userid, string server, string sessionKey, string? version) =>
        new FrameWriter(cmd).Text(userid).Text(server).Text(sessionKey)
            .Text(string.IsNullOrEmpty(version) ? "0.0.0.0" : version).Done();

    public static (string UserId, string Server, string SessionKey, string Version) Read(Frame frame) =>
        (frame.Text(), frame.Text(), frame.Text(), frame.Text());
}

/// <summary>Keeps a silent connection alive.</summary>
public static class PackagePing
{
    public const int cmd = 34, ReplyCmd = 46;

    /// <param name="time">The client's Unix time in milliseconds.</param>
    public static byte[] EncodePackage(string time) => new FrameWriter(cmd).Text(time).Done();

    public static byte[] WriteReply() => new FrameWriter(ReplyCmd).Done();
}

/// <summary>The server ends the connection.</summary>
public static class PackageKickOut
{
    public const int cmd = 25;

    /// <summary>The reason after which the client must not come back.</summary>
    public const int Final = 5;

    public static byte[] Write(int reason) => new FrameWriter(cmd).Int(reason).Done();

    public static int DecodePackage(Frame frame) => frame.Int();
}

/// <summary>Carries the envelopes, enciphered with the session's key.</summary>
public static class PackageProtobuf
{
    public const int cmd = 35, ReplyCmd = 47, ZipReplyCmd = 2;

    /// <summary>Largest inflated envelope.</summary>
    public const int MaxInflated = 64 << 20;

    /// <summary>A longer envelope travels compressed.</summary>
    private const int ZipFrom = 1024;

    public static byte[] EncodePackage(ReadOnlySpan<byte> data, string uin, byte mode, string cryptKey)
    {
        byte[] account = Encoding.UTF8.GetBytes(uin), cipher = Encipher(data, cryptKey);
        return new FrameWriter(cmd).Int(3 + account.Length + cipher.Length).Byte(mode)
            .Short((short)account.Length).Bytes(account).Bytes(cipher).Done();
    }

    /// <summary>The envelope of a request, as the server takes it.</summary>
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

    /// <summary>A refusal, after which the client closes the connection with this code.</summary>
    public static byte[] WriteError(int errCode) => new FrameWriter(ReplyCmd).Int(errCode).Done();

    /// <summary>The envelope of a reply; null if the server sent an error code instead.</summary>
    public static byte[]? DecodePackage(Frame frame, string cryptKey, out int errCode)
    {
        errCode = frame.Int();
        return errCode == 0 ? Aes.AESEncrypt(frame.Bytes(frame.Int()), cryptKey, "", enCrypt: false) : null;
    }

    /// <summary>The envelope of a compressed reply; null if it can't be inflated, which costs only this reply.</summary>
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
