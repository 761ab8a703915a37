using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>Draws in memory: slower, for machines whose graphics can't be used.</summary>
internal sealed unsafe class MemorySurface(SDL_Window* window) : WindowSurface
{
    private SKSurface? _surface;

    public override string Name => "memory";

    public override SKSurface Begin(int width, int height)
    {
        // After a change of its size the window has other pixels, so they are asked for in each frame.
        SDL_Surface* pixels = SDL_GetWindowSurface(window);
        if (pixels == null) throw new InvalidOperationException($"The window gave no surface to draw on: {SDL_GetError()}");
        _surface?.Dispose();
        var size = new SKImageInfo(pixels->w, pixels->h, SKColorType.Bgra8888, SKAlphaType.Opaque);
        return _surface = SKSurface.Create(size, pixels->pixels, pixels->pitch);
    }

    public override void Flush()
    {
    }

    public override void Show() => SDL_UpdateWindowSurface(window);

    public override void Dispose() => _surface?.Dispose();
}
