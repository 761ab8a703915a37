using System.Globalization;
using System.Text.Json;

namespace VelkGame.Engine;

/// <summary>
/// Small local settings by key. They reach the disk with <see cref="Save"/> and when the app ends; a crash while writing
/// keeps the old state.
/// </summary>
public sealed class KeyValueStore
{
    private readonly string _file;
    private readonly Dictionary<string, string> _values = [];
    private bool _changed;

    public KeyValueStore(string file)
    {
        _file = file;
        if (!File.Exists(file)) return;
        try
        {
            _values = JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file)) ?? [];
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"{file} can't be read; settings start anew", e);
        }
    }

    public bool Has(string key) => _values.ContainsKey(key);

    public string GetString(string key, string fallback = "") => _values.GetValueOrDefault(key, fallback);

    public int GetInt(string key, int fallback = 0) =>
        int.TryParse(_values.GetValueOrDefault(key), CultureInfo.InvariantCulture, out int value) ? value : fallback;

    public float GetFloat(string key, float fallback = 0) =>
        float.TryParse(_values.GetValueOrDefault(key), CultureInfo.InvariantCulture, out float value) ? value : fallback;

    public void SetString(string key, string value)
    {
        if (_values.TryGetValue(key, out string? old) && old == value) return;
        _values[key] = value;
        _changed = true;
    }

    public void SetInt(string key, int value) => SetString(key, value.ToString(CultureInfo.InvariantCulture));
    public void SetFloat(string key, float value) => SetString(key, value.ToString("R", CultureInfo.InvariantCulture));

    public void Delete(string key) => _changed |= _values.Remove(key);

    public void Save()
    {
        if (!_changed) return;
        try
        {
            SafeFile.Write(_file, JsonSerializer.SerializeToUtf8Bytes(_values));
            _changed = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"{_file} can't be written", e);
        }
    }
}
