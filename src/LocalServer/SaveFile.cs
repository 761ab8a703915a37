using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using VelkGame.Engine;

namespace VelkGame.LocalServer;

/// <summary>
/// Keeps a player on disk. A crash at any moment leaves a whole file behind; if that file is damaged later, the one before it
/// counts.
/// </summary>
public sealed class SaveFile(string path)
{
    private static readonly JsonSerializerOptions Options = new()
    {
        WriteIndented = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { FillListsWithoutSetter } },
    };

    private bool _isWhole;

    private string Previous => path + ".previous";

    public static byte[] Pack(PlayerSave save) => JsonSerializer.SerializeToUtf8Bytes(save, Options);

    public static PlayerSave Unpack(ReadOnlySpan<byte> content) => JsonSerializer.Deserialize<PlayerSave>(content, Options)!;

    /// <summary>The player as last written; a new one if there is none.</summary>
    public PlayerSave Read()
    {
        PlayerSave? latest = Read(path);
        _isWhole = latest != null;
        return latest ?? Read(Previous) ?? new PlayerSave();
    }

    public void Write(byte[] content)
    {
        if (_isWhole) File.Move(path, Previous, overwrite: true);
        _isWhole = false;
        SafeFile.Write(path, content);
        _isWhole = true;
    }

    private static PlayerSave? Read(string file)
    {
        if (!File.Exists(file)) return null;
        try
        {
            return Unpack(File.ReadAllBytes(file));
        }
        catch (JsonException e)
        {
            Debug.LogError($"{file} is damaged: {e.Message}");
            return null;
        }
    }

    private static void FillListsWithoutSetter(JsonTypeInfo type)
    {
        foreach (JsonPropertyInfo property in type.Properties)
            if (property.Set == null) property.ObjectCreationHandling = JsonObjectCreationHandling.Populate;
    }
}
