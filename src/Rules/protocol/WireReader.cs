using System.Buffers.Binary;
using System.Text;

namespace VelkGame;

/// <summary>
/// Takes keys and values from bytes in wire form. The bytes come from outside: whatever they are, reading them ends, costs no
/// more than a fixed multiple of their size, and either succeeds or throws an <see cref="InvalidDataException"/>.
/// </summary>
public ref struct WireReader(ReadOnlySpan<byte> bytes)
{
    /// <summary>List elements in one message. Far more than any server sends; an empty element takes only two bytes.</summary>
    private const int MaxElements = 100_000;

    private const int MaxGroupDepth = 32;

    private readonly ReadOnlySpan<byte> _bytes = bytes;
    private int _end = bytes.Length;
    private int _keyStart;
    private int _elements;

    public int Position { get; private set; }
    public WireType Type { get; private set; }

    /// <summary>Goes to the next field and gives its number; 0 at the end of the record.</summary>
    public int NextField()
    {
        if (Position == _end) return 0;
        _keyStart = Position;
        ulong key = Varint();
        Type = (WireType)(key & 7);
        ulong number = key >> 3;
        if (number is 0 or > 0x1FFFFFFF) throw new InvalidDataException($"field number {number}");
        return (int)number;
    }

    /// <summary>The current integer. <paramref name="zigZag"/> tells that a varint has the sign in its lowest bit.</summary>
    public long Integer(bool zigZag)
    {
        switch (Type)
        {
            case WireType.Varint:
                ulong raw = Varint();
                return zigZag ? (long)(raw >> 1) ^ -(long)(raw & 1) : (long)raw;
            case WireType.Fixed32:
                return BinaryPrimitives.ReadInt32LittleEndian(Take(4));
            case WireType.Fixed64:
                return BinaryPrimitives.ReadInt64LittleEndian(Take(8));
            default:
                throw Unfit();
        }
    }

    public float Float() => Type == WireType.Fixed32 ? BinaryPrimitives.ReadSingleLittleEndian(Take(4)) : throw Unfit();

    public string Text() => Encoding.UTF8.GetString(Take(Length()));

    /// <summary>Confines reading to the current nested record or packed run and gives the end to return to.</summary>
    public int Enter()
    {
        int length = Length(), outerEnd = _end;
        _end = Position + length;
        return outerEnd;
    }

    public void Leave(int outerEnd)
    {
        Position = _end;
        _end = outerEnd;
    }

    /// <summary>Whether a packed run has another value, which is then the current one.</summary>
    public bool NextPacked()
    {
        Type = WireType.Varint;
        return Position < _end;
    }

    public void CountElement()
    {
        if (++_elements > MaxElements) throw new InvalidDataException("too many elements");
    }

    /// <summary>Skips the current field and gives it whole, key included.</summary>
    public ReadOnlySpan<byte> Skip(int number)
    {
        int start = _keyStart;
        SkipValue(number, 0);
        return _bytes[start..Position];
    }

    private void SkipValue(int number, int depth)
    {
        switch (Type)
        {
            case WireType.Varint: Varint(); break;
            case WireType.Fixed64: Take(8); break;
            case WireType.Bytes: Take(Length()); break;
            case WireType.Fixed32: Take(4); break;
            case WireType.GroupStart when depth < MaxGroupDepth:
                while (true)
                {
                    int inner = NextField();
                    if (Type == WireType.GroupEnd && inner == number) break;
                    if (inner == 0) throw new InvalidDataException("group without end");
                    SkipValue(inner, depth + 1);
                }
                break;
            default: throw Unfit();
        }
    }

    private int Length()
    {
        if (Type != WireType.Bytes) throw Unfit();
        ulong length = Varint();
        if (length > (ulong)(_end - Position)) throw new InvalidDataException("a length that runs past the end");
        return (int)length;
    }

    private ulong Varint()
    {
        ulong value = 0;
        for (int shift = 0; shift < 70; shift += 7)
        {
            if (Position == _end) break;
            byte part = _bytes[Position++];
            value |= (ulong)(part & 0x7F) << shift;
            if (part < 0x80) return value;
        }
        throw new InvalidDataException("a number without end");
    }

    private ReadOnlySpan<byte> Take(int count)
    {
        if (count > _end - Position) throw new InvalidDataException("a value that runs past the end");
        Position += count;
        return _bytes.Slice(Position - count, count);
    }

    private readonly InvalidDataException Unfit() => new($"wire type {(int)Type} doesn't fit the field");
}
