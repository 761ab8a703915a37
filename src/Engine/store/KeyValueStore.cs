using System.Globalization;
using System.Text.Json;

namespace VelkGame.Engine;

/// <summary>
/// Small local settings by key. They reach the disk a second after a change, with <see cref="Save"/> and when the app ends;
/// a crash while writing keeps the old state.
/// </summary>
public sealed class KeyValueStore
{
    private const double SaveAfter = 1;

    private readonly string _file;
    private readonly Dictionary<string, string> _values = [];
    private readonly Lock _writing = new();
    private int _version, _begun, _written;
    private double _unsaved;

    public KeyValueStore(string file)
    {
        _file = file;
        if (!File.Exists(file)) return;
        try
        {
            using var text = new StreamReader(new MemoryStream(SafeFile.Read(file)));
            // Who edits the file may write numbers without quotes.
            foreach ((string key, JsonElement value) in
                JsonSerializer.Deserialize(text.ReadToEnd(), EngineJson.Default.DictionaryStringJsonElement) ?? [])
                _values[key] = value.ToString();
        }
        catch (JsonException e)
        {
            EngineLog.Error($"{file} is damaged and put aside; settings start anew", e);
            // Who mistyped a line finds the others there, and the ids by which login sites know his device.
            Guard.Call(() => SafeFile.KeepDamagedFile(file), "Putting the settings aside");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // It may be whole, so it stays as it is.
            _written = int.MaxValue;
            EngineLog.Error($"{file} can't be read; settings last until the end", e);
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
        _version++;
    }

    public void SetInt(string key, int value) => SetString(key, value.ToString(CultureInfo.InvariantCulture));
    public void SetFloat(string key, float value) => SetString(key, value.ToString("R", CultureInfo.InvariantCulture));

    public void Delete(string key)
    {
        if (_values.Remove(key)) _version++;
    }

    /// <summary>Writes what has changed, now.</summary>
    public void Save() =>
        Write(_version, JsonSerializer.SerializeToUtf8Bytes(_values, EngineJson.Default.DictionaryStringString));

    /// <summary>Writes changes in the background once they are old enough: a disk may take longer than a frame.</summary>
    internal void Step(double seconds)
    {
        if (_begun == _version) return;
        _unsaved += seconds;
        if (_unsaved < SaveAfter) return;
        _unsaved = 0;
        _begun = _version;
        (int version, byte[] content) =
            (_version, JsonSerializer.SerializeToUtf8Bytes(_values, EngineJson.Default.DictionaryStringString));
        Task.Run(() => Write(version, content));
    }

    private void Write(int version, byte[] content)
    {
        lock (_writing)
        {
            if (version <= _written) return;
            try
            {
                SafeFile.Write(_file, content);
                _written = version;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineLog.Error($"{_file} can't be written", e);
            }
        }
    }
}
