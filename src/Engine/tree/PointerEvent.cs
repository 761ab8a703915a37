namespace VelkGame.Engine;

/// <summary>A touch, mouse press or click. It's passed from the node that was hit up to the root.</summary>
public sealed class PointerEvent
{
    /// <summary>The node whose handler is running.</summary>
    public Node Sender { get; internal set; } = null!;

    /// <summary>The node that was hit.</summary>
    public Node Target { get; internal set; } = null!;

    /// <summary>Position on the canvas.</summary>
    public float X { get; internal set; }
    public float Y { get; internal set; }

    /// <summary>Number of the finger; 0 for the first finger or the mouse.</summary>
    public int Finger { get; internal set; }

    /// <summary>The address of a clicked text link.</summary>
    public string? Link { get; internal set; }

    /// <summary>Whether the touch can still become a click, because the finger hasn't moved far.</summary>
    public bool MayClick { get; internal set; }

    internal bool Stopped { get; private set; }

    /// <summary>Stops the event from being passed to the nodes further up.</summary>
    public void Stop() => Stopped = true;
}
