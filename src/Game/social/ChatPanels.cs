/*
 * Lets the player report a chat message and unblock players. OnBuilt connects the buttons, Open
 * supplies the message, and the report goes out through ChatModel with the chosen reason. The
 * block list keeps no data of its own: its rows read ChatModel.blackList by index, so Refresh must
 * run whenever that list changes.
 */
using Common;

namespace Chat;

/// <summary>Dialog for reporting a message.</summary>
public partial class UI_ReportPanel
{
    private ChatItemData itemData = null!;

    /// <summary>The selected reason, from 1 to 4; 0 if none. Kept for the next report.</summary>
    private int reportOption;

    /// <summary>
    /// The position of a button sets the reason number that is sent: m_Btn_Harassment, at index 2,
    /// is reason 3.
    /// </summary>
    private Button[] Reasons => [m_Btn_Spam, m_Btn_Inapproprite, m_Btn_Harassment, m_Btn_SeriousViolation];

    public void Open(ChatItemData line)
    {
        Visible = true;
        itemData = line;
        m_ReportingPlayers.Text = Localize(Texts.Report, Markup.Escape(line.palyerName));
        m_ChatContent.Update(line, onTap: null);
    }

    protected override void OnBuilt()
    {
        // Otherwise a tap on the avatar would open the sender's player info.
        m_ChatContent.Touchable = false;
        m_Btn_Close.Clicked.Set(() => Visible = false);
        m_Btn_Report.Clicked.Set(OnClickReport);
        for (int i = 0; i < Reasons.Length; i++)
        {
            // Each handler needs its own copy, because handlers that captured i would all see its
            // final value, 4.
            int reason = i + 1;
            Reasons[i].Clicked.Set(() => changeCheck(reason));
        }
    }

    private void changeCheck(int option)
    {
        reportOption = option;
        for (int i = 0; i < Reasons.Length; i++)
            Reasons[i].Selected = i + 1 == option;
    }

    private void OnClickReport()
    {
        bool hasChosenReason = reportOption != 0;
        if (!hasChosenReason)
        {
            TipsUtil.OpenTips(Texts.ChooseAReasonFirst);
            return;
        }

        // The dialog closes without waiting for the reply, which ChatModel handles.
        PlayerContext.Instance.chatModel.ReportChatMessage(itemData.userId, reportOption, itemData.messageId);
        Visible = false;
    }
}

/// <summary>The list of blocked players.</summary>
public partial class UI_ShieldPanel
{
    private static ChatModel Model => PlayerContext.Instance.chatModel;

    protected override void OnBuilt()
    {
        m_Btn_Close.Clicked.Set(() => Visible = false);
        m_List_Shield.Virtual = true;
        m_List_Shield.SetRowRenderer<UI_ShieldItem>((index, row) => row.UpdateItem(Model.blackList[index]));
    }

    public void Refresh()
    {
        m_List_Shield.ItemCount = Model.blackList.Count;
        m_Tips.Visible = Model.blackList.Count == 0;
    }
}

public partial class UI_ShieldItem
{
    public void UpdateItem(UserSummary player)
    {
        m_Text_PlayerName.PlainText = player.name;
        m_Btn_Head.Show(player.avatar, player.avatarFrame, player.level);
        // The row stays until the server's reply removes the player from blackList and Refresh
        // runs.
        m_Btn_Relieve.Clicked.Set(() => PlayerContext.Instance.chatModel.RemoveChatBlacklist(player.id));
    }
}
