using Common;

namespace Common
{
    public partial class UI_TipsPanel
    {
        /// <summary>Shows a line from the start of its rise.</summary>
        public void Show(string word, Action closed)
        {
            m_PopUp.m_PromptText.Text = word;
            m_t0.Play(closed);
        }
    }
}

namespace VelkGame
{
    /// <summary>The floating line.</summary>
    [Screen(ComDef.TipsPanel, Order = 3)]
    public sealed class TipsPanelUITask(string name) : PanelTask<UI_TipsPanel>(name)
    {
        protected override void StartUpdateView() => panel.Show(GetClassParam<string>("word") ?? "", Close);
    }
}
