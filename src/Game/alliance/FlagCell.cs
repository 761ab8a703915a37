namespace Common;

/// <summary>The flag of an alliance.</summary>
public partial class UI_FlagCell
{
    /// <param name="ground">The number of its ground.</param>
    /// <param name="sign">The number of the sign on it; 0 for none.</param>
    public void Show(int ground, int sign)
    {
        m_FlagBg.Url = PathUtil.GetAllianceFlagBg(ground);
        m_FlagPic.Visible = sign != 0;
        if (sign != 0) m_FlagPic.Url = PathUtil.GetAllianceFlagIcon(sign);
    }
}
