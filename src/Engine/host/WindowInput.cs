using System.Numerics;
using SDL;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace VelkGame.Engine;

/// <summary>Converts the window's events to the app's input once per frame.</summary>
/// <param name="toCanvas">Converts a point of the window to the canvas.</param>
internal sealed unsafe class WindowInput(Input input, Func<Vector2, Vector2> toCanvas)
{
    private sealed class Hand
    {
        public readonly Queue<(Vector2 Position, bool Down)> Presses = new();
        public Vector2 Position;
        public bool Down;

        /// <summary>Whether it's down after all pending changes.</summary>
        public bool WillBeDown => Presses.Count > 0 ? Presses.Last().Down : Down;
    }

    private const ulong BounceNanoseconds = 3_000_000;

    private static readonly Vector2 Nowhere = new(-10000);
    private static readonly Dictionary<SDL_Keycode, Key> Keys = MapKeys();

    // The mouse and the first finger share pointer 0.
    private readonly List<Hand> _hands = [new Hand()];
    private readonly List<SDL_FingerID> _fingers = [];
    private ulong _lifted;

    public void Take(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EVENT_MOUSE_MOTION:
                _hands[0].Position = new Vector2(e.motion.x, e.motion.y);
                break;
            case SDL_EVENT_WINDOW_MOUSE_LEAVE when !_hands[0].Down:
                _hands[0].Position = Nowhere;
                break;
            case SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EVENT_MOUSE_BUTTON_UP:
                if (e.button.Button == SDLButton.SDL_BUTTON_LEFT) TakeLeftButton(e.button);
                else if (e.button.Button == SDLButton.SDL_BUTTON_RIGHT) Press(Key.RightMouse, e.button.down);
                break;
            case SDL_EVENT_MOUSE_WHEEL:
                input.Wheel += e.wheel.y;
                break;
            case SDL_EVENT_FINGER_DOWN or SDL_EVENT_FINGER_UP or SDL_EVENT_FINGER_CANCELED
                or SDL_EVENT_FINGER_MOTION:
                TakeFinger(e.Type, e.tfinger);
                break;
            // A window without focus may miss the release. The next press would then look like the old one.
            case SDL_EVENT_WINDOW_FOCUS_LOST:
                for (int id = 0; id < _hands.Count; id++)
                    if (_hands[id].WillBeDown) Press(id, _hands[id].Position, down: false);
                break;
            // Holding Escape should only go back one step, so ignore its repetitions.
            case SDL_EVENT_KEY_DOWN when e.key.repeat && e.key.key == SDL_Keycode.SDLK_ESCAPE: break;
            case SDL_EVENT_KEY_DOWN or SDL_EVENT_KEY_UP:
                if (Keys.TryGetValue(e.key.key, out Key key)) Press(key, e.key.down);
                break;
            case SDL_EVENT_TEXT_INPUT:
                input.Composing = "";
                input.Type(PtrToStringUTF8(e.text.text) ?? "");
                break;
            case SDL_EVENT_TEXT_EDITING:
                input.Composing = PtrToStringUTF8(e.edit.text) ?? "";
                break;
        }
    }

    public void Fill()
    {
        for (int id = 0; id < _hands.Count; id++)
        {
            Hand hand = _hands[id];
            // If a press and its release arrive within one frame, report them in two.
            bool pressed = hand.Presses.TryDequeue(out (Vector2 Position, bool Down) press);
            if (pressed) hand.Down = press.Down;
            if (pressed || id == 0 || hand.Down) input.Touch(id, toCanvas(pressed ? press.Position : hand.Position), hand.Down);
        }
    }

    public void Click(Vector2 position)
    {
        Press(0, position, down: true);
        Press(0, position, down: false);
    }

    private void TakeLeftButton(in SDL_MouseButtonEvent button)
    {
        // Worn mouse buttons bounce, and some window managers report very short clicks twice.
        if (button.down && button.timestamp - _lifted < BounceNanoseconds) return;
        if (!button.down) _lifted = button.timestamp;
        Press(0, new Vector2(button.x, button.y), button.down);
    }

    private void Press(Key key, bool down)
    {
        if (down) input.Press(key);
        else input.Release(key);
    }

    private void Press(int id, Vector2 position, bool down)
    {
        if (id == _hands.Count) _hands.Add(new Hand());
        _hands[id].Position = position;
        _hands[id].Presses.Enqueue((position, down));
    }

    private void TakeFinger(SDL_EventType type, SDL_TouchFingerEvent finger)
    {
        int width, height;
        SDL_GetWindowSize(SDL_GetWindowFromID(finger.windowID), &width, &height);
        var position = new Vector2(finger.x * width, finger.y * height);
        int id = _fingers.IndexOf(finger.fingerID);
        if (type == SDL_EVENT_FINGER_DOWN)
        {
            id = _fingers.IndexOf(default);
            if (id < 0)
            {
                id = _fingers.Count;
                _fingers.Add(default);
            }
            _fingers[id] = finger.fingerID;
            Press(id, position, down: true);
        }
        else if (id < 0) return;
        else if (type == SDL_EVENT_FINGER_MOTION) _hands[id].Position = position;
        else
        {
            _fingers[id] = default;
            Press(id, position, down: false);
        }
    }

    private static Dictionary<SDL_Keycode, Key> MapKeys()
    {
        var keys = new Dictionary<SDL_Keycode, Key>
        {
            [SDL_Keycode.SDLK_RETURN] = Key.Enter, [SDL_Keycode.SDLK_KP_ENTER] = Key.Enter,
            [SDL_Keycode.SDLK_LSHIFT] = Key.Shift, [SDL_Keycode.SDLK_RSHIFT] = Key.Shift,
            [SDL_Keycode.SDLK_LCTRL] = Key.Control, [SDL_Keycode.SDLK_RCTRL] = Key.Control,
            [SDL_Keycode.SDLK_LGUI] = Key.Control, [SDL_Keycode.SDLK_RGUI] = Key.Control,
            [SDL_Keycode.SDLK_LALT] = Key.Alt, [SDL_Keycode.SDLK_RALT] = Key.Alt,
        };
        foreach (Key key in Enum.GetValues<Key>())
        {
            string name = "SDLK_" + key.ToString().Replace("Digit", "");
            if (Enum.TryParse(name, ignoreCase: true, out SDL_Keycode code)) keys[code] = key;
        }
        return keys;
    }
}
