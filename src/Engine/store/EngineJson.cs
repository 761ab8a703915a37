using System.Text.Json;
using System.Text.Json.Serialization;

namespace VelkGame.Engine;

/// <summary>Reads and writes the engine's files with code that the build makes: reflection costs time at the start.</summary>
[JsonSourceGenerationOptions(JsonSerializerDefaults.Web)]
[JsonSerializable(typeof(Dictionary<string, string>))]
[JsonSerializable(typeof(Dictionary<string, JsonElement>))]
[JsonSerializable(typeof(Dictionary<string, SoundPlayer.Entry>))]
internal sealed partial class EngineJson : JsonSerializerContext;
