using System.Numerics;

namespace VelkGame.Engine;

/// <summary>Where a finger is in its life. A mouse that no button holds down hovers.</summary>
public enum PointerPhase { Hovering, Began, Held, Ended }

/// <summary>One finger or the mouse (id 0), in canvas units.</summary>
public readonly record struct Pointer(int Id, Vector2 Position, PointerPhase Phase)
{
    public bool Down => Phase is PointerPhase.Began or PointerPhase.Held;
}

/// <summary>A key that went down or repeats, or else text that was typed, composed characters included.</summary>
public readonly record struct Keystroke(Key? Key, string Text, bool Shift, bool Control);

/// <summary>What the player's hands did in this frame. The host fills it; the tree and the gestures read it.</summary>
public sealed class Input
{
    private readonly HashSet<Key> _down = [];
    private readonly List<Keystroke> _keystrokes = [];
    private readonly List<Pointer> _pointers = [];

    /// <summary>The mouse or the fingers; who was lifted in this frame is still among them.</summary>
    public IReadOnlyList<Pointer> Pointers => _pointers;

    /// <summary>Steps of the wheel; up is positive.</summary>
    public float Wheel { get; set; }

    /// <summary>Keys and text in the order of typing.</summary>
    public IReadOnlyList<Keystroke> Keystrokes => _keystrokes;

    /// <summary>Characters that are still being composed and may change; shown at the caret.</summary>
    public string Composing { get; set; } = "";

    public bool IsDown(Key key) => _down.Contains(key);

    /// <summary>Went down in this frame, or repeats while it is held.</summary>
    public bool WasPressed(Key key)
    {
        foreach (Keystroke stroke in _keystrokes)
            if (stroke.Key == key) return true;
        return false;
    }

    public void Press(Key key)
    {
        _down.Add(key);
        _keystrokes.Add(new Keystroke(key, "", IsDown(Key.Shift), IsDown(Key.Control)));
    }

    public void Type(string text) => _keystrokes.Add(new Keystroke(null, text, Shift: false, Control: false));

    public void Release(Key key) => _down.Remove(key);

    /// <summary>Tells where a finger is and whether it touches: once a frame, so that nobody misses a phase.</summary>
    public void Touch(int id, Vector2 position, bool down)
    {
        int index = _pointers.Count - 1;
        while (index >= 0 && _pointers[index].Id != id) index--;
        bool wasDown = index >= 0 && _pointers[index].Down;
        PointerPhase phase = (down, wasDown) switch
        {
            (true, false) => PointerPhase.Began,
            (true, true) => PointerPhase.Held,
            (false, true) => PointerPhase.Ended,
            _ => PointerPhase.Hovering,
        };
        var pointer = new Pointer(id, position, phase);
        if (index < 0) _pointers.Add(pointer);
        else _pointers[index] = pointer;
    }

    /// <summary>Forgets what counts for one frame only.</summary>
    internal void EndFrame()
    {
        _keystrokes.Clear();
        Wheel = 0;
        for (int i = _pointers.Count - 1; i >= 0; i--)
        {
            Pointer pointer = _pointers[i];
            if (pointer.Down) _pointers[i] = pointer with { Phase = PointerPhase.Held };
            else if (pointer.Id == 0) _pointers[i] = pointer with { Phase = PointerPhase.Hovering };
            else _pointers.RemoveAt(i);
        }
    }
}
