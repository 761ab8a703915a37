using Guide;
using SkiaSharp;

namespace VelkGame
{
    /// <summary>
    /// Covers the screen but for what the player shall tap, and says why. While its target isn't there, or something lies over
    /// it, it lets everything through.
    /// </summary>
    [Screen(ComDef.GuideUI, Order = 2)]
    public sealed class GuideUITask(string name) : PanelTask<UI_GuideMain>(name)
    {
        /// <summary>It has found what it points at.</summary>
        public bool IsPointing => m_GOCreated && panel.IsPointing;

        protected override void OnOpened() => Scope.OnEnd(panel.Clear);

        protected override void StartUpdateView()
        {
            if (GetClassParam<GuideUIParam>("param") is { } param) panel.Show(param, Close);
        }
    }

    /// <summary>Keeps stray taps away while a step looks for what it will point at.</summary>
    [Screen(ComDef.GuideEmptyUITask, Order = 3)]
    public sealed class GuideEmptyUITask(string name) : PanelTask<UI_GuideEmpty>(name)
    {
        /// <summary>The way out shows when the step keeps the player waiting: a second tap would hit it by mistake.</summary>
        private const double Patience = 1.5;

        protected override void StartUpdateView()
        {
            panel.m_BtnSkipSegment.Offer(null);
            App.Current.After(Patience, () => panel.m_BtnSkipSegment.Offer(GetClassParam<Action>("skip")), Scope);
        }
    }

    /// <summary>Points at something for as long as the player doesn't tap.</summary>
    [Screen(ComDef.GuidePopTip, Order = 2)]
    public sealed class GuidePopTipUITask(string name) : PanelTask<UI_GuidePopTip>(name)
    {
        protected override void StartUpdateView()
        {
            if (GetClassParam<GuideUIParam>("param") is not { m_Config: var config }) return;
            SKRect? place = new GuideTarget((GuideUITargetType)config.TargetType, config.Target).Find();
            var pointer = new GuidePointer(
                panel.m_Hole, panel.m_Tips, panel.m_FingerDown, panel.m_FingerLeft, panel.m_FingerUp, panel.m_FingerRight);
            pointer.Show(config, place);
            App.Current.Root.NodeClicked.Add(Close);
            Scope.OnEnd(() => App.Current.Root.NodeClicked.Remove(Close));
        }
    }

    internal static class GuideSkip
    {
        /// <summary>Lets a button lead out of the lesson. Without a way out there is no button.</summary>
        public static void Offer(this Button button, Action? skip)
        {
            button.Visible = skip != null;
            button.Clicked.Clear();
            if (skip != null) button.Clicked.Add(skip);
        }
    }
}

namespace Guide
{
    public partial class UI_GuideMain
    {
        /// <summary>Something that moves is only pointed at when it has come to rest.</summary>
        private const double Rests = 0.3;

        /// <summary>Until then a tap on the way out was meant for what lay there before.</summary>
        private const double FirstLook = 0.8;

        /// <summary>Seconds after which a target counts as missing.</summary>
        private const double Patience = 30;

        private readonly UI_GuideBackground _background = UI_GuideBackground.CreateInstance();
        private GuidePointer _pointer = null!;
        private Scope _showing = new();
        private GuideForcedClickConfig? m_config;
        private Action? _skip;
        private GuideTarget _target = null!;
        private SKRect? _place;
        private double _since, _restsSince;
        private bool _isMissing;

        public bool IsPointing { get; private set; }

        protected override void OnBuilt()
        {
            Add(_background);
            _pointer = new(m_Hole, m_Tips, m_FingerDown, m_FingerLeft, m_FingerUp, m_FingerRight)
            {
                Skip = _background.m_BtnSkipSegment,
            };
        }

        /// <summary>Looks for a step's target, and shows it from then on.</summary>
        internal void Show(GuideUIParam param, Action close)
        {
            Clear();
            _showing = new Scope();
            m_config = param.m_Config;
            _target = new((GuideUITargetType)m_config.TargetType, m_config.Target, isOnlyShown: m_config.IfSkipOriginal != 0);
            _since = _restsSince = App.Current.Clock.UnscaledTime;
            _isMissing = false;
            _place = null;
            _background.m_BtnSkipSegment.Offer(_skip = param.Skip);
            Action end = () =>
            {
                if (m_config == null) return;
                string orders = m_config.ClickOperate;
                m_config = null;
                close();
                GuideManager.ProcessEndType(orders);
                param.m_CB?.Invoke();
            };
            _background.m_BtnFake.Clicked.Set(() =>
            {
                if (param.m_Config.IfSkipOriginal == 0) _target.Tap();
                end();
            });
            _background.m_BtnFullFake.Clicked.Set(end);
            m_Tips.m_Quick.Clicked.Set(end);
            if (_target.IsMove) EventManager.AddListenerT(_target.Accepted, end, _showing);
            if (_target.IsMove || m_config.IfSkipOriginal != 0) return;
            Action<Node> hear = clicked =>
            {
                if (IsPointing && _target.IsHit(clicked)) end();
            };
            App.Current.Root.NodeClicked.Add(hear);
            _showing.OnEnd(() => App.Current.Root.NodeClicked.Remove(hear));
        }

        internal void Clear()
        {
            m_config = null;
            _showing.Dispose();
            SetPointing(false);
        }

        protected override void OnUpdate(float seconds)
        {
            if (m_config == null) return;
            double now = App.Current.Clock.UnscaledTime;
            bool isWords = m_config.TargetType == (int)GuideUITargetType.None;
            SKRect? place = isWords ? null : _target.Find();
            if (Moved(place, _place)) _restsSince = now;
            _place = place;
            bool isOpen = isWords
                ? !GameSceneMgr.AreCloudsClosed && !UIManager.Instance.IsUIShow(ComDef.ObtainingItems)
                    && !UIManager.Instance.IsUIShow(ComDef.PlayerUpgradeUITask)
                : place != null;
            if (IsPointing && isOpen) Follow();
            else if (IsPointing)
            {
                SetPointing(false);
                _since = now;
            }
            else if (isOpen && (isWords || now - _restsSince >= Rests && !IsUnderNews(place!.Value)))
            {
                if (m_config.UIOpenOperate != "") GuideManager.ProcessEndType(m_config.UIOpenOperate);
                SetPointing(true);
                _background.m_BtnSkipSegment.IgnoreClicks(FirstLook);
                _pointer.Show(m_config, place);
                m_t0.Play();
                Follow();
            }
            else if (!_isMissing && now - _since > Patience)
            {
                _isMissing = true;
                // What is only covered may still show; the player can also give up.
                if (isWords || _target.IsCovered || _skip == null)
                {
                    _background.Visible = true;
                    return;
                }
                Debug.LogError($"-- guide The target {m_config.Target} of step {m_config.ForcedID} doesn't appear");
                _skip();
            }
        }

        /// <summary>A line of news hides it for a moment.</summary>
        private static bool IsUnderNews(SKRect place) =>
            UIManager.Instance.GetTaskBaseByName(ComDef.TipsPanel) is TipsPanelUITask { IsShow: true, mWindow.Content: { } news }
            && ((Common.UI_TipsPanel)news).m_PopUp.GlobalRect.IntersectsWith(place);

        /// <summary>Bubbles always swing a little.</summary>
        private static bool Moved(SKRect? now, SKRect? before) => now is not { } a || before is not { } b
            || MathF.Abs(a.MidX - b.MidX) + MathF.Abs(a.MidY - b.MidY) + MathF.Abs(a.Width - b.Width) > 1;

        /// <summary>The opening is a hair wider than what lies in it: a tap on its rim would lead away from there.</summary>
        protected override bool AcceptsTouch(float x, float y) =>
            (IsPointing && _place?.Contains(x, y) == false) || base.AcceptsTouch(x, y);

        private void Follow()
        {
            _pointer.Follow(_place);
            foreach (Node over in (Node[])[_background.m_Empty, _background.m_BtnFake])
            {
                over.SetPosition(m_Hole.X, m_Hole.Y);
                over.SetSize(m_Hole.Width, m_Hole.Height);
            }
        }

        private void SetPointing(bool isOn)
        {
            IsPointing = isOn;
            m_Hole.Visible = m_Tips.Visible = _background.Visible = isOn;
            _background.m_BtnFake.Visible = isOn && (m_config!.IfSkipOriginal != 0 || _target.HasAir);
            _background.m_BtnFullFake.Visible = isOn && m_config!.IfSkipOriginal == 2;
        }
    }
}
