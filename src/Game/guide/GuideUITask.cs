using Guide;
using SkiaSharp;

namespace VelkGame
{
    /// <summary>
    /// Darkens the screen except for the control that the player should tap, and explains what it does. While the control is
    /// missing or covered, the overlay is hidden and lets all taps through.
    /// </summary>
    [Screen(ComDef.GuideUI, Order = 2)]
    public sealed class GuideUITask(string name) : PanelTask<UI_GuideMain>(name)
    {
        /// <summary>Whether the target has been found and is highlighted.</summary>
        public bool IsPointing => m_GOCreated && panel.IsPointing;

        protected override void OnOpened() => Scope.OnEnd(panel.Clear);

        protected override void StartUpdateView()
        {
            if (GetClassParam<GuideUIParam>("param") is not { } param) return;

            bool isOnlyShown = param.m_Config.IfSkipOriginal != 0;
            panel.Show(param, close: () =>
            {
                // The player's tap may open a pop-up that darkens the screen again. Fade out, so that the screen doesn't flash.
                if (!isOnlyShown) Motion.FadeOut(mWindow!);
                Close();
            });
        }
    }

    /// <summary>Blocks accidental taps until a tutorial step has found its target.</summary>
    [Screen(ComDef.GuideEmptyUITask, Order = 3)]
    public sealed class GuideEmptyUITask(string name) : PanelTask<UI_GuideEmpty>(name)
    {
        /// <summary>
        /// Seconds until the skip button appears. A double tap could hit it by mistake if it were there from the start.
        /// </summary>
        private const double SkipButtonDelay = 1.5;

        protected override void StartUpdateView()
        {
            panel.m_BtnSkipSegment.SetSkipAction(null);
            App.Current.After(SkipButtonDelay, () => panel.m_BtnSkipSegment.SetSkipAction(GetClassParam<Action>("skip")), Scope);
        }
    }

    /// <summary>Points at something until the player taps anywhere.</summary>
    [Screen(ComDef.GuidePopTip, Order = 2)]
    public sealed class GuidePopTipUITask(string name) : PanelTask<UI_GuidePopTip>(name)
    {
        protected override void StartUpdateView()
        {
            if (GetClassParam<GuideUIParam>("param") is not { m_Config: var config }) return;

            SKRect? target = new GuideTarget((GuideUITargetType)config.TargetType, config.Target).FindArea();
            var pointer = new GuidePointer(
                panel.m_Hole, panel.m_Tips, panel.m_FingerDown, panel.m_FingerLeft, panel.m_FingerUp, panel.m_FingerRight);
            pointer.ShowStep(config, target);

            // A tap anywhere closes this screen.
            App.Current.Root.NodeClicked.Add(Close);
            Scope.OnEnd(() => App.Current.Root.NodeClicked.Remove(Close));
        }
    }

    internal static class GuideSkip
    {
        /// <summary>Sets what the skip button does. Without an action, it's hidden.</summary>
        public static void SetSkipAction(this Button button, Action? skip)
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
        /// <summary>Seconds for which a target must not move before the overlay points at it.</summary>
        private const double MinStillSeconds = 0.3;

        /// <summary>
        /// Seconds for which the skip button ignores taps, because they may have been meant for something below it.
        /// </summary>
        private const double SkipButtonPause = 0.8;

        /// <summary>Seconds after which a target that hasn't been found counts as missing.</summary>
        private const double TargetTimeout = 30;

        private readonly UI_GuideBackground _background = UI_GuideBackground.CreateInstance();
        private GuidePointer _pointer = null!;
        private Scope _stepScope = new();
        private GuideForcedClickConfig? m_config;
        private Action? _skip;
        private GuideTarget _target = null!;
        private SKRect? _targetArea;
        private double _searchStartTime, _lastMoveTime;
        private bool _isTargetMissing;

        public bool IsPointing { get; private set; }

        protected override void OnBuilt()
        {
            Add(_background);
            _pointer = new(m_Hole, m_Tips, m_FingerDown, m_FingerLeft, m_FingerUp, m_FingerRight)
            {
                Skip = _background.m_BtnSkipSegment,
            };
        }

        /// <summary>Shows a step as soon as its target has been found.</summary>
        internal void Show(GuideUIParam param, Action close)
        {
            Clear();
            GuideForcedClickConfig config = param.m_Config;
            bool isOnlyShown = config.IfSkipOriginal != 0;
            m_config = config;
            _skip = param.Skip;
            _background.m_BtnSkipSegment.SetSkipAction(_skip);

            _target = new((GuideUITargetType)config.TargetType, config.Target, isOnlyShown);
            _targetArea = null;
            _isTargetMissing = false;
            _searchStartTime = _lastMoveTime = App.Current.Clock.UnscaledTime;

            _stepScope = new Scope();
            SubscribeToEndOfStep(isOnlyShown, EndStep);

            void EndStep()
            {
                // A single tap can be reported in several ways, but only ends the step once.
                if (m_config == null) return;

                string commands = m_config.ClickOperate;
                m_config = null;
                close();
                GuideManager.ProcessEndType(commands);
                param.m_CB?.Invoke();
            }
        }

        /// <summary>Calls an action as soon as the player does what the step asks for.</summary>
        private void SubscribeToEndOfStep(bool isOnlyShown, Action endStep)
        {
            // This invisible button covers the target, and catches the taps on it.
            _background.m_BtnFake.Clicked.Set(() =>
            {
                if (!isOnlyShown) _target.Tap();
                endStep();
            });
            // The player can also end the step by tapping the invisible button that covers the screen, or the arrow button in the
            // speech bubble.
            _background.m_BtnFullFake.Clicked.Set(endStep);
            m_Tips.m_Quick.Clicked.Set(endStep);

            if (_target.IsBoardMove)
            {
                EventManager.AddListenerT(_target.AcceptedEvent, endStep, _stepScope);
            }
            else if (!isOnlyShown)
            {
                App.Current.Root.NodeClicked.Add(OnNodeClicked);
                _stepScope.OnEnd(() => App.Current.Root.NodeClicked.Remove(OnNodeClicked));
            }

            void OnNodeClicked(Node clicked)
            {
                if (_targetArea != null && _target.IsHitBy(clicked)) endStep();
            }
        }

        internal void Clear()
        {
            m_config = null;
            _stepScope.Dispose();
            SetPointing(false);
        }

        /// <summary>Looks for the target every frame, and points at it while it's available.</summary>
        protected override void OnUpdate(float seconds)
        {
            if (m_config == null) return;

            double now = App.Current.Clock.UnscaledTime;
            bool isTextOnly = m_config.TargetType == (int)GuideUITargetType.None;
            SKRect? area = isTextOnly ? null : _target.FindArea();
            if (HasMoved(area, _targetArea)) _lastMoveTime = now;
            _targetArea = area;

            bool isAvailable = isTextOnly ? CanShowText() : area != null;
            if (IsPointing && isAvailable)
            {
                FollowTarget();
            }
            else if (IsPointing)
            {
                // The target has disappeared, so start searching for it again.
                SetPointing(false);
                _searchStartTime = now;
            }
            else if (isAvailable && CanPointAt(area))
            {
                StartPointing();
            }
            else if (!_isTargetMissing && now - _searchStartTime > TargetTimeout)
            {
                HandleMissingTarget(isTextOnly);
            }
        }

        /// <summary>
        /// Whether the target has stopped moving and isn't covered by a short message. Steps without a target don't have to wait.
        /// </summary>
        private bool CanPointAt(SKRect? area)
        {
            if (area is not { } target) return true;

            bool isStill = App.Current.Clock.UnscaledTime - _lastMoveTime >= MinStillSeconds;
            return isStill && !IsCoveredByMessage(target);
        }

        /// <summary>
        /// Whether the player would notice text from the tutorial, because no clouds, rewards or level-up announcements cover the
        /// screen.
        /// </summary>
        private static bool CanShowText() => !GameSceneMgr.AreCloudsClosed
            && !UIManager.Instance.IsUIShow(ComDef.ObtainingItems) && !UIManager.Instance.IsUIShow(ComDef.PlayerUpgradeUITask);

        private void StartPointing()
        {
            if (m_config!.UIOpenOperate != "") GuideManager.ProcessEndType(m_config.UIOpenOperate);
            SetPointing(true);
            _background.m_BtnSkipSegment.IgnoreClicks(SkipButtonPause);
            _pointer.ShowStep(m_config, _targetArea);
            m_t0.Play();
            FollowTarget();
        }

        private void HandleMissingTarget(bool isTextOnly)
        {
            _isTargetMissing = true;
            // Something may only be covering the target or, if there's none, the whole screen.
            bool mayStillAppear = isTextOnly || _target.IsCovered;
            if (mayStillAppear || _skip == null)
            {
                // Until then, show the background with the skip button, so that the player can decide to skip the tutorial.
                _background.Visible = true;
                return;
            }

            Debug.LogError($"-- guide The target {m_config!.Target} of step {m_config.ForcedID} doesn't appear");
            _skip();
        }

        /// <summary>Whether a short message currently covers the target.</summary>
        private static bool IsCoveredByMessage(SKRect target)
        {
            UITaskBase? screen = UIManager.Instance.GetTaskBaseByName(ComDef.TipsPanel);
            return screen is TipsPanelUITask { IsShow: true, mWindow.Content: Common.UI_TipsPanel panel }
                && panel.m_PopUp.GlobalRect.IntersectsWith(target);
        }

        /// <summary>
        /// Whether the target has moved. Small movements don't count, because speech bubbles always swing a little.
        /// </summary>
        private static bool HasMoved(SKRect? now, SKRect? before)
        {
            if (now is not { } current || before is not { } previous) return true;

            float distance = MathF.Abs(current.MidX - previous.MidX) + MathF.Abs(current.MidY - previous.MidY);
            float sizeChange = MathF.Abs(current.Width - previous.Width);
            return distance + sizeChange > 1;
        }

        /// <summary>
        /// Accepts all taps beside the target as soon as it has been found, so that the player can't close its screen before the
        /// overlay points at it. This includes taps on the rim of the hole, which is slightly larger than the target.
        /// </summary>
        protected override bool AcceptsTouch(float x, float y) =>
            (m_config != null && _targetArea?.Contains(x, y) == false) || base.AcceptsTouch(x, y);

        private void FollowTarget()
        {
            _pointer.MoveHoleTo(_targetArea);
            MatchHole(_background.m_Empty);
            MatchHole(_background.m_BtnFake);
        }

        /// <summary>Gives a node the position and size of the hole.</summary>
        private void MatchHole(Node node)
        {
            node.SetPosition(m_Hole.X, m_Hole.Y);
            node.SetSize(m_Hole.Width, m_Hole.Height);
        }

        private void SetPointing(bool isPointing)
        {
            IsPointing = isPointing;
            m_Hole.Visible = isPointing;
            m_Tips.Visible = isPointing;
            _background.Visible = isPointing;

            const int endsWithAnyTap = 2;
            int mode = m_config?.IfSkipOriginal ?? 0;
            bool isOnlyShown = mode != 0;
            // These buttons are invisible. The first covers the target, and the second the whole screen.
            _background.m_BtnFake.Visible = isPointing && (isOnlyShown || _target.NeedsTapArea);
            _background.m_BtnFullFake.Visible = isPointing && mode == endsWithAnyTap;
        }
    }
}
