/*
 * Reads binary JSON in one forward pass by recursive descent. ReadBytes is the one place that
 * takes input and moves the index. Decode reads a token and hands it to ParseValue, which reads
 * the payload or calls ParseObject or ParseArray, and these call ParseValue again for their
 * contents. For example, the bytes 1, 7, 1, 97, 5, 9, 7, 2 are an object whose member "a" is the
 * byte 7.
 */
using System.Buffers.Binary;
using System.Text;

namespace VelkGame;

/// <summary>
/// Parses a document in the binary JSON format that tables are stored in. Each value starts with a token byte, and numbers are
/// little-endian. Objects become dictionaries that keep their order, and arrays become lists. Throws an exception if the document
/// is malformed.
/// </summary>
public ref struct BJsonParser(ReadOnlySpan<byte> json)
{
    /// <summary>
    /// Limits the recursion so that deeply nested input can't exhaust the stack. The 20th nested
    /// level still parses, and the 21st throws.
    /// </summary>
    private const int MaxDepth = 20;

    private readonly ReadOnlySpan<byte> _json = json;
    private int _index;
    private int _depth;

    public object? Decode() => ParseValue(ReadToken());

    /// <summary>
    /// The caller reads the token first, because the loops for objects and arrays must check it for
    /// an end marker. The index in the error message is therefore one past the unrecognized token.
    /// A Char comes back as a 16-bit number, not as a char.
    /// </summary>
    private object? ParseValue(BJsonToken token) => token switch
    {
        BJsonToken.ObjectStart => ParseObject(),
        BJsonToken.ArrayStart => ParseArray(),
        BJsonToken.Text => Encoding.UTF8.GetString(ReadBytes(ReadLength())),
        BJsonToken.Utf16Text => Encoding.Unicode.GetString(ReadBytes(ReadLength())),
        BJsonToken.Bytes => ReadBytes(ReadLength()).ToArray(),
        BJsonToken.Byte => ReadBytes(1)[0],
        BJsonToken.Short or BJsonToken.Char => BinaryPrimitives.ReadInt16LittleEndian(ReadBytes(2)),
        BJsonToken.UShort => BinaryPrimitives.ReadUInt16LittleEndian(ReadBytes(2)),
        BJsonToken.Int => BinaryPrimitives.ReadInt32LittleEndian(ReadBytes(4)),
        BJsonToken.UInt => BinaryPrimitives.ReadUInt32LittleEndian(ReadBytes(4)),
        BJsonToken.Long => BinaryPrimitives.ReadInt64LittleEndian(ReadBytes(8)),
        BJsonToken.ULong => BinaryPrimitives.ReadUInt64LittleEndian(ReadBytes(8)),
        BJsonToken.Float => BinaryPrimitives.ReadSingleLittleEndian(ReadBytes(4)),
        BJsonToken.Double => BinaryPrimitives.ReadDoubleLittleEndian(ReadBytes(8)),
        BJsonToken.Decimal => ReadDecimal(ReadBytes(16)),
        BJsonToken.DateTime => new DateTime(BinaryPrimitives.ReadInt64LittleEndian(ReadBytes(8))),
        BJsonToken.Guid => new Guid(ReadBytes(16)),
        BJsonToken.Null => null,
        BJsonToken.True => true,
        BJsonToken.False => false,
        _ => throw new FormatException($"Unrecognized token at index = {_index}"),
    };

    private Dictionary<string, object?> ParseObject()
    {
        IncreaseDepth();
        var members = new Dictionary<string, object?>();
        for (BJsonToken token = ReadToken(); token != BJsonToken.ObjectEnd; token = ReadToken())
        {
            // Commas are skipped wherever a name could stand, so they are optional between
            // members.
            if (token == BJsonToken.Comma) continue;
            if (token != BJsonToken.Name) throw new FormatException("excpecting a name field");

            // A name's length is a single byte, so it's at most 255 bytes of UTF-8. Texts have a
            // length of four bytes instead.
            int nameLength = ReadBytes(1)[0];
            string name = Encoding.UTF8.GetString(ReadBytes(nameLength));
            if (ReadToken() != BJsonToken.Colon) throw new FormatException("expecting a colon");
            // Add throws if a name occurs twice in the same object.
            members.Add(name, ParseValue(ReadToken()));
        }
        _depth--;
        return members;
    }

    private List<object?> ParseArray()
    {
        IncreaseDepth();
        var items = new List<object?>();
        BJsonToken token = ReadToken();
        while (token != BJsonToken.ArrayEnd)
        {
            items.Add(ParseValue(token));
            // Anything else after an item counts as a comma.
            BJsonToken separator = ReadToken();
            if (separator == BJsonToken.ArrayEnd) break;

            // If this is the end marker, the loop stops, so a comma after the last item is
            // accepted: 3, 9, 1, 6, 4 gives a list with the single byte 1.
            token = ReadToken();
        }
        // Leaving a level gives it back, so the limit counts nesting and not the number of arrays.
        _depth--;
        return items;
    }

    private void IncreaseDepth()
    {
        if (++_depth > MaxDepth) throw new FormatException($"nested deeper than {MaxDepth} levels");
    }

    private BJsonToken ReadToken() => (BJsonToken)ReadBytes(1)[0];

    /// <summary>
    /// Counts bytes, not characters: "ab" in UTF-16 has the length 4. A negative length makes Slice
    /// throw.
    /// </summary>
    private int ReadLength() => BinaryPrimitives.ReadInt32LittleEndian(ReadBytes(4));

    private ReadOnlySpan<byte> ReadBytes(int count)
    {
        // Slice throws if fewer bytes are left than requested. The result is a view of the input,
        // so a value that outlives the parser has to be copied out of it.
        ReadOnlySpan<byte> bytes = _json.Slice(_index, count);
        _index += count;
        return bytes;
    }

    /// <summary>
    /// The parts are the low, middle and high bits and then the flags with sign and scale, as the
    /// constructor expects. 1.5 is 15, 0, 0 and a scale of 1.
    /// </summary>
    private static decimal ReadDecimal(ReadOnlySpan<byte> bytes)
    {
        Span<int> parts = stackalloc int[4];
        for (int i = 0; i < 4; i++) parts[i] = BinaryPrimitives.ReadInt32LittleEndian(bytes[(4 * i)..]);
        return new decimal(parts);
    }
}

/// <summary>Token bytes of the binary JSON format.</summary>
public enum BJsonToken : byte
{
    /// <summary>
    /// The numbers count up from 1 and are part of the stored format, so a new token may only be
    /// added at the end. Inserting one would shift the meaning of those after it.
    /// </summary>
    ObjectStart = 1, ObjectEnd, ArrayStart, ArrayEnd, Colon, Comma, Name, Text, Byte, Int, UInt, Long, ULong, Short, UShort,
    DateTime, Guid, Double, Float, Decimal, Char, Bytes, Null, True, False, Utf16Text,
}
