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
    /// More bands distribute the work more evenly, but anything that crosses a border between them is drawn twice. Frames with
    /// many drawing operations therefore get only one band per core.
    /// </summary>
    private const int MinBandHeight = 64, BandsPerCore = 3, ManyOperations = 4000;

    private readonly SKPictureRecorder _recorder = new();

    public override string Name => "memory";

    public override SKCanvas BeginFrame(int width, int height) =>
        _recorder.BeginRecording(new SKRect(0, 0, width, height), useRTree: true);

    public override void EndFrame()
    {
        using SKPicture frame = _recorder.EndRecording();
        // The window's surface changes when the window is resized, so get it again for each frame.
        SDL_Surface* windowSurface = SDL_GetWindowSurface(window);
        if (windowSurface == null) throw new InvalidOperationException($"Can't draw in the window: {SDL_GetError()}");

        const SDL_PixelFormat format = SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888;
        if (windowSurface->format == format)
        {
            DrawInBands(frame, windowSurface);
            return;
        }

        // The window can have a different format, such as 16 bits per pixel on remote desktops. Skia doesn't support all of SDL's
        // formats, so draw in a buffer and let SDL convert it.
        SDL_Surface* buffer = SDL_CreateSurface(windowSurface->w, windowSurface->h, format);
        DrawInBands(frame, buffer);
        SDL_BlitSurface(buffer, null, windowSurface, null);
        SDL_DestroySurface(buffer);
    }

    /// <summary>Draws a frame with all processor cores, each of which draws some of the horizontal bands.</summary>
    private static void DrawInBands(SKPicture frame, SDL_Surface* surface)
    {
        int width = surface->w, height = surface->h, pitch = surface->pitch;
        nint pixels = surface->pixels;
        int bands = GetBandCount(frame, height);

        // Some bands take much longer than others, so each core takes the next one as soon as it's free.
        var partitioner = Partitioner.Create(Enumerable.Range(0, bands), EnumerablePartitionerOptions.NoBuffering);
        Parallel.ForEach(partitioner, band =>
        {
            int top = height * band / bands;
            int bottom = height * (band + 1) / bands;
            var info = new SKImageInfo(width, bottom - top, SKColorType.Bgra8888, SKAlphaType.Opaque);
            using SKSurface bandSurface = SKSurface.Create(info, pixels + top * pitch, pitch);
            bandSurface.Canvas.Translate(0, -top);
            bandSurface.Canvas.DrawPicture(frame);
        });
    }

    private static int GetBandCount(SKPicture frame, int height)
    {
        bool hasManyOperations = frame.ApproximateOperationCount >= ManyOperations;
        int maxBands = Environment.ProcessorCount * (hasManyOperations ? 1 : BandsPerCore);
        return Math.Clamp(height / MinBandHeight, 1, maxBands);
    }

    public override void ShowFrame() => SDL_UpdateWindowSurface(window);

    public override void Dispose() => _recorder.Dispose();
}
