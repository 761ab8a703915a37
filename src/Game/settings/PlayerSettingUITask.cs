using Set;

namespace VelkGame
{
    /// <summary>The player's profile and settings.</summary>
    [Screen(ComDef.PlayerSettingUI)]
    public sealed class PlayerSettingUITask(string name) : PanelTask<UI_Set>(name)
    {
        protected override void StartUpdateView()
        {
            // A dialog is still open if the player left the profile by a link.
            if (!IsReturning) panel.m_PlayerInfo.CloseDialogs();
            base.StartUpdateView();
        }

        public override void Refresh() => panel.Refresh();
    }

    /// <summary>The dialog for changing the player's name.</summary>
    [Screen(ComDef.ChangeNameUITask, Order = 2, Modal = true)]
    public sealed class ChangeNameUITask(string name) : PanelTask<UI_NameModify>(name)
    {
        protected override void StartUpdateView() => panel.Refresh();
    }
}

namespace Set
{
    public partial class UI_Set : IClosablePanel
    {
        public void Init(Action close)
        {
            m_BackBtn.Clicked.Set(close);
            m_c1.Changed.Add(() => m_Setting.m_c2.SelectedPage = "basic");
            m_PlayerInfo.Init(this);
            m_Setting.Init();
        }

        public void Refresh() => m_PlayerInfo.Refresh();
    }
}
