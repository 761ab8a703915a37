using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>Draws with OpenGL on the graphics card.</summary>
internal sealed unsafe class GraphicsSurface : WindowSurface
{
    private const uint Rgba8 = 0x8058, RendererQuery = 0x1F01, MaxTextureSizeQuery = 0x0D33;
    private const int IdleMilliseconds = 5_000, CacheBytes = 128 << 20;

    // Software renderers that Linux offers if there's no graphics card. Drawing in memory is faster.
    private static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "swrast"];

    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _glContext;
    private readonly GRContext _context;
    private GRBackendRenderTarget? _target;
    private SKSurface? _surface;

    private GraphicsSurface(SDL_Window* window, SDL_GLContextState* glContext, GRContext context, string name)
    {
        _window = window;
        _glContext = glContext;
        _context = context;
        Name = name;
        var getInteger = (delegate* unmanaged[Cdecl]<uint, int*, void>)SDL_GL_GetProcAddress("glGetIntegerv");
        int maxTextureSize = 0;
        if (getInteger != null) getInteger(MaxTextureSizeQuery, &maxTextureSize);
        MaxTextureSize = maxTextureSize;
    }

    public override string Name { get; }
    public override string Interface => "OpenGL";
    public override int MaxTextureSize { get; }
    public override bool IsLost => _context.IsAbandoned || (_target != null && _surface == null);

    /// <summary>Creates a surface for the window, or returns null if there's no suitable graphics card.</summary>
    /// <param name="acceptsSoftware">Whether to accept a software renderer.</param>
    public static GraphicsSurface? Open(SDL_Window* window, bool acceptsSoftware)
    {
        if (window == null) return null;
        SDL_GLContextState* glContext = SDL_GL_CreateContext(window);
        if (glContext == null)
        {
            EngineLog.Warn($"Can't use the graphics card: {SDL_GetError()}");
            return null;
        }

        string name = GetRendererName();
        bool isSuitable = acceptsSoftware || !SoftwareRenderers.Any(name.StartsWith);

        // Skia finds the functions of X11 contexts by itself, but not those of EGL, which Wayland uses.
        using GRGlInterface? functions =
            GRGlInterface.Create() ?? GRGlInterface.Create(function => SDL_GL_GetProcAddress(function));
        GRContext? context = isSuitable && functions != null ? GRContext.CreateGl(functions) : null;
        if (context == null)
        {
            EngineLog.Warn($"Can't use the graphics card: {name} isn't suitable");
            SDL_GL_DestroyContext(glContext);
            return null;
        }

        return new GraphicsSurface(window, glContext, context, name);
    }

    private static string GetRendererName()
    {
        var getString = (delegate* unmanaged[Cdecl]<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        if (getString == null) return "OpenGL";
        return PtrToStringUTF8(getString(RendererQuery)) ?? "OpenGL";
    }

    public override SKCanvas? BeginFrame(int width, int height)
    {
        if (_target?.Width != width || _target.Height != height) Resize(width, height);
        _context.ResetContext();
        return IsLost ? null : _surface!.Canvas;
    }

    public override void EndFrame() => _context.Flush();

    public override void ShowFrame() => SDL_GL_SwapWindow(_window);

    public override void FreeUnusedResources() => _context.PurgeUnusedResources(IdleMilliseconds);

    public override void Dispose()
    {
        _surface?.Dispose();
        _target?.Dispose();
        _context.Dispose();
        SDL_GL_DestroyContext(_glContext);
    }

    private void Resize(int width, int height)
    {
        _surface?.Dispose();
        _target?.Dispose();
        // In OpenGL, the framebuffer with the ID 0 is the window.
        const uint windowId = 0;
        var framebuffer = new GRGlFramebufferInfo(windowId, Rgba8);
        _target = new GRBackendRenderTarget(width, height, sampleCount: 0, stencilBits: 8, framebuffer);
        _surface = SKSurface.Create(_context, _target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        // Pictures are rendered at the size at which they're shown, so a larger window needs a larger cache.
        float scale = Math.Min((float)width / App.CanvasWidth, (float)height / App.CanvasHeight);
        _context.SetResourceCacheLimit((long)(CacheBytes * Math.Max(scale * scale, 1)));
    }
}
