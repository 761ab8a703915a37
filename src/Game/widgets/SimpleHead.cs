namespace Common;

/// <summary>A player's portrait in its frame.</summary>
public partial class UI_SimpleHead
{
    /// <param name="avatar">ID of the portrait; 0 for none.</param>
    /// <param name="frame">ID of the frame; 0 for none.</param>
    /// <param name="level">Level of the player; 0 to hide it.</param>
    public void Show(int avatar, int frame, int level = 0)
    {
        m_Head.Url = avatar > 0 ? PathUtil.GetHeadIconById(avatar) : "";
        m_ElementFr.Url = frame > 0 ? PathUtil.GetHeadIconById(frame) : "";
        m_HeroLevel.Text = $"{level}";
        m_HeroLevel.Visible = m_LevelBg.Visible = level > 0;
        m_HeadPicLock.Visible = false;
    }
}

/// <summary>A player's portrait that can be tapped.</summary>
public partial class UI_GameplayerCell
{
    public void Show(int avatar, int frame, int level)
    {
        m_Head.Url = PathUtil.GetHeadIconById(avatar);
        m_ElementFr.Url = PathUtil.GetHeadIconById(frame);
        m_HeroLevel.Text = $"{level}";
    }
}
