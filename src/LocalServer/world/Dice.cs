namespace VelkGame.LocalServer;

/// <summary>
/// Chance that always falls the same way: the same seed, thing and question give the same answer, on every day and machine.
/// </summary>
public readonly record struct Dice(int Seed)
{
    /// <summary>From 0 up to, but never, 1.</summary>
    public double Roll(int thing, string question) => (Mix(thing, question) >> 11) * (1.0 / (1L << 53));

    public int Roll(int thing, string question, int sides) => (int)(Roll(thing, question) * sides);

    public T Pick<T>(int thing, string question, IReadOnlyList<T> from) => from[Roll(thing, question, from.Count)];

    private ulong Mix(int thing, string question)
    {
        ulong mixed = Stir((ulong)(uint)Seed << 32 | (uint)thing);
        foreach (char letter in question) mixed = Stir(mixed ^ letter);
        return mixed;
    }

    private static ulong Stir(ulong value)
    {
        value += 0x9E3779B97F4A7C15;
        value = (value ^ value >> 30) * 0xBF58476D1CE4E5B9;
        value = (value ^ value >> 27) * 0x94D049BB133111EB;
        return value ^ value >> 31;
    }
}
