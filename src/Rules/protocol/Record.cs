namespace VelkGame;

/// <summary>Base of every message that travels between the game and its server.</summary>
public abstract class Record
{
    /// <summary>A signed number that is written with the sign in its lowest bit.</summary>
    protected const FieldOptions ZigZag = FieldOptions.ZigZag;

    /// <summary>Written even when it holds its initial value.</summary>
    protected const FieldOptions Required = FieldOptions.Required;

    /// <summary>Fields that this version doesn't know, key and value, in the order they came; null if there are none.</summary>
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
/// Gives a property of a <see cref="Record"/> its number on the wire. The value that a new record holds
/// is the default: an optional field that still has it is left off the wire.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class FieldAttribute(int number, FieldOptions options = FieldOptions.None) : Attribute
{
    public int Number { get; } = number;
    public FieldOptions Options { get; } = options;
}
