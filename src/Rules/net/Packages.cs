using System.IO.Compression;
using System.Text;

namespace VelkGame;

// The types of frames. The client uses EncodePackage and DecodePackage, and the server uses the other methods.

/// <summary>The first frame of a connection, which identifies the player.</summary>
public static class PackageLogin
{
    public const int cmd = 1;

    public static byte[] EncodePackage(string userid, string server, string sessionKey, string? version) =>
        new FrameWriter(cmd).WriteText(userid).WriteText(server).WriteText(sessionKey)
            .WriteText(string.IsNullOrEmpty(version) ? "0.0.0.0" : version).ToArray();

    public static (string UserId, string Server, string SessionKey, string Version) Read(Frame frame) =>
        (frame.ReadText(), frame.ReadText(), frame.ReadText(), frame.ReadText());
}

/// <summary>Keeps the connection open when there's nothing else to send.</summary>
public static class PackagePing
{
    public const int cmd = 34, ReplyCmd = 46;

    /// <param name="time">The client's Unix time in milliseconds.</param>
    public static byte[] EncodePackage(string time) => new FrameWriter(cmd).WriteText(time).ToArray();

    public static byte[] WriteReply() => new FrameWriter(ReplyCmd).ToArray();
}

/// <summary>Tells the client that the server is ending the connection.</summary>
public static class PackageKickOut
{
    public const int cmd = 25;

    /// <summary>The reason after which the client must not reconnect.</summary>
    public const int FinalReason = 5;

    public static byte[] Write(int reason) => new FrameWriter(cmd).WriteInt(reason).ToArray();

    public static int DecodePackage(Frame frame) => frame.ReadInt();
}

/// <summary>Contains a request or a reply, encrypted with the session key.</summary>
public static class PackageProtobuf
{
    public const int cmd = 35, ReplyCmd = 47, ZipReplyCmd = 2;

    /// <summary>Maximum size of a reply after decompression, in bytes.</summary>
    public const int MaxDecompressedSize = 64 << 20;

    /// <summary>Replies with more bytes are compressed.</summary>
    private const int CompressionThreshold = 1024;

    public static byte[] EncodePackage(ReadOnlySpan<byte> data, string uin, byte mode, string cryptKey)
    {
        byte[] account = Encoding.UTF8.GetBytes(uin), cipher = Encrypt(data, cryptKey);
        return new FrameWriter(cmd).WriteInt(3 + account.Length + cipher.Length).WriteByte(mode)
            .WriteShort((short)account.Length).WriteBytes(account).WriteBytes(cipher).ToArray();
    }

    /// <summary>Returns the decrypted request.</summary>
    public static byte[] ReadRequest(Frame frame, string cryptKey)
    {
        frame.ReadInt();
        frame.ReadByte();
        frame.ReadBytes(frame.ReadShort());
        return Aes.AESEncrypt(frame.ReadRest(), cryptKey, "", enCrypt: false);
    }

    public static byte[] WriteReply(ReadOnlySpan<byte> data, string cryptKey)
    {
        if (data.Length <= CompressionThreshold)
        {
            byte[] cipher = Encrypt(data, cryptKey);
            return new FrameWriter(ReplyCmd).WriteInt(0).WriteInt(cipher.Length).WriteBytes(cipher).ToArray();
        }
        using var packed = new MemoryStream();
        using (var zlib = new ZLibStream(packed, CompressionLevel.Fastest, leaveOpen: true)) zlib.Write(data);
        byte[] packedCipher = Encrypt(packed.ToArray(), cryptKey);
        return new FrameWriter(ZipReplyCmd).WriteInt(data.Length).WriteInt(packedCipher.Length).WriteBytes(packedCipher).ToArray();
    }

    /// <summary>Creates an error. The client closes the connection when it arrives.</summary>
    public static byte[] WriteError(int errCode) => new FrameWriter(ReplyCmd).WriteInt(errCode).ToArray();

    /// <summary>Returns the decrypted reply, or null if the server has sent an error.</summary>
    public static byte[]? DecodePackage(Frame frame, string cryptKey, out int errCode)
    {
        errCode = frame.ReadInt();
        return errCode == 0 ? Aes.AESEncrypt(frame.ReadBytes(frame.ReadInt()), cryptKey, "", enCrypt: false) : null;
    }

    /// <summary>
    /// Returns the decrypted and decompressed reply, or null if it's damaged. The connection stays open in that case.
    /// </summary>
    public static byte[]? DecodeZipPackage(Frame frame, string cryptKey)
    {
        int size = frame.ReadInt();
        if (size is < 0 or > MaxDecompressedSize) throw new InvalidDataException($"an envelope of {size} bytes");
        byte[] packed = Aes.AESEncrypt(frame.ReadBytes(frame.ReadInt()), cryptKey, "", enCrypt: false);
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

    private static byte[] Encrypt(ReadOnlySpan<byte> data, string cryptKey)
    {
        byte[] plain = [.. BitConverter.GetBytes(data.Length), .. data];
        return Aes.AESEncrypt(plain, cryptKey, "", enCrypt: true);
    }
}
