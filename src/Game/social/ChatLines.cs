namespace Chat;

/// <summary>A list row that displays a chat entry.</summary>
internal interface IChatLine
{
    void Update(ChatItemData line);
}

/// <summary>A message from another player.</summary>
public partial class UI_ChatLeft
{
    /// <param name="onTap">Called when the message is tapped, with the node that holds the sender's name and text.</param>
    public void Update(ChatItemData line, Action<Node, ChatItemData>? onTap)
    {
        m_name.Text = line.titleStr;
        Bubble.Show(m_msg_l, line.chatMessage);
        m_Btn_head_l.Show(line.avatar, line.avatarFrame, line.playerLv);
        m_Btn_head_l.Clicked.Set(() => PlayerInfoUITask.Open(line.userId));
        m_Btn_ChatLeft.Clicked.Set(() => onTap?.Invoke(m_Speech, line));
    }
}

/// <summary>One of the player's own messages.</summary>
public partial class UI_ChatRight : IChatLine
{
    public void Update(ChatItemData line)
    {
        Bubble.Show(m_msg_r, line.chatMessage);
        m_Btn_head_r.Show(line.avatar, line.avatarFrame, line.playerLv);
        m_Btn_head_r.Clicked.Set(() => PlayerInfoUITask.Open(line.userId));
    }
}

public partial class UI_ChatTime : IChatLine
{
    public void Update(ChatItemData line) => m_ChatTime.Text = line.chatMessage;
}

/// <summary>A system message, such as an alliance event. Tapping it opens the Titan or player that it mentions.</summary>
public partial class UI_SystemInfo : IChatLine
{
    private const float MaxWidth = 560;

    public void Update(ChatItemData line)
    {
        m_msg_r.Text = line.chatMessage;
        Bubble.FitWidth(m_msg_r, MaxWidth);
        Clicked.Set(() =>
        {
            bool isAboutTitan = line.AllianceEvent
                is AllianceMessage.TitanAppeared or AllianceMessage.TitanDefeated or AllianceMessage.TitanEscaped;
            if (isAboutTitan)
                UIManager.Instance.Open(ComDef.AllianceUI, push: true, mode: AllianceTask.TitanTab);
            else if (line.userId != 0)
                PlayerInfoUITask.Open(line.userId);
        });
    }
}

public partial class UI_RankInfo : IChatLine
{
    public void Update(ChatItemData line)
    {
        m_msg_l.Text = line.rankMessage1;
        m_msg_r.Text = line.rankMessage2;
    }
}

internal static class Bubble
{
    private const float MaxWidth = 440;

    public static void Show(Text text, string content)
    {
        text.PlainText = content;
        FitWidth(text, MaxWidth);
    }

    /// <summary>Makes a text node as narrow as its content allows.</summary>
    public static void FitWidth(Text text, float maxWidth)
    {
        text.Width = maxWidth;
        text.Width = Math.Min(maxWidth, MathF.Ceiling(text.TextWidth) + 1);
    }

    /// <summary>Shows text on a single line. Long text is cut after a whole word, and the ellipsis is added.</summary>
    public static void ShowTrimmed(Text text, string content, float maxWidth, string ellipsis = "…")
    {
        // Remove words from the end until the text fits.
        text.Text = content;
        string removedWord = "";
        while (text.Width > maxWidth)
        {
            int lastSpace = content.LastIndexOf(' ');
            if (lastSpace <= 0) break;

            removedWord = content[lastSpace..];
            content = content[..lastSpace];
            text.Text = content.TrimEnd('.') + ellipsis;
        }

        // If too little text is left, add part of the last removed word. This often happens in languages without spaces.
        bool isTooShort = removedWord != "" && text.Width <= maxWidth * 2 / 3;
        if (isTooShort)
            AddPartOfWord(text, content, removedWord, maxWidth, ellipsis);
    }

    /// <summary>Shows the content and as much of the next word as fits.</summary>
    private static void AddPartOfWord(Text text, string content, string nextWord, float maxWidth, string ellipsis)
    {
        // Don't cut a markup tag, such as [/color], into pieces.
        int start = nextWord.LastIndexOf(']') + 1;
        for (int end = nextWord.Length - 1; end > start; end--)
        {
            bool splitsCharacter = char.IsHighSurrogate(nextWord[end - 1]);
            if (splitsCharacter) continue;

            text.Text = content + nextWord[..end] + ellipsis;
            if (text.Width <= maxWidth) return;
        }

        // No part of the word fits.
        text.Text = content.TrimEnd('.') + ellipsis;
    }
}
