using System.Numerics;

namespace VelkGame.Engine;

public enum ButtonMode { Plain, Check, Radio }

/// <summary>A button. Check buttons and radio buttons can also be selected.</summary>
public class Button : Label
{
    private const float PressedScale = 0.95f, PressSeconds = 0.06f, ReleaseSeconds = 0.14f;

    private string? _normalTitle, _normalIcon;
    private (Controller Controller, int Index)? _page;
    private Action? _showLockReason;
    private bool _isPressed, _isHovered;
    private float _pressProgress;
    private double _ignoreClicksUntil = double.MinValue;

    /// <summary>Click sound of buttons that don't have their own.</summary>
    public static string DefaultSound { get; set; } = "";

    public ButtonMode Mode { get; set; }

    /// <summary>Title while the button is selected; null to keep the normal title.</summary>
    public string? SelectedTitle { get; set; }
    public string? SelectedIcon { get; set; }

    /// <summary>Name of the click sound; null for the default sound, empty for silence.</summary>
    public string? Sound { get; set; }
    public float SoundVolume { get; set; } = 1;

    /// <summary>Minimum time between two clicks, in seconds. Clicks that come sooner are ignored.</summary>
    public float ClickInterval { get; set; }

    /// <summary>
    /// Whether to ignore clicks until the player has had time to see the button. Use this if a click spends something or leaves
    /// the screen without asking for confirmation.
    /// </summary>
    public bool IgnoresHastyClicks { get; set; }

    /// <summary>Whether a click changes the selection of a check button or radio button.</summary>
    public bool TogglesOnClick { get; set; } = true;

    /// <summary>Whether the button is selected. Plain buttons can't be selected.</summary>
    public bool Selected
    {
        get;
        set
        {
            if (field == value || Mode == ButtonMode.Plain) return;
            field = value;
            UpdateTitleAndIcon();
            if (value && _page is { } page) page.Controller.SelectedIndex = page.Index;
        }
    }

    /// <summary>
    /// The controller page that belongs to this button, such as in a row of tabs. Selecting the button also selects the page, and
    /// vice versa.
    /// </summary>
    public (Controller Controller, int Index)? Page
    {
        get => _page;
        set
        {
            if (_page is { } oldPage) oldPage.Controller.PageApplied -= UpdateSelected;
            _page = value;
            if (value is not { } newPage) return;

            // Plain buttons can't be selected.
            if (Mode == ButtonMode.Plain) Mode = ButtonMode.Radio;
            newPage.Controller.PageApplied += UpdateSelected;
            UpdateSelected();
        }
    }

    /// <summary>Raised when the player selects or deselects the button.</summary>
    public Listeners<Button> Changed { get; } = new("A Changed handler");

    /// <summary>Locks the button and grays it out, or unlocks it.</summary>
    /// <param name="explain">Tells the player why the button is locked. Called when it's tapped. Null unlocks the button.</param>
    public void SetLockReason(Action? explain)
    {
        _showLockReason = explain;
        Enabled = explain == null;
    }

    /// <summary>
    /// Ignores clicks for a number of seconds. Use this if the button appears where the player may already be tapping.
    /// </summary>
    public void IgnoreClicks(double seconds) => _ignoreClicksUntil = App.Current.Clock.UnscaledTime + seconds;

    /// <summary>Accepts the next click, even if it comes right after the previous one.</summary>
    public void AcceptClicks() => _ignoreClicksUntil = double.MinValue;

    protected override BoxState BoxState
    {
        get
        {
            if (!Enabled) return BoxState.Disabled;
            if (_isPressed) return BoxState.Pressed;
            if (Selected) return BoxState.Selected;
            return _isHovered ? BoxState.Over : BoxState.Normal;
        }
    }

    private protected override float PressScale => DrawnScale;

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        float finalProgress = _isPressed ? 1 : 0;
        if (_pressProgress == finalProgress) return;

        float shrinkage;
        if (_isPressed)
        {
            _pressProgress = Math.Min(_pressProgress + seconds / PressSeconds, 1);
            shrinkage = _pressProgress;
        }
        else
        {
            _pressProgress = Math.Max(_pressProgress - seconds / ReleaseSeconds, 0);
            // When released, the button briefly grows beyond its normal size.
            shrinkage = 1 - Ease.OutBack.GetProgress(1 - _pressProgress);
        }
        DrawnScale = 1 - shrinkage * (1 - PressedScale);
    }

    protected override void OnHidden()
    {
        base.OnHidden();
        _isPressed = _isHovered = false;
        _pressProgress = 0;
        DrawnScale = 1;
        UpdateLook();
    }

    private protected override bool HasLockReason => !Enabled && _showLockReason != null;

    private protected override void OnEnabledChanged()
    {
        if (!Enabled) _isPressed = _isHovered = false;
        UpdateLook();
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        if (HasLockReason)
        {
            // A locked button only explains why it's locked.
            if (kind != TouchKind.Clicked) return;
            e.Stop();
            _showLockReason!();
            return;
        }

        switch (kind)
        {
            case TouchKind.Began: _isPressed = true; break;
            case TouchKind.Moved when _isPressed && !e.MayClick: _isPressed = false; break;
            case TouchKind.Ended: _isPressed = false; break;
            case TouchKind.Entered: _isHovered = true; break;
            case TouchKind.Left: _isHovered = _isPressed = false; break;
            case TouchKind.Clicked: HandleClick(e); return;
            default: return;
        }
        UpdateLook();
    }

    private void HandleClick(PointerEvent e)
    {
        if (App.Current.Clock.UnscaledTime < _ignoreClicksUntil)
        {
            e.Stop();
            return;
        }

        IgnoreClicks(ClickInterval);

        string sound = Sound ?? DefaultSound;
        if (sound != "") App.Current.Sound.Play(Loader.GetName(sound), SoundVolume);

        bool isSelectedRadio = Mode == ButtonMode.Radio && Selected;
        if (Mode == ButtonMode.Plain || !TogglesOnClick || isSelectedRadio) return;

        Selected = !Selected;
        Changed.Raise(this);
    }

    private void UpdateSelected()
    {
        (Controller controller, int index) = _page!.Value;
        Selected = controller.SelectedIndex == index;
    }

    /// <summary>Shows the title and icon for the button's current state.</summary>
    private void UpdateTitleAndIcon()
    {
        // Before the title and icon are replaced for the first time, remember the normal ones.
        if (SelectedTitle != null)
        {
            _normalTitle ??= Text;
            Text = Selected ? SelectedTitle : _normalTitle;
        }
        if (SelectedIcon != null)
        {
            _normalIcon ??= Icon;
            Icon = Selected ? SelectedIcon : _normalIcon;
        }
        UpdateLook();
    }

    private void UpdateLook()
    {
        BoxState state = BoxState;
        ContentOffset = new Vector2(0, Style?.GetContentOffset(state) ?? 0);
        UpdateTextLook(state);

        // If the layout has a controller named "button", its parts can change with the button's state.
        if (FindController("button") is not { PageCount: > 0 } controller) return;
        controller.SelectedPage = state switch
        {
            BoxState.Pressed => "down",
            BoxState.Over => "over",
            BoxState.Selected => "selected",
            _ => "up"
        };
    }
}
