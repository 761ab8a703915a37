namespace VelkGame.Engine;

/// <summary>What an effect is made of. One that repeats itself starts each particle anew when its life is over.</summary>
internal sealed record EffectLook(bool Loops, params Emitter[] Emitters)
{
    public float Length { get; } = Emitters.Length == 0 ? 0 : Emitters.Max(emitter => emitter.End);
}
