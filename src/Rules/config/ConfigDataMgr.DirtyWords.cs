namespace VelkGame;

public partial class ConfigDataMgr
{
    private IEnumerable<string> DirtyWords => Rows(DirtywordsListConfigs).Select(row => row.Dirtywords).Where(word => word != "");

    public bool CheckDirtyWords(string text) => DirtyWords.Any(text.Contains);

    /// <summary>The text with an asterisk for every character of a forbidden word.</summary>
    public string ReplaceDirtyWords(string text) =>
        DirtyWords.Aggregate(text, (masked, word) => masked.Replace(word, new string('*', word.Length)));
}
