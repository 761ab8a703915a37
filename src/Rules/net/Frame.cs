using System.Buffers.Binary;
using System.Text;

namespace VelkGame;

/// <summary>
/// A unit of data that client and server exchange. It consists of its total length, a command and a body, and all numbers are
/// little-endian. The methods read the body from start to end, and throw an <see cref="InvalidDataException"/> if it's too short.
/// </summary>
public ref struct Frame
{
    public const int HeaderLength = 8;
    public const int MaxLength = 16 << 20;

    private ReadOnlySpan<byte> _body;

    public int Command { get; private init; }

    /// <summary>Reads the first frame in a stream and its length. Returns false if it isn't complete yet.</summary>
    public static bool TryRead(ReadOnlySpan<byte> stream, out Frame frame, out int length)
    {
        frame = default;
        length = 0;
        if (stream.Length < HeaderLength) return false;

        length = BinaryPrimitives.ReadInt32LittleEndian(stream);
        if (length is < HeaderLength or > MaxLength) throw new InvalidDataException($"a frame of {length} bytes");
        if (length > stream.Length) return false;

        frame = new Frame
        {
            Command = BinaryPrimitives.ReadInt32LittleEndian(stream[4..]),
            _body = stream[HeaderLength..length],
        };
        return true;
    }

    public byte ReadByte() => ReadBytes(1)[0];
    public short ReadShort() => BinaryPrimitives.ReadInt16LittleEndian(ReadBytes(2));
    public int ReadInt() => BinaryPrimitives.ReadInt32LittleEndian(ReadBytes(4));

    public string ReadText()
    {
        ReadOnlySpan<byte> text = ReadBytes(ReadInt());
        if (text.IsEmpty) return "";

        ReadOnlySpan<byte> withoutFinalZero = text[..^1];
        return Encoding.UTF8.GetString(withoutFinalZero);
    }

    public ReadOnlySpan<byte> ReadBytes(int count)
    {
        if (count < 0 || count > _body.Length) throw new InvalidDataException($"{count} bytes wanted of {_body.Length}");

        ReadOnlySpan<byte> bytes = _body[..count];
        _body = _body[count..];
        return bytes;
    }

    public ReadOnlySpan<byte> ReadRest() => ReadBytes(_body.Length);
}

/// <summary>Creates a frame.</summary>
internal sealed class FrameWriter
{
    private readonly BinaryWriter _writer = new(new MemoryStream());

    public FrameWriter(int command)
    {
        const int lengthPlaceholder = 0;
        WriteInt(lengthPlaceholder);
        WriteInt(command);
    }

    public FrameWriter WriteByte(byte value)
    {
        _writer.Write(value);
        return this;
    }

    public FrameWriter WriteShort(short value)
    {
        _writer.Write(value);
        return this;
    }

    public FrameWriter WriteInt(int value)
    {
        _writer.Write(value);
        return this;
    }

    /// <summary>
    /// Adds text in the format that <see cref="Frame.ReadText"/> reads: the length, the text itself, and a zero byte, which
    /// counts toward the length.
    /// </summary>
    public FrameWriter WriteText(string value)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(value);
        return WriteInt(bytes.Length + 1).WriteBytes(bytes).WriteByte(0);
    }

    public FrameWriter WriteBytes(ReadOnlySpan<byte> value)
    {
        _writer.Write(value);
        return this;
    }

    public byte[] ToArray()
    {
        byte[] frame = ((MemoryStream)_writer.BaseStream).ToArray();
        BinaryPrimitives.WriteInt32LittleEndian(frame, frame.Length);
        return frame;
    }
}
