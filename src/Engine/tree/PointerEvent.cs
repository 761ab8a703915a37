namespace VelkGame.Engine;

/// <summary>A touch, a mouse press or a click on its way from the node that was hit up to the root.</summary>
public sealed class PointerEvent
{
    /// <summary>The node whose handler is running.</summary>
    public Node Sender { get; internal set; } = null!;

    /// <summary>The node that was hit.</summary>
    public Node Target { get; internal set; } = null!;

    /// <summary>The point on the canvas.</summary>
    public float X { get; internal set; }
    public float Y { get; internal set; }

    /// <summary>The finger: 0 is the first one and the mouse.</summary>
    public int Finger { get; internal set; }

    /// <summary>The address of a clicked text link.</summary>
    public string? Link { get; internal set; }

    /// <summary>
    /// The press can still become a click: it has turned neither into a drag nor into a way too long, nor did it stray here from
    /// a double click.
    /// </summary>
    public bool MayClick { get; internal set; }

    internal bool Stopped { get; private set; }

    /// <summary>Keeps the event from the nodes further up.</summary>
    public void Stop() => Stopped = true;
}
