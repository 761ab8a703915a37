/*
 * Formats each number of seconds passed to SetValue and writes it to the registered nodes; nothing
 * here counts down, and reaching zero runs no callback, only RemoveAllValueListener does.
 */
namespace VelkGame;

/// <summary>Displays the same remaining time in all registered text nodes.</summary>
public sealed class CountdownMonitor
{
    private readonly List<(Node Text, Action? Finish)> _listeners = [];

    public int Value { get; private set; }

    public void SetValue(int value)
    {
        Value = value;
        string time = Duration.Full(value);
        _listeners.RemoveAll(listener => listener.Text.Disposed);
        foreach ((Node text, _) in _listeners) text.Text = time;
    }

    public void AddValueListener(Node? text, Action? finish = null)
    {
        if (text == null) return;
        _listeners.Add((text, finish));
        // Shows the current value in the new node without waiting for the next SetValue.
        SetValue(Value);
    }

    public void RemoveValueListener(Node text)
    {
        int index = _listeners.FindIndex(listener => listener.Text == text);
        if (index >= 0) _listeners.RemoveAt(index);
    }

    /// <summary>Calls the finish callbacks and removes all listeners.</summary>
    public void RemoveAllValueListener()
    {
        // Loops over a copy, because a callback that adds or removes a listener would otherwise
        // make the enumeration throw.
        foreach ((_, Action? finish) in _listeners.ToArray()) finish?.Invoke();
        _listeners.Clear();
    }
}
