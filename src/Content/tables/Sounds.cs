namespace VelkGame.Content;

/// <summary>The table of sounds, which has a row for each sound file.</summary>
static class SoundTables
{
    public static void Write(TableSet tables, IEnumerable<string> sounds)
    {
        foreach (string key in sounds) tables.Add(new SoundListConfig { SoundID = key, Resource = key, SoundOff = 1 }, key);
    }
}
