using System.Text;

namespace VelkGame;

/// <summary>Limits what players can type into a text box.</summary>
internal static class InputLimits
{
    /// <summary>Shortens the text in a text box to the maximum length, and shows its length in a counter.</summary>
    /// <param name="counter">Shows the current and the maximum length, both in bytes.</param>
    /// <returns>The length in bytes.</returns>
    public static int LimitLength(TextInput input, int maxBytes, Text counter)
    {
        string fitting = StringUtil.CutByteString(input.Text, maxBytes);
        if (fitting != input.Text) input.PlainText = fitting;
        int length = Encoding.UTF8.GetByteCount(fitting);
        counter.Text = $"{length}/{maxBytes}";
        return length;
    }

    /// <summary>
    /// Replaces forbidden words in a text box and tells the player about them. Returns true if there were none.
    /// </summary>
    public static bool CheckForbiddenWords(TextInput input)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (!config.CheckDirtyWords(input.Text)) return true;

        TipsUtil.OpenTips(Texts.WordsNotAllowed);
        input.PlainText = config.ReplaceDirtyWords(input.Text);
        return false;
    }
}
