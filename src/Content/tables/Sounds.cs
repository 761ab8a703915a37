namespace VelkGame.Content;

/// <summary>A row for each sound.</summary>
static class SoundTables
{
    public static void Write(TableSet t, IEnumerable<string> sounds)
    {
        foreach (string key in sounds) t.Add(new SoundListConfig { SoundID = key, Resource = key, SoundOff = 1 }, key);
    }
}
