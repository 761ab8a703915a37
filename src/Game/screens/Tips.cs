using Common;

namespace Common
{
    public partial class UI_TipsPanel
    {
        /// <summary>Shows a message and restarts its animation.</summary>
        public void Show(string word, Action closed)
        {
            m_PopUp.m_PromptText.Text = word;
            m_t0.Play(closed);
        }
    }
}

namespace VelkGame
{
    /// <summary>A short message that floats up and fades.</summary>
    [Screen(ComDef.TipsPanel, Order = 3)]
    public sealed class TipsPanelUITask(string name) : PanelTask<UI_TipsPanel>(name)
    {
        protected override void StartUpdateView() => panel.Show(GetClassParam<string>("word") ?? "", Close);
    }
}
