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
        if (windowSurface == null) throw new InvalidOperationException($"The window gave no surface to draw on: {SDL_GetError()}");
        // Remote desktops often use 16 bits per pixel, and Skia doesn't support all of SDL's formats.
        bool mustConvert = windowSurface->format != SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888;
        SDL_Surface* pixels = mustConvert ? SDL_CreateSurface(windowSurface->w, windowSurface->h, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888) : windowSurface;
        int width = pixels->w, height = pixels->h, pitch = pixels->pitch;
        nint firstPixel = pixels->pixels;
        int maxBands = Environment.ProcessorCount * (frame.ApproximateOperationCount < ManyOperations ? BandsPerCore : 1);
        int bands = Math.Clamp(height / MinBandHeight, 1, maxBands);
        // Some bands take much longer than others, so each core takes the next one as soon as it's free.
        Parallel.ForEach(Partitioner.Create(Enumerable.Range(0, bands), EnumerablePartitionerOptions.NoBuffering), band =>
        {
            int top = height * band / bands, bottom = height * (band + 1) / bands;
            var info = new SKImageInfo(width, bottom - top, SKColorType.Bgra8888, SKAlphaType.Opaque);
            using SKSurface surface = SKSurface.Create(info, firstPixel + top * pitch, pitch);
            surface.Canvas.Translate(0, -top);
            surface.Canvas.DrawPicture(frame);
        });
        if (!mustConvert) return;
        SDL_BlitSurface(pixels, null, windowSurface, null);
        SDL_DestroySurface(pixels);
    }

    public override void ShowFrame() => SDL_UpdateWindowSurface(window);

    public override void Dispose() => _recorder.Dispose();
}
