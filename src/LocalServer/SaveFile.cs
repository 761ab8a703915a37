using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using VelkGame.Engine;

namespace VelkGame.LocalServer;

/// <summary>
/// The saved game on disk. If the program crashes while saving, or the file is damaged later, the previous version is used.
/// </summary>
/// <param name="notifyPlayer">Receives messages for the player, as keys of texts.</param>
public sealed class SaveFile(string path, Action<string>? notifyPlayer = null)
{
    private const string PreviousSuffix = ".previous";

    private static readonly JsonSerializerOptions Options = new()
    {
        WriteIndented = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { FillListsWithoutSetter } },
    };

    private byte[]? _unsavedContent;
    private bool _isCurrentFileIntact, _isFailureReported;

    private string PreviousPath => path + PreviousSuffix;

    /// <summary>Whether there's a saved game. While the game is being saved, there may only be the previous version.</summary>
    public static bool Exists(string path) => File.Exists(path) || File.Exists(path + PreviousSuffix);

    public static byte[] Serialize(PlayerSave save) => JsonSerializer.SerializeToUtf8Bytes(save, Options);

    /// <summary>
    /// Reads a player from the content of a saved game. Throws a <see cref="JsonException"/> if the content is incomplete.
    /// </summary>
    public static PlayerSave Deserialize(ReadOnlySpan<byte> content)
    {
        ThrowIfAnyNull(content);
        return JsonSerializer.Deserialize<PlayerSave>(content, Options)!;
    }

    /// <summary>
    /// Locks the saved game until the result is disposed, so that two programs can't overwrite each other's progress. Throws an
    /// <see cref="IOException"/> if it's already locked.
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
                // After a restart, the previous process may still be shutting down.
                Thread.Sleep(50);
            }
        }
    }

    /// <summary>
    /// Loads the player, or creates a new one if neither version can be used. Throws a <see cref="SaveInaccessibleException"/> if
    /// a file can't be opened, because it may still be intact.
    /// </summary>
    /// <param name="startGame">Starts the game with the player. If it throws, the file counts as damaged.</param>
    public void Load(Action<PlayerSave> startGame)
    {
        bool isNew = !Exists(path);
        _isCurrentFileIntact = TryLoadSave(path, startGame);
        if (_isCurrentFileIntact) return;

        bool isPreviousLoaded = TryLoadSave(PreviousPath, startGame);
        if (isPreviousLoaded) return;

        startGame(new PlayerSave());
        if (!isNew) notifyPlayer?.Invoke("SaveDamaged");
    }

    /// <summary>Saves the player. If that fails, the content is kept for <see cref="RetryWrite"/>.</summary>
    public void Write(byte[] content)
    {
        _unsavedContent = content;
        RetryWrite();
    }

    /// <summary>Writes the content that couldn't be saved before.</summary>
    public void RetryWrite()
    {
        if (_unsavedContent == null) return;
        try
        {
            // The current file becomes the previous version. If the new file then can't be written, the next attempt must not
            // replace the previous version again.
            if (_isCurrentFileIntact) SafeFile.Replace(path, PreviousPath);
            _isCurrentFileIntact = false;
            SafeFile.Write(path, _unsavedContent);
            _isCurrentFileIntact = true;
            _unsavedContent = null;
            _isFailureReported = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Debug.LogError($"The player can't be saved: {e.Message}");
            if (!_isFailureReported) notifyPlayer?.Invoke(GetFailureTextKey(e));
            _isFailureReported = true;
        }
    }

    /// <summary>Returns the text that explains to the player why saving has failed.</summary>
    private string GetFailureTextKey(Exception e)
    {
        string[] files = [path, PreviousPath, path + SafeFile.TempSuffix];
        bool isFolderInTheWay = files.Any(Directory.Exists);
        if (isFolderInTheWay) return "SaveBlocked";

        return e is UnauthorizedAccessException ? "SaveForbidden" : "SaveFailed";
    }

    private static bool TryLoadSave(string file, Action<PlayerSave> startGame)
    {
        if (!File.Exists(file)) return false;
        byte[] content = Read(file);
        try
        {
            startGame(Deserialize(SaveUpgrades.UpgradeToLatestVersion(content)));
            return true;
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            // This throws if the game can't start with a new player either. In that case, the game is broken, not the file, so
            // the file stays where it is.
            startGame(new PlayerSave());
            Debug.LogError($"{file} can't be loaded and will be renamed: {e}");
            KeepDamagedFile(file);
            return false;
        }
    }

    private static byte[] Read(string file)
    {
        try
        {
            return SafeFile.Read(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new SaveInaccessibleException(file, e);
        }
    }

    private static void KeepDamagedFile(string file)
    {
        try
        {
            SafeFile.KeepDamagedFile(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Debug.LogError($"{file} can't be renamed: {e.Message}");
        }
    }

    /// <summary>
    /// Throws if a value is null. Saved games leave out empty values, so a null means that the file is damaged.
    /// </summary>
    private static void ThrowIfAnyNull(ReadOnlySpan<byte> content)
    {
        var reader = new Utf8JsonReader(content);
        while (reader.Read())
        {
            if (reader.TokenType == JsonTokenType.Null)
                throw new JsonException($"There's no value at {reader.TokenStartIndex}");
        }
    }

    private static void FillListsWithoutSetter(JsonTypeInfo type)
    {
        foreach (JsonPropertyInfo property in type.Properties)
        {
            if (property.Set == null) property.ObjectCreationHandling = JsonObjectCreationHandling.Populate;
        }
    }
}

/// <summary>Thrown if a saved game exists but can't be opened, because another program or another user has locked it.</summary>
public sealed class SaveInaccessibleException(string file, Exception cause) : IOException($"{file} can't be read", cause);
