/*
 * Encodes a value as a stream of tokens and little-endian data by recursion. The private Write
 * picks the encoding from the runtime type, and WriteMembers calls it again for the value of each
 * member, so objects nest to any depth. Dictionaries keep all their entries, while other objects
 * are read by reflection and lose their default values.
 */
using System.Reflection;
using System.Text;

namespace VelkGame.Content;

/// <summary>
/// Serializes tables to the binary JSON format that the game loads. A row becomes an object with its properties.
/// </summary>
public static class BJsonWriter
{
    public static byte[] Write(object value)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        Write(writer, value);
        return stream.ToArray();
    }

    private static void Write(BinaryWriter writer, object value)
    {
        switch (value)
        {
            case int number:
                writer.Write((byte)BJsonToken.Int);
                writer.Write(number);
                break;
            case float number:
                writer.Write((byte)BJsonToken.Float);
                writer.Write(number);
                break;
            case string text:
                WriteBytes(writer, BJsonToken.Text, Encoding.UTF8.GetBytes(text));
                break;
            case byte[] bytes:
                WriteBytes(writer, BJsonToken.Bytes, bytes);
                break;
            // This case must come before the default, which would write the dictionary's own
            // properties, such as Count, instead of its entries.
            case Dictionary<string, object> members:
                WriteMembers(writer, members);
                break;
            // Any type without a case above ends up here, even a number such as a long, and is
            // written as an object. Null throws.
            default:
                WriteMembers(writer, GetMembers(value));
                break;
        }
    }

    /// <summary>Returns the properties of a row, except for zeros and empty strings, because those are the defaults.</summary>
    private static IEnumerable<KeyValuePair<string, object>> GetMembers(object row) =>
        from property in row.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance)
        let value = property.GetValue(row)
        where value is not (null or 0 or 0f or "")
        select KeyValuePair.Create(property.Name, value);

    private static void WriteMembers(BinaryWriter writer, IEnumerable<KeyValuePair<string, object>> members)
    {
        writer.Write((byte)BJsonToken.ObjectStart);
        bool isFirst = true;
        foreach ((string name, object value) in members)
        {
            // The comma precedes every member but the first, so an object without members is just
            // its start and end tokens.
            if (!isFirst) writer.Write((byte)BJsonToken.Comma);
            isFirst = false;

            byte[] nameBytes = Encoding.UTF8.GetBytes(name);
            writer.Write((byte)BJsonToken.Name);
            // The length has only one byte. Without the check, a name of 300 bytes would silently
            // get the length 44.
            writer.Write(checked((byte)nameBytes.Length));
            writer.Write(nameBytes);

            writer.Write((byte)BJsonToken.Colon);
            Write(writer, value);
        }
        writer.Write((byte)BJsonToken.ObjectEnd);
    }

    private static void WriteBytes(BinaryWriter writer, BJsonToken token, byte[] bytes)
    {
        writer.Write((byte)token);
        // This counts bytes, not characters, so "é" has length 2.
        writer.Write(bytes.Length);
        writer.Write(bytes);
    }
}
