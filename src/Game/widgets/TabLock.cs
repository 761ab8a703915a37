namespace Common;

public partial class UI_Btn_Label
{
    /// <summary>A tab that opens with a function of the game, at a level of the player.</summary>
    public void LockUntil(int function)
    {
        int level = PathUtil.GetFunctionUnlockLvById(function);
        bool open = PlayerContext.UserBase.Level >= level;
        m_Unlock.Visible = !open;
        m_Tips.Text = Words.Of(Texts.FromLevel, level);
        this.Lock(open ? null : Words.Of(Texts.ReachPlayerLevel, level));
    }
}
