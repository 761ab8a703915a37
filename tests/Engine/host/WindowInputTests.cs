using SDL;

namespace VelkGame.Tests;

public sealed class WindowInputTests
{
    private readonly Input _input = new();
    private readonly WindowInput _window;

    public WindowInputTests() => _window = new WindowInput(_input, point => point);

    [Fact]
    public void A_press_ends_when_the_focus_goes_and_the_next_one_begins_anew()
    {
        Assert.Equal(PointerPhase.Began, After(Button(down: true)));
        Assert.Equal(PointerPhase.Ended, After(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST }));
        Assert.Equal(PointerPhase.Began, After(Button(down: true)));
    }

    [Fact]
    public void A_click_that_is_quicker_than_a_frame_counts()
    {
        Assert.Equal(PointerPhase.Began, After(Button(down: true), Button(down: false)));
        Assert.Equal(PointerPhase.Ended, After());
    }

    [Theory]
    [InlineData(SDL_Keycode.SDLK_KP_ENTER, Key.Enter)]
    [InlineData(SDL_Keycode.SDLK_LGUI, Key.Control)]
    [InlineData(SDL_Keycode.SDLK_BACKSPACE, Key.Backspace)]
    [InlineData(SDL_Keycode.SDLK_V, Key.V)]
    [InlineData(SDL_Keycode.SDLK_7, Key.Digit7)]
    public void Keys_go_down_and_up(SDL_Keycode code, Key key)
    {
        var press = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = code, down = true };
        After(new SDL_Event { key = press });
        Assert.True(_input.WasPressed(key) && _input.IsDown(key));
        After(new SDL_Event { key = press with { type = SDL_EventType.SDL_EVENT_KEY_UP, down = false } });
        Assert.False(_input.WasPressed(key) || _input.IsDown(key));
    }

    /// <summary>What the frame tells of the mouse in which these events come.</summary>
    private PointerPhase After(params ReadOnlySpan<SDL_Event> events)
    {
        _input.EndFrame();
        foreach (SDL_Event e in events) _window.Take(e);
        _window.Fill();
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
