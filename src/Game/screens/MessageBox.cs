using Common;

namespace Common
{
    public enum MessageBoxStyleType
    {
        OK = 0,
        OK_CANCLE = 1,
        None = 2,
    }

    public partial class UI_PopUpPanel : IClosablePanel
    {
        internal const float BottomMargin = 32, ButtonRowHeight = 96, CheckBoxHeight = 64;
        internal const double NextQuestionDelay = 0.6;

        private const double CancelDelay = 0.8;

        private PopUpPanelParams _params = new();
        private Action _close = () => { };

        protected override void OnBuilt()
        {
            // This button may appear where the player has just tapped, so it ignores clicks until the player has had time to read
            // the message.
            m_Btn_ok.IgnoresHastyClicks = true;
            m_Btn_ok.Clicked.Add(() => CloseAndRun(_params.OkAction));
            // This is the button in the middle of message boxes that have only one.
            m_Btn_okm.Clicked.Add(() => CloseAndRun(_params.OkAction));
            m_Btn_cancel.Clicked.Add(() => CloseAndRun(_params.CancleAction));
            m_closeButton.Clicked.Add(() => CloseAndRun(_params.CloseAction));
            m_Btn_Bg.Clicked.Add(() =>
            {
                if (!_params.RequiresChoice) CloseAndRun(_params.CloseAction);
            });
        }

        public void Init(Action close) => _close = close;

        public void Show(PopUpPanelParams content)
        {
            _params = content;
            m_BoxName.Text = OrDefault(content.Title, Texts.Notice);
            m_msg.Text = content.Msg ?? "";
            ShowButtons(content);

            bool hasButtons = content.StyleType != MessageBoxStyleType.None;
            float buttonHeight = hasButtons ? ButtonRowHeight : 0;
            FitToText(m_Box, m_msg, spaceBelow: buttonHeight + BottomMargin);
        }

        private void ShowButtons(PopUpPanelParams content)
        {
            // There are either two buttons side by side, or a single one in the middle.
            bool hasTwoButtons = content.StyleType == MessageBoxStyleType.OK_CANCLE;
            m_Btn_ok.Visible = hasTwoButtons;
            m_Btn_cancel.Visible = hasTwoButtons;
            m_Btn_okm.Visible = content.StyleType == MessageBoxStyleType.OK;

            string okTitle = OrDefault(content.OkTitle, Texts.BoxOk);
            m_Btn_ok.Title = okTitle;
            m_Btn_okm.Title = okTitle;
            m_Btn_cancel.Title = OrDefault(content.CancleTitle, Texts.BoxCancel);

            // Some message boxes appear unexpectedly. Don't let an accidental tap cancel them.
            if (content.RequiresChoice) m_Btn_cancel.IgnoreClicks(CancelDelay);

            m_closeButton.Visible = !content.HideCloseBtn;
            m_TitleBg.Style = Theme.Get(content.HideCloseBtn ? "title-bar" : "title-bar-close");
        }

        /// <summary>Adjusts the height of a box to its text, and centers the box.</summary>
        /// <param name="spaceBelow">Space between the text and the lower edge of the box.</param>
        internal static void FitToText(Node box, Text text, float spaceBelow)
        {
            box.Height = text.Y + text.Height + spaceBelow;
            box.Center();
        }

        internal static string OrDefault(string? text, string defaultKey) => string.IsNullOrEmpty(text) ? defaultKey : text;

        private void CloseAndRun(Action? action)
        {
            PopUpPanelParams answeredQuestion = _params;
            _close();
            action?.Invoke();

            // The action may have asked the next question in the same place. Don't let a double tap confirm that, too.
            bool hasNextQuestion = _params != answeredQuestion;
            if (hasNextQuestion) m_Btn_ok.IgnoreClicks(NextQuestionDelay);
        }
    }

    public partial class UI_PopUpWithSkip : IClosablePanel
    {
        private PopUpPanelParams _params = new();
        private Action _close = () => { };

        protected override void OnBuilt()
        {
            m_Btn_ok.IgnoresHastyClicks = m_BtnCheck.IgnoresHastyClicks = true;
            m_Btn_ok.Clicked.Add(() => CloseAndRun(_params.OkAction));
            m_Btn_cancel.Clicked.Add(() => CloseAndRun(_params.CancleAction));
            m_closeButton.Clicked.Add(() => CloseAndRun(_params.CancleAction));
            m_Btn_Bg.Clicked.Add(() => CloseAndRun(_params.CancleAction));
            m_BtnCheck.Changed.Add(() => PlayerContext.Instance.cityData.CityPopupPanelNeedSkip = m_BtnCheck.Selected);
        }

        public void Init(Action close) => _close = close;

        public void UpdateMessageBoxView(PopUpPanelParams content)
        {
            const float spaceBelowText =
                UI_PopUpPanel.CheckBoxHeight + UI_PopUpPanel.ButtonRowHeight + UI_PopUpPanel.BottomMargin;

            _params = content;
            m_BoxName.Text = UI_PopUpPanel.OrDefault(content.Title, Texts.Notice);
            m_msg.Text = content.Msg ?? "";
            m_BtnCheck.Selected = false;
            m_Btn_ok.Title = UI_PopUpPanel.OrDefault(content.OkTitle, Texts.BoxOk);
            m_Btn_cancel.Title = UI_PopUpPanel.OrDefault(content.CancleTitle, Texts.BoxCancel);
            UI_PopUpPanel.FitToText(m_Box, m_msg, spaceBelowText);
        }

        private void CloseAndRun(Action? action)
        {
            _close();
            action?.Invoke();
        }
    }
}

namespace VelkGame
{
    /// <summary>Content of a message box. Buttons without a title get the default one.</summary>
    public sealed class PopUpPanelParams
    {
        public string? Title { get; init; }
        public string? Msg { get; init; }

        /// <summary>
        /// Returns the current text, if the text changes over time. The message box closes when this callback returns null.
        /// </summary>
        public Func<string?>? GetCurrentMsg { get; init; }
        public MessageBoxStyleType StyleType { get; init; }
        public string? OkTitle { get; init; }
        public Action? OkAction { get; init; }
        public string? CancleTitle { get; init; }
        public Action? CancleAction { get; init; }
        public Action? CloseAction { get; init; }
        public bool HideCloseBtn { get; init; }

        /// <summary>
        /// Whether the player has to tap one of the buttons. Otherwise, a tap outside the message box closes it, too.
        /// </summary>
        public bool RequiresChoice { get; init; }
    }

    /// <summary>The message box. There's only one, so a new message replaces the previous one.</summary>
    [Screen(ComDef.PopUpPanel, Order = 2, Modal = true)]
    public sealed class PopUpPanelUITask(string name) : PanelTask<UI_PopUpPanel>(name)
    {
        protected override void StartUpdateView() => panel.Show(GetClassParam<PopUpPanelParams>("params") ?? new());
    }

    /// <summary>A confirmation in the city, with a check box that turns off all further questions of this kind.</summary>
    [Screen(ComDef.PopUpPanelWithSkipUITask, Order = 2, Modal = true)]
    public sealed class PopUpPanelWithSkipUITask(string name) : PanelTask<UI_PopUpWithSkip>(name)
    {
        protected override void StartUpdateView() =>
            panel.UpdateMessageBoxView(GetClassParam<PopUpPanelParams>("params") ?? new());

        /// <summary>Updates a text that changes over time. When there's no text anymore, closes the message box.</summary>
        public override void Refresh()
        {
            Func<string?>? getCurrentMsg = GetClassParam<PopUpPanelParams>("params")?.GetCurrentMsg;
            if (getCurrentMsg == null) return;

            string? message = getCurrentMsg();
            if (message == null)
            {
                Close();
            }
            else if (message != panel.m_msg.Text)
            {
                panel.m_msg.Text = message;
                // The player may already be tapping OK, after reading the old text.
                panel.m_Btn_ok.IgnoreClicks(UI_PopUpPanel.NextQuestionDelay);
            }
        }
    }

    /// <summary>A help text, opened by a button with a question mark.</summary>
    [Screen(ComDef.HelpPanel, Order = 2, Modal = true)]
    public sealed class HelpPanelUITask(string name) : PanelTask<UI_HelpPanel>(name)
    {
        private const float VerticalPadding = 128, MaxHeight = 1000;

        protected override Node CloseButton => panel.m_closeButton;

        protected override void StartUpdateView()
        {
            if (GetClassParam<string>("BoxName") is { } title) panel.m_BoxName.Text = title;
            if (GetClassParam<string>("msg") is { } text) panel.m_msg.Text = text;
            panel.Height = Math.Min(panel.m_msg.Height + VerticalPadding, MaxHeight);
            panel.Center();
        }
    }
}
