namespace VelkGame;

/// <summary>
/// The random numbers of one fight. A seed must always give the same fight, so this is our own generator (PCG-32): the one in
/// .NET may change.
/// </summary>
public sealed class FightRandom
{
    private const ulong Multiplier = 6364136223846793005;
    private const ulong Increment = 1442695040888963407;

    private ulong _state;

    public FightRandom(int seed)
    {
        _state = unchecked((ulong)seed + Increment);
        NextBits();
    }

    /// <summary>Returns a random integer from <paramref name="low"/> up to, but not including, <paramref name="high"/>.</summary>
    public int Next(int low, int high)
    {
        if (high <= low) return low;

        // Scale 32 random bits to the range.
        ulong range = (ulong)((long)high - low);
        return low + (int)(NextBits() * range >> 32);
    }

    public float NextFloat(float low = 0, float high = 1) => low + (high - low) * (NextBits() >> 8) * (1f / (1 << 24));

    private uint NextBits()
    {
        ulong old = _state;
        _state = unchecked(old * Multiplier + Increment);
        return uint.RotateRight((uint)((old >> 18 ^ old) >> 27), (int)(old >> 59));
    }
}
