using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using VelkGame.Engine;

namespace VelkGame.LocalServer;

/// <summary>
/// Keeps a player on disk. A crash at any moment leaves a whole file behind; if that file is damaged later, the one before it
/// counts.
/// </summary>
/// <param name="notifyPlayer">Hears what the player must know, as a key of the texts.</param>
public sealed class SaveFile(string path, Action<string>? notifyPlayer = null)
{
    private const string PreviousSuffix = ".previous";

    private static readonly JsonSerializerOptions Options = new()
    {
        WriteIndented = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { FillListsWithoutSetter } },
    };

    private byte[]? _pending;
    private bool _isWhole, _isFailureReported;

    private string Previous => path + PreviousSuffix;

    /// <summary>Whether a player is kept there. While he is saved, there may be only the file before.</summary>
    public static bool Exists(string path) => File.Exists(path) || File.Exists(path + PreviousSuffix);

    public static byte[] Serialize(PlayerSave save) => JsonSerializer.SerializeToUtf8Bytes(save, Options);

    /// <summary>Throws a <see cref="JsonException"/> for whatever is no whole player.</summary>
    public static PlayerSave Deserialize(ReadOnlySpan<byte> content)
    {
        RefuseNull(content);
        return JsonSerializer.Deserialize<PlayerSave>(content, Options)!;
    }

    /// <summary>
    /// Keeps other programs from playing this player until the answer is disposed: they would overwrite each other's progress.
    /// Throws an <see cref="IOException"/> if one does already.
    /// </summary>
    public IDisposable LockFile()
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

    /// <summary>
    /// Goes on with the player as last written; with a new one if there is none that can begin. Throws a
    /// <see cref="SaveInaccessibleException"/> if a file can't be read at all: the player may be whole there.
    /// </summary>
    public void Load(Action<PlayerSave> begin)
    {
        bool isNew = !Exists(path);
        _isWhole = TryLoad(path, begin);
        if (_isWhole || TryLoad(Previous, begin)) return;
        begin(new PlayerSave());
        if (!isNew) notifyPlayer?.Invoke("SaveDamaged");
    }

    /// <summary>Writes the player. What can't be written now is kept for <see cref="RetryWrite"/>.</summary>
    public void Write(byte[] content)
    {
        _pending = content;
        RetryWrite();
    }

    /// <summary>Tries again to write what couldn't be written.</summary>
    public void RetryWrite()
    {
        if (_pending == null) return;
        try
        {
            if (_isWhole) SafeFile.Move(path, Previous);
            _isWhole = false;
            SafeFile.Write(path, _pending);
            _isWhole = true;
            _pending = null;
            _isFailureReported = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Debug.LogError($"The player can't be saved: {e.Message}");
            if (!_isFailureReported) notifyPlayer?.Invoke(GetFailureText(e));
            _isFailureReported = true;
        }
    }

    /// <summary>What the player must know of a save that failed, as a key of the texts.</summary>
    private string GetFailureText(Exception e) =>
        new[] { path, Previous, path + SafeFile.TempSuffix }.Any(Directory.Exists) ? "SaveBlocked"
        : e is UnauthorizedAccessException ? "SaveForbidden" : "SaveFailed";

    private static bool TryLoad(string file, Action<PlayerSave> begin)
    {
        if (!File.Exists(file)) return false;
        byte[] content = Read(file);
        try
        {
            begin(Deserialize(SaveUpgrades.Apply(content)));
            return true;
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            // Where not even a new player can begin, the game is damaged, not his file.
            begin(new PlayerSave());
            Debug.LogError($"{file} can't be used and is put aside: {e}");
            PutAside(file);
            return false;
        }
    }

    private static byte[] Read(string file)
    {
        try { return SafeFile.Read(file); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new SaveInaccessibleException(file, e);
        }
    }

    private static void PutAside(string file)
    {
        try { SafeFile.KeepDamagedFile(file); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Debug.LogError($"{file} stays where it is: {e.Message}");
        }
    }

    /// <summary>A player has no parts that are nothing: what is empty isn't written.</summary>
    private static void RefuseNull(ReadOnlySpan<byte> content)
    {
        var reader = new Utf8JsonReader(content);
        while (reader.Read())
            if (reader.TokenType == JsonTokenType.Null) throw new JsonException($"nothing at {reader.TokenStartIndex}");
    }

    private static void FillListsWithoutSetter(JsonTypeInfo type)
    {
        foreach (JsonPropertyInfo property in type.Properties)
            if (property.Set == null) property.ObjectCreationHandling = JsonObjectCreationHandling.Populate;
    }
}

/// <summary>A player is there, but another program holds his file, or it belongs to somebody else.</summary>
public sealed class SaveInaccessibleException(string file, Exception cause) : IOException($"{file} can't be read", cause);
