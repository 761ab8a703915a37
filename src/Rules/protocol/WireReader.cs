using System.Buffers.Binary;
using System.Text;

namespace VelkGame;

/// <summary>
/// Reads keys and values in the wire format. The data may be malicious, so reading it always ends, uses a limited amount of
/// memory for each byte, and throws an <see cref="InvalidDataException"/> if it's invalid.
/// </summary>
public ref struct WireReader(ReadOnlySpan<byte> bytes)
{
    /// <summary>
    /// Maximum number of list elements in a message. No server sends nearly as many, but an empty element takes only two bytes,
    /// so a small message could fill the memory.
    /// </summary>
    private const int MaxElements = 100_000;

    private const int MaxGroupDepth = 32;
    private const int MaxFieldNumber = 0x1FFFFFFF;

    private readonly ReadOnlySpan<byte> _bytes = bytes;
    private int _end = bytes.Length;
    private int _keyStart;
    private int _elements;

    public int Position { get; private set; }
    public WireType Type { get; private set; }

    /// <summary>Moves to the next field and returns its number, or 0 at the end.</summary>
    public int MoveToNextField()
    {
        if (Position == _end) return 0;

        _keyStart = Position;
        ulong key = ReadVarint();
        // The lowest three bits are the type, and the others are the field's number.
        Type = (WireType)(key & 7);
        ulong number = key >> 3;
        if (number is 0 or > MaxFieldNumber) throw new InvalidDataException($"field number {number}");

        return (int)number;
    }

    /// <summary>Reads an integer.</summary>
    /// <param name="zigZag">Whether the sign is in the lowest bit. This only applies to numbers of variable length.</param>
    public long ReadInteger(bool zigZag)
    {
        switch (Type)
        {
            case WireType.Varint:
                ulong raw = ReadVarint();
                return zigZag ? (long)(raw >> 1) ^ -(long)(raw & 1) : (long)raw;
            case WireType.Fixed32:
                return BinaryPrimitives.ReadInt32LittleEndian(ReadBytes(4));
            case WireType.Fixed64:
                return BinaryPrimitives.ReadInt64LittleEndian(ReadBytes(8));
            default:
                throw CreateTypeError();
        }
    }

    public float ReadFloat()
    {
        if (Type != WireType.Fixed32) throw CreateTypeError();
        return BinaryPrimitives.ReadSingleLittleEndian(ReadBytes(4));
    }

    public string ReadText() => Encoding.UTF8.GetString(ReadBytes(ReadLength()));

    /// <summary>
    /// Starts reading a nested message or a packed list. Returns the end of the surrounding message, which must be passed to
    /// <see cref="LeaveNested"/> afterward.
    /// </summary>
    public int EnterNested()
    {
        int length = ReadLength();
        int outerEnd = _end;
        _end = Position + length;
        return outerEnd;
    }

    public void LeaveNested(int outerEnd)
    {
        Position = _end;
        _end = outerEnd;
    }

    /// <summary>Moves to the next value of a packed list. Returns false at the end.</summary>
    public bool MoveToNextPacked()
    {
        Type = WireType.Varint;
        return Position < _end;
    }

    /// <summary>Counts another list element. Throws an exception if the message contains too many of them.</summary>
    public void CountElementOrThrow()
    {
        _elements++;
        if (_elements > MaxElements) throw new InvalidDataException("too many elements");
    }

    /// <summary>Skips the current field. Returns its bytes, including the key.</summary>
    public ReadOnlySpan<byte> Skip(int number)
    {
        int start = _keyStart;
        SkipValue(number, depth: 0);
        return _bytes[start..Position];
    }

    private void SkipValue(int number, int depth)
    {
        switch (Type)
        {
            case WireType.Varint: ReadVarint(); break;
            case WireType.Fixed64: ReadBytes(8); break;
            case WireType.Bytes: ReadBytes(ReadLength()); break;
            case WireType.Fixed32: ReadBytes(4); break;
            case WireType.GroupStart when depth < MaxGroupDepth: SkipGroup(number, depth); break;
            default: throw CreateTypeError();
        }
    }

    private void SkipGroup(int number, int depth)
    {
        // A group ends with a field that has the same number as its start.
        int inner = MoveToNextField();
        while (Type != WireType.GroupEnd || inner != number)
        {
            if (inner == 0) throw new InvalidDataException("group without end");

            SkipValue(inner, depth + 1);
            inner = MoveToNextField();
        }
    }

    private int ReadLength()
    {
        if (Type != WireType.Bytes) throw CreateTypeError();

        ulong length = ReadVarint();
        if (length > (ulong)(_end - Position)) throw new InvalidDataException("a length that runs past the end");
        return (int)length;
    }

    private ulong ReadVarint()
    {
        ulong value = 0;
        const int maxBits = 70;
        for (int shift = 0; shift < maxBits && Position < _end; shift += 7)
        {
            byte part = _bytes[Position];
            Position++;
            // Each byte contains seven bits of the number. The highest bit says whether another byte follows.
            value |= (ulong)(part & 0x7F) << shift;
            if (part < 0x80) return value;
        }
        throw new InvalidDataException("a number without end");
    }

    private ReadOnlySpan<byte> ReadBytes(int count)
    {
        if (count > _end - Position) throw new InvalidDataException("a value that runs past the end");

        Position += count;
        return _bytes.Slice(Position - count, count);
    }

    private readonly InvalidDataException CreateTypeError() => new($"wire type {(int)Type} doesn't fit the field");
}
