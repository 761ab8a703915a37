/*
 * Lets the player pick a fight control mode and saves it only on confirmation. The screen task
 * hands the panel its "Changed" callback and preselects the saved mode. Clicks on the two handles
 * then change only UI_Choose.Selected, which m_Sure compares with the saved mode before calling
 * ChangeMode.
 */
using Set;

namespace VelkGame
{
    /// <summary>Lets the player select how to control fights. The selection applies from the next fight on.</summary>
    [Screen(ComDef.FightModify, Order = 2, Modal = true, Group = 3)]
    public sealed class FightModifyUITask(string name) : PanelTask<UI_FightModify>(name)
    {
        protected override void StartUpdateView()
        {
            panel.OnChanged = GetClassParam<Action>("Changed");
            panel.m_Choose.SelectMode(PlayerContext.UserBase.fightOperation);
        }
    }
}

namespace Set
{
    public partial class UI_FightModify : IClosablePanel
    {
        /// <summary>Called after the player has selected a different mode.</summary>
        public Action? OnChanged { get; set; }

        public void Init(Action close)
        {
            // Closing this way drops the choice, because nothing has been written to UserBase yet.
            m_Btn_Close.Clicked.Set(close);
            m_Sure.Clicked.Set(() =>
            {
                // Confirming the mode that's already saved just closes the panel, with no callback
                // and no tracking.
                bool hasChanged = PlayerContext.UserBase.fightOperation != m_Choose.Selected;
                if (hasChanged) ChangeMode(m_Choose.Selected);
                close();
            });
        }

        private void ChangeMode(EmOperation mode)
        {
            bool isTapMode = mode == EmOperation.Click;
            // Saved before OnChanged runs, so that the callback already reads the new mode.
            PlayerContext.UserBase.fightOperation = mode;
            OnChanged?.Invoke();
            TrackUtil.LogPixel(isTapMode ? ComDef.Pixel_SetSelectClick : ComDef.Pixel_SetSelectSlide);
        }
    }

    /// <summary>The two ways to control fights, each demonstrated by an animated hand.</summary>
    public partial class UI_Choose
    {
        public EmOperation Selected { get; private set; }

        public void SelectMode(EmOperation mode)
        {
            Selected = mode;
            // Each handle is compared separately, so selecting one resets the other. A mode that
            // is neither Click nor Slide leaves both "not chosen".
            m_Handle1.m_c1.SelectedPage = mode == EmOperation.Click ? "chosen" : "not chosen";
            m_Handle2.m_c1.SelectedPage = mode == EmOperation.Slide ? "chosen" : "not chosen";
        }

        protected override void OnBuilt()
        {
            m_Handle1.Clicked.Set(() => SelectMode(EmOperation.Click));
            m_Handle2.Clicked.Set(() => SelectMode(EmOperation.Slide));
        }

        protected override void OnShown()
        {
            base.OnShown();
            m_Handle1.m_Animation1.m_t0.Play(times: -1);
            m_Handle2.m_Animation2.m_t0.Play(times: -1);
        }
    }
}
