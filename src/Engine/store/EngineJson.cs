using System.Text.Json;
using System.Text.Json.Serialization;

namespace VelkGame.Engine;

/// <summary>
/// Reads and writes the engine's JSON files. The code for this is generated, because reflection would delay the start of the
/// game.
/// </summary>
[JsonSourceGenerationOptions(JsonSerializerDefaults.Web)]
[JsonSerializable(typeof(Dictionary<string, string>))]
[JsonSerializable(typeof(Dictionary<string, JsonElement>))]
[JsonSerializable(typeof(Dictionary<string, SoundPlayer.Entry>))]
internal sealed partial class EngineJson : JsonSerializerContext;
