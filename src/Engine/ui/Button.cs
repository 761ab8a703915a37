using System.Numerics;

namespace VelkGame.Engine;

public enum ButtonMode { Plain, Check, Radio }

/// <summary>A button. Check buttons and radio buttons can also be selected.</summary>
public class Button : Label
{
    private const float PressedScale = 0.95f, PressSeconds = 0.06f, ReleaseSeconds = 0.14f;

    private string? _plainTitle, _plainIcon;
    private (Controller Controller, int Index)? _page;
    private Action? _showLockReason;
    private bool _pressed, _over;
    private float _press;
    private double _ignoreClicksUntil = double.MinValue;

    /// <summary>Sound of buttons without their own.</summary>
    public static string DefaultSound { get; set; } = "";

    public ButtonMode Mode { get; set; }

    /// <summary>Title while the button is selected; null to keep the normal one.</summary>
    public string? SelectedTitle { get; set; }
    public string? SelectedIcon { get; set; }

    /// <summary>Sound of a click: null for the default one, empty for none.</summary>
    public string? Sound { get; set; }
    public float SoundVolume { get; set; } = 1;

    /// <summary>Minimum interval between two clicks, in seconds. Others are ignored.</summary>
    public float ClickInterval { get; set; }

    /// <summary>
    /// Whether to ignore clicks until the player has had time to see the button. Use this if a click spends something or leaves
    /// the screen without a confirmation.
    /// </summary>
    public bool IgnoresHastyClicks { get; set; }

    /// <summary>Whether a click changes the selection of a check button or radio button.</summary>
    public bool TogglesOnClick { get; set; } = true;

    /// <summary>Whether the button is selected. Plain buttons never are.</summary>
    public bool Selected
    {
        get;
        set
        {
            if (field == value || Mode == ButtonMode.Plain) return;
            field = value;
            ShowChoice();
            if (_page is { } page && value) page.Controller.SelectedIndex = page.Index;
        }
    }

    /// <summary>The page of a controller that this button selects.</summary>
    public (Controller Controller, int Index)? Page
    {
        get => _page;
        set
        {
            if (_page is { } old) old.Controller.Turned -= FollowPage;
            _page = value;
            if (value == null) return;
            if (Mode == ButtonMode.Plain) Mode = ButtonMode.Radio;
            value.Value.Controller.Turned += FollowPage;
            FollowPage();
        }
    }

    /// <summary>Raised when the player changes the selection.</summary>
    public Listeners<Button> Changed { get; } = new("A button's change");

    /// <summary>
    /// Locks the button. It becomes gray, and tapping it only runs the action, which should explain why. Null unlocks it.
    /// </summary>
    public void SetLockReason(Action? explain)
    {
        _showLockReason = explain;
        Enabled = explain == null;
    }

    /// <summary>
    /// Ignores clicks for a number of seconds. Use this if the button appears where the player may already be tapping.
    /// </summary>
    public void IgnoreClicks(double seconds) => _ignoreClicksUntil = App.Current.Clock.UnscaledTime + seconds;

    /// <summary>Accepts the next click, even if the last one was just before.</summary>
    public void AcceptClicks() => _ignoreClicksUntil = double.MinValue;

    protected override BoxState BoxState =>
        !Enabled ? BoxState.Disabled
        : _pressed ? BoxState.Pressed
        : Selected ? BoxState.Selected
        : _over ? BoxState.Over : BoxState.Normal;

    private protected override float PressedTo => DrawnScale;

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        float to = _pressed ? 1 : 0;
        if (_press == to) return;
        _press = _pressed ? Math.Min(_press + seconds / PressSeconds, 1) : Math.Max(_press - seconds / ReleaseSeconds, 0);
        // When released, the button briefly grows beyond its normal size.
        float part = _pressed ? _press : 1 - Ease.OutBack.At(1 - _press);
        DrawnScale = 1 - part * (1 - PressedScale);
    }

    protected override void OnHidden()
    {
        base.OnHidden();
        _pressed = _over = false;
        _press = 0;
        DrawnScale = 1;
        ShowState();
    }

    private protected override bool HasLockReason => !Enabled && _showLockReason != null;

    private protected override void OnEnabledChanged()
    {
        if (!Enabled) _pressed = _over = false;
        ShowState();
    }

    private protected override void OnTouch(TouchKind kind, PointerEvent e)
    {
        base.OnTouch(kind, e);
        if (HasLockReason)
        {
            if (kind != TouchKind.Clicked) return;
            e.Stop();
            _showLockReason!();
            return;
        }
        switch (kind)
        {
            case TouchKind.Began: _pressed = true; break;
            case TouchKind.Moved when _pressed && !e.MayClick: _pressed = false; break;
            case TouchKind.Ended: _pressed = false; break;
            case TouchKind.Entered: _over = true; break;
            case TouchKind.Left: _over = _pressed = false; break;
            case TouchKind.Clicked: TakeClick(e); return;
            default: return;
        }
        ShowState();
    }

    private void TakeClick(PointerEvent e)
    {
        if (App.Current.Clock.UnscaledTime < _ignoreClicksUntil)
        {
            e.Stop();
            return;
        }
        IgnoreClicks(ClickInterval);
        string sound = Sound ?? DefaultSound;
        if (sound != "") App.Current.Sound.Play(Loader.GetName(sound), SoundVolume);
        if (Mode == ButtonMode.Plain || !TogglesOnClick || (Mode == ButtonMode.Radio && Selected)) return;
        Selected = !Selected;
        Changed.Raise(this);
    }

    private void FollowPage() => Selected = _page!.Value.Controller.SelectedIndex == _page.Value.Index;

    private void ShowChoice()
    {
        if (SelectedTitle != null)
        {
            _plainTitle ??= Text;
            Text = Selected ? SelectedTitle : _plainTitle;
        }
        if (SelectedIcon != null)
        {
            _plainIcon ??= Icon;
            Icon = Selected ? SelectedIcon : _plainIcon;
        }
        ShowState();
    }

    // Layouts can also show the state themselves, with a controller named "button".
    private void ShowState()
    {
        BoxState state = BoxState;
        ContentOffset = new Vector2(0, Style?.GetContentOffset(state) ?? 0);
        ShowTextLook(state);
        if (Controller("button") is { PageCount: > 0 } controller)
            controller.SelectedPage = state switch
            {
                BoxState.Pressed => "down", BoxState.Over => "over", BoxState.Selected => "selected", _ => "up"
            };
    }
}
