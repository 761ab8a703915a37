using System.Text;

namespace VelkGame;

/// <summary>Keeps what the player types within the room that the server has for it, which counts in bytes.</summary>
internal static class InputLimits
{
    /// <param name="counter">Shows how much is taken.</param>
    /// <returns>The length.</returns>
    public static int LimitLength(TextInput input, int maxBytes, Text counter)
    {
        string fitting = StringUtil.CutByteString(input.Text, maxBytes);
        if (fitting != input.Text) input.PlainText = fitting;
        int length = Encoding.UTF8.GetByteCount(fitting);
        counter.Text = $"{length}/{maxBytes}";
        return length;
    }

    /// <summary>Whether a text holds no forbidden word; one that does is cleaned, and the player told.</summary>
    public static bool CheckForbiddenWords(TextInput input)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (!config.CheckDirtyWords(input.Text)) return true;
        TipsUtil.OpenTips(Texts.WordsNotAllowed);
        input.PlainText = config.ReplaceDirtyWords(input.Text);
        return false;
    }
}
