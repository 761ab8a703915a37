using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The pixels of a window, which Skia draws on.</summary>
internal abstract class WindowSurface : IDisposable
{
    /// <summary>Name of the graphics card, or "memory".</summary>
    public abstract string Name { get; }

    /// <summary>Graphics API, such as "OpenGL".</summary>
    public virtual string Interface => "none";

    /// <summary>Maximum width and height of a texture; 0 without a graphics card.</summary>
    public virtual int MaxTextureSize => 0;

    /// <summary>Whether the graphics card has failed and can't draw anything more.</summary>
    public virtual bool IsLost => false;

    /// <summary>Starts a frame with the window's size in pixels. Returns null if the graphics card has failed.</summary>
    public abstract SKCanvas? BeginFrame(int width, int height);

    /// <summary>Finishes drawing the frame.</summary>
    public abstract void EndFrame();

    /// <summary>Shows the frame in the window.</summary>
    public abstract void ShowFrame();

    /// <summary>Frees resources that haven't been used for a while.</summary>
    public virtual void FreeUnusedResources()
    {
    }

    public abstract void Dispose();
}
