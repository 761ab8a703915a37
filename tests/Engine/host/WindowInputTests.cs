/*
 * Feeds SDL events into a WindowInput and checks what arrives in the Input object that both share.
 * RunFrame plays one frame of the game loop, so the number of calls and the grouping of events
 * matter. Pressed buttons, keys and fingers carry over from one frame to the next. Positions are
 * passed on unchanged, because the conversion given to WindowInput returns its argument.
 */
using SDL;
using static SDL.SDL_EventType;

namespace VelkGame.Tests;

public sealed class WindowInputTests
{
    private readonly Input _input = new();
    private readonly WindowInput _window;

    public WindowInputTests() => _window = new WindowInput(_input, point => point);

    /// <summary>
    /// The mouse and the first finger share pointer 0.
    /// </summary>
    private PointerPhase MousePhase => _input.Pointers[0].Phase;

    [Fact]
    public void Mouse_button_is_released_when_the_window_loses_the_focus()
    {
        RunFrame(MouseButton(down: true));
        Assert.Equal(PointerPhase.Began, MousePhase);

        RunFrame(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_FOCUS_LOST });
        Assert.Equal(PointerPhase.Ended, MousePhase);

        // A new press must work after the focus was lost, which proves that the button isn't
        // stuck.
        RunFrame(MouseButton(down: true));
        Assert.Equal(PointerPhase.Began, MousePhase);
    }

    [Fact]
    public void Mouse_press_and_release_within_one_frame_are_reported_in_two_frames()
    {
        // If both events took effect at once, the game would never see the button down. The
        // release therefore waits until the next frame, which needs no events of its own.
        RunFrame(MouseButton(down: true), MouseButton(down: false));
        Assert.Equal(PointerPhase.Began, MousePhase);

        RunFrame();
        Assert.Equal(PointerPhase.Ended, MousePhase);
    }

    [Fact]
    public void Mouse_press_immediately_after_a_release_is_ignored()
    {
        RunFrame(MouseButton(down: true), MouseButton(down: false));
        RunFrame();

        // This press has the same timestamp as the release before it, so no time has passed and
        // the pointer just hovers. In the focus test, an equally early press counts, because no
        // button event released the mouse there.
        RunFrame(MouseButton(down: true));
        Assert.Equal(PointerPhase.Hovering, MousePhase);
    }

    [Theory]
    [InlineData(SDL_Keycode.SDLK_BACKSPACE, Key.Backspace, true)]
    [InlineData(SDL_Keycode.SDLK_ESCAPE, Key.Escape, false)]
    public void Held_keys_repeat_except_for_Escape(SDL_Keycode code, Key key, bool repeats)
    {
        // SDL_Event is a union, so the type set in the keyboard part is also the type of the whole
        // event.
        var press = new SDL_KeyboardEvent { type = SDL_EVENT_KEY_DOWN, key = code, down = true };
        RunFrame(new SDL_Event { key = press });
        Assert.True(_input.WasPressed(key));

        // SDL marks the events of a held key with repeat. They count as new presses for Backspace,
        // but holding Escape must not trigger its action again.
        RunFrame(new SDL_Event { key = press with { repeat = true } });
        Assert.Equal(repeats, _input.WasPressed(key));
    }

    /// <summary>
    /// Some keys share a meaning: Enter on the keypad counts as Enter, and the left GUI key as
    /// Control.
    /// </summary>
    [Theory]
    [InlineData(SDL_Keycode.SDLK_KP_ENTER, Key.Enter)]
    [InlineData(SDL_Keycode.SDLK_LGUI, Key.Control)]
    [InlineData(SDL_Keycode.SDLK_BACKSPACE, Key.Backspace)]
    [InlineData(SDL_Keycode.SDLK_V, Key.V)]
    [InlineData(SDL_Keycode.SDLK_7, Key.Digit7)]
    public void Pressed_and_released_keys_are_reported(SDL_Keycode code, Key key)
    {
        var press = new SDL_KeyboardEvent { type = SDL_EVENT_KEY_DOWN, key = code, down = true };
        RunFrame(new SDL_Event { key = press });
        Assert.True(_input.WasPressed(key));
        Assert.True(_input.IsDown(key));

        RunFrame(new SDL_Event { key = press with { type = SDL_EVENT_KEY_UP, down = false } });
        // WasPressed is true just in the frame of the press, while IsDown lasts until the release.
        Assert.False(_input.WasPressed(key));
        Assert.False(_input.IsDown(key));
    }

    [Fact]
    public void Mouse_position_is_reported_until_the_mouse_leaves_the_window()
    {
        RunFrame(new SDL_Event { motion = new SDL_MouseMotionEvent { type = SDL_EVENT_MOUSE_MOTION, x = 30, y = 40 } });
        Assert.Equal(new(30, 40), _input.Pointers[0].Position);

        RunFrame(new SDL_Event { type = (uint)SDL_EVENT_WINDOW_MOUSE_LEAVE });
        // A negative x means that the mouse isn't over the window.
        Assert.True(_input.Pointers[0].Position.X < 0);
    }

    [Fact]
    public void Mouse_wheel_steps_within_a_frame_are_added_up()
    {
        RunFrame(Wheel(1), Wheel(2));
        Assert.Equal(3, _input.Wheel);

        // The result is -1 and not 2, because the sum starts at 0 in each frame.
        RunFrame(Wheel(-1));
        Assert.Equal(-1, _input.Wheel);

        static SDL_Event Wheel(float steps) => new()
        {
            wheel = new SDL_MouseWheelEvent { type = SDL_EVENT_MOUSE_WHEEL, y = steps },
        };
    }

    [Fact]
    public void Fingers_are_tracked_separately()
    {
        RunFrame(Finger(7, SDL_EVENT_FINGER_DOWN), Finger(8, SDL_EVENT_FINGER_DOWN));
        Assert.Equal([PointerPhase.Began, PointerPhase.Began], Phases());

        RunFrame(Finger(7, SDL_EVENT_FINGER_UP));
        // Finger 8 sends no event in this frame, so it changes from Began to Held by itself.
        Assert.Equal([PointerPhase.Ended, PointerPhase.Held], Phases());

        // Finger 9 takes the place that finger 7 has left, so it comes before finger 8 in the
        // list. A canceled touch ends like a lifted finger.
        RunFrame(Finger(9, SDL_EVENT_FINGER_DOWN), Finger(8, SDL_EVENT_FINGER_CANCELED));
        Assert.Equal([PointerPhase.Began, PointerPhase.Ended], Phases());

        IEnumerable<PointerPhase> Phases() => _input.Pointers.Select(pointer => pointer.Phase);

        static SDL_Event Finger(int id, SDL_EventType type) => new()
        {
            tfinger = new SDL_TouchFingerEvent { type = type, fingerID = (SDL_FingerID)id },
        };
    }

    private void RunFrame(params ReadOnlySpan<SDL_Event> events)
    {
        // EndFrame has to come first: it finishes the previous frame, whose results the test has
        // read by now. UpdateInput comes last, when the events of the frame are known.
        _input.EndFrame();
        foreach (SDL_Event e in events) _window.HandleEvent(e);
        _window.UpdateInput();
    }

    /// <summary>
    /// The timestamp is one second in SDL's nanoseconds and the same for each event, so no time
    /// passes between any two of them.
    /// </summary>
    private static SDL_Event MouseButton(bool down) => new()
    {
        button = new SDL_MouseButtonEvent
        {
            type = SDL_EVENT_MOUSE_BUTTON_DOWN, button = 1, down = down, x = 5, y = 5, timestamp = 1_000_000_000
        }
    };
}
