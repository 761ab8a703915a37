namespace VelkGame.Engine;

/// <summary>The emitters of an effect. In a looping effect, each particle starts again at the end of its life.</summary>
internal sealed record EffectLook(bool Loops, params Emitter[] Emitters)
{
    public float Duration { get; } = Emitters.Length == 0 ? 0 : Emitters.Max(emitter => emitter.End);
}
