using SDL;

namespace VelkGame.Tests;

public sealed class WindowInputTests
{
    private readonly Input _input = new();
    private readonly WindowInput _window;

    public WindowInputTests() => _window = new WindowInput(_input, point => point);

    [Fact]
    public void Losing_the_focus_releases_the_mouse_button()
    {
        Assert.Equal(PointerPhase.Began, After(Button(down: true)));
        Assert.Equal(PointerPhase.Ended, After(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST }));
        Assert.Equal(PointerPhase.Began, After(Button(down: true)));
    }

    [Fact]
    public void Click_within_a_single_frame_is_reported()
    {
        Assert.Equal(PointerPhase.Began, After(Button(down: true), Button(down: false)));
        Assert.Equal(PointerPhase.Ended, After());
        Assert.Equal(PointerPhase.Hovering, After(Button(down: true)));
    }

    [Theory]
    [InlineData(SDL_Keycode.SDLK_BACKSPACE, Key.Backspace, true)]
    [InlineData(SDL_Keycode.SDLK_ESCAPE, Key.Escape, false)]
    public void Held_keys_repeat_except_for_Escape(SDL_Keycode code, Key key, bool goesOn)
    {
        var press = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = code, down = true };
        After(new SDL_Event { key = press });
        Assert.True(_input.WasPressed(key));
        After(new SDL_Event { key = press with { repeat = true } });
        Assert.Equal(goesOn, _input.WasPressed(key));
    }

    [Theory]
    [InlineData(SDL_Keycode.SDLK_KP_ENTER, Key.Enter)]
    [InlineData(SDL_Keycode.SDLK_LGUI, Key.Control)]
    [InlineData(SDL_Keycode.SDLK_BACKSPACE, Key.Backspace)]
    [InlineData(SDL_Keycode.SDLK_V, Key.V)]
    [InlineData(SDL_Keycode.SDLK_7, Key.Digit7)]
    public void Pressed_and_released_keys_are_reported(SDL_Keycode code, Key key)
    {
        var press = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = code, down = true };
        After(new SDL_Event { key = press });
        Assert.True(_input.WasPressed(key) && _input.IsDown(key));
        After(new SDL_Event { key = press with { type = SDL_EventType.SDL_EVENT_KEY_UP, down = false } });
        Assert.False(_input.WasPressed(key) || _input.IsDown(key));
    }

    [Fact]
    public void Mouse_position_and_wheel_are_reported()
    {
        var motion = new SDL_MouseMotionEvent { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = 30, y = 40 };
        After(new SDL_Event { motion = motion }, Wheel(1), Wheel(2));
        Assert.Equal((new(30, 40), 3), (_input.Pointers[0].Position, _input.Wheel));
        After(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE }, Wheel(-1));
        Assert.Equal((true, -1), (_input.Pointers[0].Position.X < 0, _input.Wheel));

        static SDL_Event Wheel(float steps) => new()
        {
            wheel = new SDL_MouseWheelEvent { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, y = steps },
        };
    }

    [Fact]
    public void Fingers_are_tracked_separately()
    {
        After(Finger(7, SDL_EventType.SDL_EVENT_FINGER_DOWN), Finger(8, SDL_EventType.SDL_EVENT_FINGER_DOWN));
        Assert.Equal([PointerPhase.Began, PointerPhase.Began], Phases());
        After(Finger(7, SDL_EventType.SDL_EVENT_FINGER_UP));
        Assert.Equal([PointerPhase.Ended, PointerPhase.Held], Phases());
        After(Finger(9, SDL_EventType.SDL_EVENT_FINGER_DOWN), Finger(8, SDL_EventType.SDL_EVENT_FINGER_CANCELED));
        Assert.Equal([PointerPhase.Began, PointerPhase.Ended], Phases());

        IEnumerable<PointerPhase> Phases() => _input.Pointers.Select(pointer => pointer.Phase);

        static SDL_Event Finger(int id, SDL_EventType type) => new()
        {
            tfinger = new SDL_TouchFingerEvent { type = type, fingerID = (SDL_FingerID)id },
        };
    }

    /// <summary>Sends events in one frame and returns the state of the mouse.</summary>
    private PointerPhase After(params ReadOnlySpan<SDL_Event> events)
    {
        _input.EndFrame();
        foreach (SDL_Event e in events) _window.HandleEvent(e);
        _window.UpdateInput();
        return _input.Pointers[0].Phase;
    }

    private static SDL_Event Button(bool down) => new()
    {
        button = new SDL_MouseButtonEvent
        {
            type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button = 1, down = down, x = 5, y = 5, timestamp = 1_000_000_000
        }
    };
}
