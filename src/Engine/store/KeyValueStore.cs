using System.Globalization;
using System.Text.Json;

namespace VelkGame.Engine;

/// <summary>
/// Settings that are stored on this computer. Changes are saved after a second, when the app ends, or by <see cref="Save"/>. A
/// crash while saving doesn't damage the old file.
/// </summary>
public sealed class KeyValueStore
{
    private const double SaveDelay = 1;

    private readonly string _file;
    private readonly Dictionary<string, string> _values = [];
    private readonly Lock _writing = new();
    /// <summary>Number of changes made so far, when the last save began, and in the file.</summary>
    private int _version, _savingVersion, _savedVersion;
    private double _unsavedSeconds;

    public KeyValueStore(string file)
    {
        _file = file;
        if (!File.Exists(file)) return;
        try
        {
            LoadFile();
        }
        catch (JsonException e)
        {
            EngineLog.Error($"{file} is damaged. It's kept under another name, and all settings are reset", e);
            // Keep the damaged file. If it just contains a typo, the settings can still be restored.
            Guard.Call(() => SafeFile.KeepDamagedFile(file), "Renaming the damaged settings");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The file can't be read now, but its content may be fine, so don't overwrite it.
            _savedVersion = int.MaxValue;
            EngineLog.Error($"{file} can't be read. Changed settings won't be saved", e);
        }
    }

    public bool HasKey(string key) => _values.ContainsKey(key);

    public string GetString(string key, string fallback = "") => _values.GetValueOrDefault(key, fallback);

    public int GetInt(string key, int fallback = 0) =>
        int.TryParse(_values.GetValueOrDefault(key), CultureInfo.InvariantCulture, out int value) ? value : fallback;

    public float GetFloat(string key, float fallback = 0) =>
        float.TryParse(_values.GetValueOrDefault(key), CultureInfo.InvariantCulture, out float value) ? value : fallback;

    public void SetString(string key, string value)
    {
        if (_values.TryGetValue(key, out string? old) && old == value) return;
        _values[key] = value;
        _version++;
    }

    public void SetInt(string key, int value) => SetString(key, value.ToString(CultureInfo.InvariantCulture));
    public void SetFloat(string key, float value) => SetString(key, value.ToString("R", CultureInfo.InvariantCulture));

    public void Delete(string key)
    {
        if (_values.Remove(key)) _version++;
    }

    /// <summary>Saves changes immediately.</summary>
    public void Save() => WriteFile(_version, Serialize());

    /// <summary>
    /// Saves changes after a delay. Called every frame. The file is written on another thread, because that can take longer than
    /// a frame.
    /// </summary>
    internal void UpdateAutosave(double seconds)
    {
        if (_savingVersion == _version) return;
        _unsavedSeconds += seconds;
        if (_unsavedSeconds < SaveDelay) return;

        _unsavedSeconds = 0;
        _savingVersion = _version;
        int version = _version;
        byte[] content = Serialize();
        Task.Run(() => WriteFile(version, content));
    }

    private void LoadFile()
    {
        using var reader = new StreamReader(new MemoryStream(SafeFile.Read(_file)));
        // Accept numbers without quotes, because somebody may have edited the file by hand.
        Dictionary<string, JsonElement>? values =
            JsonSerializer.Deserialize(reader.ReadToEnd(), EngineJson.Default.DictionaryStringJsonElement);
        foreach ((string key, JsonElement value) in values ?? []) _values[key] = value.ToString();
    }

    private byte[] Serialize() => JsonSerializer.SerializeToUtf8Bytes(_values, EngineJson.Default.DictionaryStringString);

    private void WriteFile(int version, byte[] content)
    {
        lock (_writing)
        {
            // Another thread may already have saved a newer version.
            if (version <= _savedVersion) return;
            try
            {
                SafeFile.Write(_file, content);
                _savedVersion = version;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineLog.Error($"{_file} can't be written", e);
            }
        }
    }
}
