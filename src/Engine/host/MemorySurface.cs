using System.Collections.Concurrent;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>
/// Draws in memory, for computers without a graphics card. Splits the window into horizontal bands and draws them in parallel.
/// </summary>
internal sealed unsafe class MemorySurface(SDL_Window* window) : WindowSurface
{
    /// <summary>
    /// More bands share the work more evenly, but anything that crosses a border is drawn twice. That's too slow if there are
    /// many small things.
    /// </summary>
    private const int LeastRows = 64, BandsOfCore = 3, Crowd = 4000;

    private readonly SKPictureRecorder _recorder = new();

    public override string Name => "memory";

    public override SKCanvas Begin(int width, int height) =>
        _recorder.BeginRecording(new SKRect(0, 0, width, height), useRTree: true);

    public override void Flush()
    {
        using SKPicture frame = _recorder.EndRecording();
        // The window's surface changes when the window is resized, so get it again for each frame.
        SDL_Surface* shown = SDL_GetWindowSurface(window);
        if (shown == null) throw new InvalidOperationException($"The window gave no surface to draw on: {SDL_GetError()}");
        // Remote desktops often use 16 bits per pixel, and Skia doesn't support all of SDL's formats.
        bool converts = shown->format != SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888;
        SDL_Surface* pixels = converts ? SDL_CreateSurface(shown->w, shown->h, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888) : shown;
        int width = pixels->w, height = pixels->h, pitch = pixels->pitch;
        nint start = pixels->pixels;
        int most = Environment.ProcessorCount * (frame.ApproximateOperationCount < Crowd ? BandsOfCore : 1);
        int bands = Math.Clamp(height / LeastRows, 1, most);
        // Some bands take much longer than others, so each core takes the next one as soon as it's free.
        Parallel.ForEach(Partitioner.Create(Enumerable.Range(0, bands), EnumerablePartitionerOptions.NoBuffering), band =>
        {
            int top = height * band / bands, end = height * (band + 1) / bands;
            var size = new SKImageInfo(width, end - top, SKColorType.Bgra8888, SKAlphaType.Opaque);
            using SKSurface surface = SKSurface.Create(size, start + top * pitch, pitch);
            surface.Canvas.Translate(0, -top);
            surface.Canvas.DrawPicture(frame);
        });
        if (!converts) return;
        SDL_BlitSurface(pixels, null, shown, null);
        SDL_DestroySurface(pixels);
    }

    public override void Show() => SDL_UpdateWindowSurface(window);

    public override void Dispose() => _recorder.Dispose();
}
