using System.Text.Json;
using System.Text.Json.Serialization;

namespace VelkGame.Engine;

/// <summary>
/// Reads and writes the engine's JSON files. The code is generated, because with reflection, the game would take longer to start.
/// </summary>
[JsonSourceGenerationOptions(JsonSerializerDefaults.Web)]
[JsonSerializable(typeof(Dictionary<string, string>))]
[JsonSerializable(typeof(Dictionary<string, JsonElement>))]
[JsonSerializable(typeof(Dictionary<string, SoundPlayer.Entry>))]
internal sealed partial class EngineJson : JsonSerializerContext;
