namespace Common;

public partial class UI_FlagCell
{
    /// <param name="background">ID of the background.</param>
    /// <param name="symbol">ID of the symbol; 0 for none.</param>
    public void Show(int background, int symbol)
    {
        m_FlagBg.Url = PathUtil.GetAllianceFlagBg(background);
        m_FlagPic.Visible = symbol != 0;
        if (symbol != 0)
            m_FlagPic.Url = PathUtil.GetAllianceFlagIcon(symbol);
    }
}
