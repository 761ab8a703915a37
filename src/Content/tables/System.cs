namespace VelkGame.Content;

static class SystemTables
{
    private static readonly string[] ForbiddenWords =
        ["fuck", "Fuck", "shit", "Shit", "asshole", "Asshole", "arschloch", "Arschloch", "Scheiß"];

    public static void Write(TableSet t)
    {
        t.Add(new DataVersion { Version = 1 });
        for (int i = 0; i < ForbiddenWords.Length; i++)
            t.Add(new DirtywordsListConfig { ID = i + 1, Dirtywords = ForbiddenWords[i] }, i + 1);
    }
}
