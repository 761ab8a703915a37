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

    /// <summary>
    /// Keeps other programs from playing this player until the answer is disposed: they would overwrite each other's progress.
    /// Throws an <see cref="IOException"/> if one does already.
    /// </summary>
    public IDisposable Claim()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        for (int tries = 1; ; tries++)
        {
            try
            {
                return new FileStream(path + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (tries < 20)
            {
                // A game that starts itself again may still be ending.
                Thread.Sleep(50);
            }
        }
    }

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
            Debug.LogError($"{file} is damaged and put aside: {e.Message}");
            File.Move(file, file + ".damaged", overwrite: true);
            return null;
        }
    }

    private static void FillListsWithoutSetter(JsonTypeInfo type)
    {
        foreach (JsonPropertyInfo property in type.Properties)
            if (property.Set == null) property.ObjectCreationHandling = JsonObjectCreationHandling.Populate;
    }
}
