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
    private const int MaxDepth = 20;

    private readonly ReadOnlySpan<byte> _json = json;
    private int _index;
    private int _depth;

    public object? Decode() => ParseValue(NextToken());

    private object? ParseValue(BJsonToken token) => token switch
    {
        BJsonToken.ObjectStart => ParseObject(),
        BJsonToken.ArrayStart => ParseArray(),
        BJsonToken.Text => Encoding.UTF8.GetString(Take(ReadLength())),
        BJsonToken.Utf16Text => Encoding.Unicode.GetString(Take(ReadLength())),
        BJsonToken.Bytes => Take(ReadLength()).ToArray(),
        BJsonToken.Byte => Take(1)[0],
        BJsonToken.Short or BJsonToken.Char => BinaryPrimitives.ReadInt16LittleEndian(Take(2)),
        BJsonToken.UShort => BinaryPrimitives.ReadUInt16LittleEndian(Take(2)),
        BJsonToken.Int => BinaryPrimitives.ReadInt32LittleEndian(Take(4)),
        BJsonToken.UInt => BinaryPrimitives.ReadUInt32LittleEndian(Take(4)),
        BJsonToken.Long => BinaryPrimitives.ReadInt64LittleEndian(Take(8)),
        BJsonToken.ULong => BinaryPrimitives.ReadUInt64LittleEndian(Take(8)),
        BJsonToken.Float => BinaryPrimitives.ReadSingleLittleEndian(Take(4)),
        BJsonToken.Double => BinaryPrimitives.ReadDoubleLittleEndian(Take(8)),
        BJsonToken.Decimal => ReadDecimal(Take(16)),
        BJsonToken.DateTime => new DateTime(BinaryPrimitives.ReadInt64LittleEndian(Take(8))),
        BJsonToken.Guid => new Guid(Take(16)),
        BJsonToken.Null => null,
        BJsonToken.True => true,
        BJsonToken.False => false,
        _ => throw new FormatException($"Unrecognized token at index = {_index}"),
    };

    private Dictionary<string, object?> ParseObject()
    {
        Enter();
        var members = new Dictionary<string, object?>();
        for (BJsonToken token = NextToken(); token != BJsonToken.ObjectEnd; token = NextToken())
        {
            if (token == BJsonToken.Comma) continue;
            if (token != BJsonToken.Name) throw new FormatException("excpecting a name field");
            string name = Encoding.UTF8.GetString(Take(Take(1)[0]));
            if (NextToken() != BJsonToken.Colon) throw new FormatException("expecting a colon");
            members.Add(name, ParseValue(NextToken()));
        }
        _depth--;
        return members;
    }

    private List<object?> ParseArray()
    {
        Enter();
        var items = new List<object?>();
        BJsonToken token = NextToken();
        while (token != BJsonToken.ArrayEnd)
        {
            items.Add(ParseValue(token));
            if (NextToken() == BJsonToken.ArrayEnd) break;
            token = NextToken();
        }
        _depth--;
        return items;
    }

    private void Enter()
    {
        if (++_depth > MaxDepth) throw new FormatException($"nested deeper than {MaxDepth} levels");
    }

    private BJsonToken NextToken() => (BJsonToken)Take(1)[0];

    private int ReadLength() => BinaryPrimitives.ReadInt32LittleEndian(Take(4));

    private ReadOnlySpan<byte> Take(int count)
    {
        ReadOnlySpan<byte> taken = _json.Slice(_index, count);
        _index += count;
        return taken;
    }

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
    ObjectStart = 1, ObjectEnd, ArrayStart, ArrayEnd, Colon, Comma, Name, Text, Byte, Int, UInt, Long, ULong, Short, UShort,
    DateTime, Guid, Double, Float, Decimal, Char, Bytes, Null, True, False, Utf16Text,
}
