namespace VelkGame.Content;

/// <summary>A row for each sound.</summary>
static class SoundTables
{
    public static void Write(TableSet tables, IEnumerable<string> sounds)
    {
        foreach (string key in sounds) tables.Add(new SoundListConfig { SoundID = key, Resource = key, SoundOff = 1 }, key);
    }
}
