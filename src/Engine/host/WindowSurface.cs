using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The pixels of a window, for Skia to draw on.</summary>
internal abstract class WindowSurface : IDisposable
{
    /// <summary>What draws: a graphics card by its name.</summary>
    public abstract string Name { get; }

    /// <summary>The graphics interface in use.</summary>
    public virtual string Interface => "none";

    /// <summary>The longest side of a picture that the graphics card takes; 0 without one.</summary>
    public virtual int MaxTextureSize => 0;

    /// <summary>It has failed, and nothing can be drawn on it any more.</summary>
    public virtual bool Lost => false;

    /// <summary>Starts a frame on as many pixels as the window has; null when it is lost.</summary>
    public abstract SKCanvas? Begin(int width, int height);

    /// <summary>Ends the drawing of a frame.</summary>
    public abstract void Flush();

    /// <summary>Puts the frame on the screen.</summary>
    public abstract void Show();

    /// <summary>Frees what hasn't been drawn for a while.</summary>
    public virtual void DropIdle()
    {
    }

    public abstract void Dispose();
}
