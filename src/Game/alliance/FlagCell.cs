namespace Common;

public partial class UI_FlagCell
{
    /// <param name="ground">ID of the background.</param>
    /// <param name="sign">ID of the symbol; 0 for none.</param>
    public void Show(int ground, int sign)
    {
        m_FlagBg.Url = PathUtil.GetAllianceFlagBg(ground);
        m_FlagPic.Visible = sign != 0;
        if (sign != 0) m_FlagPic.Url = PathUtil.GetAllianceFlagIcon(sign);
    }
}
