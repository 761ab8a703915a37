using Guide;

namespace VelkGame
{
    /// <summary>
    /// Lets the player select how to control fights: by tapping groups of runes or by swapping runes. The tutorial continues with
    /// the commands for that mode.
    /// </summary>
    [Screen(ComDef.GuideFightModeSelect, Order = 3)]
    public sealed class GuideFightModeSelectUITask(string name) : PanelTask<UI_GuideSelect>(name)
    {
        private string m_sChoose0 = "", m_sChoose1 = "";

        protected override void OnGameObjectCreate()
        {
            panel.OnChoose = mode =>
            {
                Close();
                // The tutorial has passed separate commands for players who tap and for those who swap runes.
                string commands = mode == EmOperation.Click ? m_sChoose0 : m_sChoose1;
                GuideManager.ProcessEndType(commands);
            };
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            m_sChoose0 = GetClassParam<string>("param0") ?? m_sChoose0;
            m_sChoose1 = GetClassParam<string>("param1") ?? m_sChoose1;
        }
    }
}

namespace Guide
{
    public partial class UI_GuideSelect
    {
        private EmOperation _selected;

        public Action<EmOperation>? OnChoose { get; set; }

        protected override void OnBuilt()
        {
            m_Model1.Clicked.Set(() => ChangeSelect(EmOperation.Click));
            m_Model2.Clicked.Set(() => ChangeSelect(EmOperation.Slide));
            m_Sure0.Clicked.Set(ConfirmSelection);
            ChangeSelect(EmOperation.Slide);
        }

        private void ConfirmSelection()
        {
            bool isTapMode = _selected == EmOperation.Click;
            PlayerContext.UserBase.fightOperation = _selected;
            TrackUtil.LogPixel(isTapMode ? ComDef.Pixel_GuideSelectClick : ComDef.Pixel_GuideSelectSlide);
            OnChoose?.Invoke(_selected);
        }

        public void ChangeSelect(EmOperation mode)
        {
            _selected = mode;
            m_cSlice.SelectedPage = mode == EmOperation.Slide ? "slide" : "tap";
            m_Model1.m_c1.SelectedPage = mode == EmOperation.Click ? "selected" : "not selected";
            m_Model2.m_c1.SelectedPage = mode == EmOperation.Slide ? "selected" : "not selected";
        }
    }
}
