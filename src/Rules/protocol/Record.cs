namespace VelkGame;

/// <summary>Base class for all messages between client and server.</summary>
public abstract class Record
{
    /// <summary>A signed number that's stored with its sign in the lowest bit.</summary>
    protected const FieldOptions ZigZag = FieldOptions.ZigZag;

    /// <summary>The field is written even if it has its default value.</summary>
    protected const FieldOptions Required = FieldOptions.Required;

    /// <summary>Keys and values of unknown fields, in their original order; null if there are none.</summary>
    public List<byte>? extensionObject { get; set; }
}

[Flags]
public enum FieldOptions
{
    None = 0,
    ZigZag = 1,
    Required = 2,
}

/// <summary>
/// Defines a field's number in the wire format. Unless the field is required, it's omitted if it has the same value as in a new
/// message.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class FieldAttribute(int number, FieldOptions options = FieldOptions.None) : Attribute
{
    public int Number { get; } = number;
    public FieldOptions Options { get; } = options;
}
