namespace VelkGame;

public partial class ConfigDataMgr
{
    private IEnumerable<string> DirtyWords =>
        GetRows(DirtywordsListConfigs).Select(row => row.Dirtywords).Where(word => word != "");

    public bool CheckDirtyWords(string text) => DirtyWords.Any(text.Contains);

    /// <summary>Replaces each character of a forbidden word with an asterisk.</summary>
    public string ReplaceDirtyWords(string text) =>
        DirtyWords.Aggregate(text, (masked, word) => masked.Replace(word, new string('*', word.Length)));
}
