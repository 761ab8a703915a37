using System.Numerics;

namespace VelkGame.Engine;

/// <summary>State of a finger or the mouse. The mouse hovers while no button is pressed.</summary>
public enum PointerPhase { Hovering, Began, Held, Ended }

/// <summary>A finger or the mouse, whose ID is 0. The position is in canvas units.</summary>
public readonly record struct Pointer(int Id, Vector2 Position, PointerPhase Phase)
{
    public bool Down => Phase is PointerPhase.Began or PointerPhase.Held;
}

/// <summary>A key that was pressed or repeats, or text that was typed.</summary>
public readonly record struct Keystroke(Key? Key, string Text, bool Shift, bool Control);

/// <summary>The player's input in the current frame. The host fills it, and the node tree and the gestures read it.</summary>
public sealed class Input
{
    private readonly HashSet<Key> _down = [];
    private readonly List<Keystroke> _keystrokes = [];
    private readonly List<Pointer> _pointers = [];

    /// <summary>The mouse and all fingers, including those that were lifted in this frame.</summary>
    public IReadOnlyList<Pointer> Pointers => _pointers;

    /// <summary>Steps by which the mouse wheel was turned; positive for up.</summary>
    public float Wheel { get; set; }

    /// <summary>Keys and text in the order in which they were typed.</summary>
    public IReadOnlyList<Keystroke> Keystrokes => _keystrokes;

    /// <summary>
    /// Unfinished text from an input method, such as for Chinese. It's shown at the caret and may still change.
    /// </summary>
    public string Composition { get; set; } = "";

    public bool IsDown(Key key) => _down.Contains(key);

    /// <summary>Returns whether the key was pressed in this frame, or repeats because it's held down.</summary>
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

    /// <summary>
    /// Updates the state of a finger or the mouse. Call this only once per frame for each of them, so that no phase is skipped.
    /// </summary>
    public void Touch(int id, Vector2 position, bool down)
    {
        int index = FindPointer(id);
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

    /// <summary>Clears everything that only applies to one frame.</summary>
    internal void EndFrame()
    {
        _keystrokes.Clear();
        Wheel = 0;
        for (int i = _pointers.Count - 1; i >= 0; i--)
        {
            Pointer pointer = _pointers[i];
            bool isMouse = pointer.Id == 0;
            if (pointer.Down) _pointers[i] = pointer with { Phase = PointerPhase.Held };
            else if (isMouse) _pointers[i] = pointer with { Phase = PointerPhase.Hovering };
            else _pointers.RemoveAt(i);
        }
    }

    /// <summary>Returns the index of a pointer, or −1 if there's none with this ID.</summary>
    private int FindPointer(int id)
    {
        for (int i = 0; i < _pointers.Count; i++)
            if (_pointers[i].Id == id) return i;
        return -1;
    }
}
