namespace VelkGame.LocalServer;

/// <summary>Random numbers that are always the same for the same seed, ID and purpose, on every day and every computer.</summary>
public readonly record struct SeededDice(int Seed)
{
    /// <summary>Returns a number from 0 up to, but not including, 1.</summary>
    public double Roll(int id, string purpose) => (Hash(id, purpose) >> 11) * (1.0 / (1L << 53));

    public int Roll(int id, string purpose, int sides) => (int)(Roll(id, purpose) * sides);

    public T Pick<T>(int id, string purpose, IReadOnlyList<T> from) => from[Roll(id, purpose, from.Count)];

    private ulong Hash(int id, string purpose)
    {
        ulong mixed = MixBits((ulong)(uint)Seed << 32 | (uint)id);
        foreach (char letter in purpose) mixed = MixBits(mixed ^ letter);
        return mixed;
    }

    private static ulong MixBits(ulong value)
    {
        value += 0x9E3779B97F4A7C15;
        value = (value ^ value >> 30) * 0xBF58476D1CE4E5B9;
        value = (value ^ value >> 27) * 0x94D049BB133111EB;
        return value ^ value >> 31;
    }
}
