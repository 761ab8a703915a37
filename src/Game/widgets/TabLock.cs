namespace Common;

public partial class UI_Btn_Label
{
    /// <summary>Locks or unlocks a tab, depending on the player level that its feature requires.</summary>
    public void UpdateLock(int function)
    {
        int level = PathUtil.GetFunctionUnlockLvById(function);
        bool isUnlocked = PlayerContext.UserBase.Level >= level;
        m_access.SelectedPage = isUnlocked ? "open" : "locked";
        m_Tips.Text = Localize(Texts.FromLevel, level);
        this.SetLockReason(isUnlocked ? null : Localize(Texts.ReachPlayerLevel, level));
    }
}
