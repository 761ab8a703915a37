using System.Numerics;
using SDL;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace VelkGame.Engine;

/// <summary>Converts the window's events to the app's input once per frame.</summary>
/// <param name="toCanvas">Converts a position in the window to canvas coordinates.</param>
internal sealed unsafe class WindowInput(Input input, Func<Vector2, Vector2> toCanvas)
{
    private sealed class PointerState
    {
        public readonly Queue<(Vector2 Position, bool Down)> PendingChanges = new();
        public Vector2 Position;
        public bool Down;

        /// <summary>Whether the pointer will be down after all pending changes.</summary>
        public bool WillBeDown => PendingChanges.Count > 0 ? PendingChanges.Last().Down : Down;
    }

    private const ulong BounceNanoseconds = 3_000_000;

    /// <summary>ID of the pointer that the mouse and the first finger share.</summary>
    private const int MouseId = 0;

    private static readonly Vector2 OutsideWindow = new(-10000);
    private static readonly Dictionary<SDL_Keycode, Key> Keys = CreateKeyMap();

    private readonly List<PointerState> _pointers = [new PointerState()];
    private readonly List<SDL_FingerID> _fingerIds = [];
    private ulong _lastRelease;

    public void HandleEvent(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EVENT_MOUSE_MOTION:
                _pointers[MouseId].Position = new Vector2(e.motion.x, e.motion.y);
                break;
            case SDL_EVENT_WINDOW_MOUSE_LEAVE when !_pointers[MouseId].Down:
                _pointers[MouseId].Position = OutsideWindow;
                break;
            case SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EVENT_MOUSE_BUTTON_UP:
                if (e.button.Button == SDLButton.SDL_BUTTON_LEFT) HandleLeftButton(e.button);
                else if (e.button.Button == SDLButton.SDL_BUTTON_RIGHT) UpdateKey(Key.RightMouse, e.button.down);
                break;
            case SDL_EVENT_MOUSE_WHEEL:
                input.Wheel += e.wheel.y;
                break;
            case SDL_EVENT_FINGER_DOWN or SDL_EVENT_FINGER_UP or SDL_EVENT_FINGER_CANCELED
                or SDL_EVENT_FINGER_MOTION:
                HandleFinger(e.Type, e.tfinger);
                break;
            // A window without the focus may miss a release. The next press would then seem to continue the old one.
            case SDL_EVENT_WINDOW_FOCUS_LOST:
                for (int id = 0; id < _pointers.Count; id++)
                    if (_pointers[id].WillBeDown) AddPointerChange(id, _pointers[id].Position, down: false);
                break;
            // Holding Escape should only go back one step, so ignore its repetitions.
            case SDL_EVENT_KEY_DOWN when e.key.repeat && e.key.key == SDL_Keycode.SDLK_ESCAPE: break;
            case SDL_EVENT_KEY_DOWN or SDL_EVENT_KEY_UP:
                if (Keys.TryGetValue(e.key.key, out Key key)) UpdateKey(key, e.key.down);
                break;
            case SDL_EVENT_TEXT_INPUT:
                input.Composition = "";
                input.Type(PtrToStringUTF8(e.text.text) ?? "");
                break;
            case SDL_EVENT_TEXT_EDITING:
                input.Composition = PtrToStringUTF8(e.edit.text) ?? "";
                break;
        }
    }

    /// <summary>Passes the state of the mouse and all fingers to the game.</summary>
    public void UpdateInput()
    {
        for (int id = 0; id < _pointers.Count; id++)
        {
            PointerState pointer = _pointers[id];
            Vector2 position = pointer.Position;

            // If a press and its release arrive within one frame, report them in two separate frames.
            bool hasChanged = pointer.PendingChanges.TryDequeue(out (Vector2 Position, bool Down) change);
            if (hasChanged)
            {
                position = change.Position;
                pointer.Down = change.Down;
            }

            bool isMouse = id == MouseId;
            if (hasChanged || isMouse || pointer.Down) input.Touch(id, toCanvas(position), pointer.Down);
        }
    }

    public void Click(Vector2 position)
    {
        AddPointerChange(MouseId, position, down: true);
        AddPointerChange(MouseId, position, down: false);
    }

    private void HandleLeftButton(in SDL_MouseButtonEvent button)
    {
        // Ignore a press right after a release. Worn mouse buttons bounce, and some window managers report very short clicks
        // twice.
        if (button.down && button.timestamp - _lastRelease < BounceNanoseconds) return;
        if (!button.down) _lastRelease = button.timestamp;
        AddPointerChange(MouseId, new Vector2(button.x, button.y), button.down);
    }

    private void UpdateKey(Key key, bool down)
    {
        if (down) input.Press(key);
        else input.Release(key);
    }

    private void AddPointerChange(int id, Vector2 position, bool down)
    {
        if (id == _pointers.Count) _pointers.Add(new PointerState());
        _pointers[id].Position = position;
        _pointers[id].PendingChanges.Enqueue((position, down));
    }

    private void HandleFinger(SDL_EventType type, SDL_TouchFingerEvent finger)
    {
        int width, height;
        SDL_GetWindowSize(SDL_GetWindowFromID(finger.windowID), &width, &height);
        // SDL's coordinates for fingers go from 0 to 1.
        var position = new Vector2(finger.x * width, finger.y * height);
        int id = _fingerIds.IndexOf(finger.fingerID);

        if (type == SDL_EVENT_FINGER_DOWN)
        {
            id = AddFinger(finger.fingerID);
            AddPointerChange(id, position, down: true);
        }
        else if (id >= 0 && type == SDL_EVENT_FINGER_MOTION)
        {
            _pointers[id].Position = position;
        }
        else if (id >= 0)
        {
            _fingerIds[id] = default;
            AddPointerChange(id, position, down: false);
        }
    }

    /// <summary>Returns the pointer ID for a new finger.</summary>
    private int AddFinger(SDL_FingerID fingerId)
    {
        // Reuse the ID of a finger that has been lifted, if there is one.
        int id = _fingerIds.IndexOf(default);
        if (id < 0)
        {
            id = _fingerIds.Count;
            _fingerIds.Add(default);
        }
        _fingerIds[id] = fingerId;
        return id;
    }

    private static Dictionary<SDL_Keycode, Key> CreateKeyMap()
    {
        var keys = new Dictionary<SDL_Keycode, Key>
        {
            [SDL_Keycode.SDLK_RETURN] = Key.Enter, [SDL_Keycode.SDLK_KP_ENTER] = Key.Enter,
            [SDL_Keycode.SDLK_LSHIFT] = Key.Shift, [SDL_Keycode.SDLK_RSHIFT] = Key.Shift,
            [SDL_Keycode.SDLK_LCTRL] = Key.Control, [SDL_Keycode.SDLK_RCTRL] = Key.Control,
            [SDL_Keycode.SDLK_LGUI] = Key.Control, [SDL_Keycode.SDLK_RGUI] = Key.Control,
            [SDL_Keycode.SDLK_LALT] = Key.Alt, [SDL_Keycode.SDLK_RALT] = Key.Alt,
        };
        // SDL uses the same names for all other keys, except that Digit1 is called SDLK_1.
        foreach (Key key in Enum.GetValues<Key>())
        {
            string name = "SDLK_" + key.ToString().Replace("Digit", "");
            if (Enum.TryParse(name, ignoreCase: true, out SDL_Keycode code)) keys[code] = key;
        }
        return keys;
    }
}
