namespace Common;

public partial class UI_Btn_Label
{
    /// <summary>A tab that opens with a function of the game, at a level of the player.</summary>
    public void UpdateLock(int function)
    {
        int level = PathUtil.GetFunctionUnlockLvById(function);
        bool open = PlayerContext.UserBase.Level >= level;
        m_Unlock.Visible = !open;
        m_Tips.Text = Localize(Texts.FromLevel, level);
        this.SetLockReason(open ? null : Localize(Texts.ReachPlayerLevel, level));
    }
}
