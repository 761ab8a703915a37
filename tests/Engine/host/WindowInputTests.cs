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

    private PointerPhase After(SDL_Event e)
    {
        _input.EndFrame();
        _window.Take(e);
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
