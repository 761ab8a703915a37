using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace VelkGame;

/// <summary>The format of a field's value, which is stored in the lowest three bits of its key.</summary>
public enum WireType
{
    Varint = 0,
    Fixed64 = 1,
    Bytes = 2,
    GroupStart = 3,
    GroupEnd = 4,
    Fixed32 = 5,
}

/// <summary>Writes keys and values in the wire format.</summary>
public sealed class WireWriter
{
    private byte[] _bytes = new byte[256];
    private int _length;

    public ReadOnlySpan<byte> Written => _bytes.AsSpan(0, _length);

    public void WriteKey(int number, WireType type) => WriteVarint(((uint)number << 3) | (uint)type);

    public void WriteVarint(ulong value)
    {
        const int maxBytes = 10;
        Span<byte> to = Reserve(maxBytes);
        int count = 0;
        // Each byte contains seven bits of the number. The highest bit says whether another byte follows.
        while (value >= 0x80)
        {
            to[count++] = (byte)(value | 0x80);
            value >>= 7;
        }
        to[count++] = (byte)value;
        _length += count;
    }

    public void WriteFixed32(uint value)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(Reserve(4), value);
        _length += 4;
    }

    public void WriteText(string text)
    {
        int count = Encoding.UTF8.GetByteCount(text);
        WriteVarint((ulong)count);
        Encoding.UTF8.GetBytes(text, Reserve(count));
        _length += count;
    }

    public void WriteRaw(List<byte> bytes)
    {
        CollectionsMarshal.AsSpan(bytes).CopyTo(Reserve(bytes.Count));
        _length += bytes.Count;
    }

    /// <summary>Writes a nested message, starting with its length.</summary>
    public void WriteNested(RecordType type, Record record)
    {
        // Reserve one byte for the length. That isn't enough for messages of 128 bytes or more, which have to be moved.
        int start = _length;
        int contentStart = start + 1;
        Reserve(1);
        _length = contentStart;
        type.Write(record, this);

        int contentLength = _length - contentStart;
        if (contentLength < 0x80)
        {
            _bytes[start] = (byte)contentLength;
            return;
        }

        // The length needs a byte for every seven bits. Move the message behind these bytes, and then write the length.
        int lengthBits = 32 - int.LeadingZeroCount(contentLength);
        int lengthBytes = (lengthBits + 6) / 7;
        _length = start;
        Reserve(lengthBytes + contentLength);
        _bytes.AsSpan(contentStart, contentLength).CopyTo(_bytes.AsSpan(start + lengthBytes));
        WriteVarint((ulong)contentLength);
        _length += contentLength;
    }

    private Span<byte> Reserve(int count)
    {
        if (_bytes.Length - _length < count) Array.Resize(ref _bytes, Math.Max(_bytes.Length * 2, _length + count));
        return _bytes.AsSpan(_length);
    }
}
