using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;
using static SDL.SDL_EventType;
using Flags = SDL.SDL_WindowFlags;

namespace VelkGame.Engine;

/// <summary>
/// The game's window, which runs an app until it's closed. SDL provides the window and the input, and Skia draws on the graphics
/// card or in memory.
/// </summary>
public sealed unsafe class WindowHost : AppHost, IDisposable
{
    private const string WidthKey = "window.width", HeightKey = "window.height", FullScreenKey = "window.full";
    private const string GraphicsVariable = "VELKGAME_GRAPHICS", Card = "card", Memory = "memory", FailedCard = "failed";
    private const int UnfocusedRate = 30, HiddenRate = 10, CleanupFrames = 300, IconPixels = 128;

    private readonly SDL_Window* _window;
    private readonly WindowSurface _surface;
    private readonly WindowCanvas _canvas;
    private readonly WindowInput _input;
    private long _frameStart, _nextFrameDue;
    private int _frameCount, _synchronizedRate;
    // Time between two frames, in seconds.
    private double _framePeriod;
    private bool _isSynchronized;

    public WindowHost(string title, string dataFolder, string contentFolder) : base(dataFolder, contentFolder)
    {
        HadGraphicsFailure = RequestedGraphics == FailedCard;
        // Report the failure only once. If the program restarts again, it just draws in memory.
        if (HadGraphicsFailure) RequestedGraphics = Memory;
        Fonts.PrepareSystemFonts();
        Sprites.InitializeForWindow(Path.Combine(dataFolder, "pictures"));

        // Don't report touches as mouse events as well.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        // Text boxes themselves show unfinished text, such as while the player types Chinese.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
        IgnoreDisplayErrors();
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw CreateError("No display");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        _surface = OpenWindow(title, out _window);
        _canvas = new WindowCanvas(_surface);

        App = new App(this, new Clock(), WindowSound.Open());
        _input = new WindowInput(App.Input, point => _canvas.ToCanvas(point * SDL_GetWindowPixelDensity(_window)));

        RestoreWindowSize();
        SDL_SyncWindow(_window);
        // Some drivers apply the window's new size only after showing a frame.
        _surface.ShowFrame();
    }

    public App App { get; }

    /// <summary>Whether the program was restarted because the graphics card had failed. It then draws in memory.</summary>
    public bool HadGraphicsFailure { get; }

    public override string GraphicsName => _surface.Name;
    public override string GraphicsInterface => _surface.Interface;
    public override int MaxTextureSize => _surface.MaxTextureSize;

    public override (int Width, int Height) WindowPixels
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(_window, &width, &height);
            return (width, height);
        }
    }

    public override string SystemLanguage
    {
        get
        {
            using var locales = SDL_GetPreferredLocales();
            if (locales == null || locales.Count == 0) return base.SystemLanguage;
            string language = PtrToStringUTF8(locales[0].language)!;
            return PtrToStringUTF8(locales[0].country) is { } country ? $"{language}-{country}" : language;
        }
    }

    public override string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    public override SKRect? TextInputArea
    {
        set
        {
            if (value == base.TextInputArea) return;
            base.TextInputArea = value;
            if (value is { } area) StartTextInput(area);
            else SDL_StopTextInput(_window);
        }
    }

    private static string? RequestedGraphics
    {
        get => Environment.GetEnvironmentVariable(GraphicsVariable);
        set => Environment.SetEnvironmentVariable(GraphicsVariable, value);
    }

    /// <summary>
    /// Whether to draw on the graphics card. Without one, Linux offers a software renderer, which is slower than drawing in
    /// memory and needs 100 MB more.
    /// </summary>
    private static bool HasGraphicsCard
    {
        get
        {
            if (RequestedGraphics is { } requested) return requested == Card;
            if (!OperatingSystem.IsLinux()) return true;
            return File.Exists("/dev/dri/renderD128") || File.Exists("/dev/nvidiactl") || File.Exists("/dev/dxg");
        }
    }

    /// <summary>Whether the window is minimized or completely covered by others.</summary>
    private bool IsHidden => HasFlag(Flags.SDL_WINDOW_MINIMIZED | Flags.SDL_WINDOW_OCCLUDED);
    private bool IsFullScreen => HasFlag(Flags.SDL_WINDOW_FULLSCREEN);

    /// <summary>Sets the icon that's shown in the title bar and the taskbar.</summary>
    public void SetIcon(Picture picture)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(IconPixels, IconPixels, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(bitmap)) picture.Draw(canvas, new SKRect(0, 0, IconPixels, IconPixels));
        SDL_Surface* surface = SDL_CreateSurfaceFrom(
            IconPixels, IconPixels, SDL_PIXELFORMAT_RGBA32, bitmap.GetPixels(), bitmap.RowBytes);
        SDL_SetWindowIcon(_window, surface);
        SDL_DestroySurface(surface);
    }

    public override void FreeMemory()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        TrimHeap();
    }

    /// <summary>
    /// Returns unused memory of native libraries to the operating system. Only Linux needs this. It takes a few milliseconds.
    /// </summary>
    private static void TrimHeap()
    {
        if (!NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out nint address)) return;
        const nuint bytesToKeep = 0;
        // This function of the C library isn't available in .NET, so call it by its address.
        var trim = (delegate* unmanaged[Cdecl]<nuint, int>)address;
        trim(bytesToKeep);
    }

    /// <summary>Runs frames until the window is closed or the game asks to quit.</summary>
    public void Run()
    {
        while (!IsQuitRequested) Step();
        SaveWindowSize();
    }

    /// <summary>Runs a frame. The first frame also shows the window.</summary>
    public void Step()
    {
        bool isFirstFrame = _frameStart == 0;
        if (isFirstFrame)
        {
            RunFirstFrame();
            return;
        }

        HandleEvents();
        RunFrame();
        WaitForNextFrame();
        // On some systems, showing a frame in a hidden window blocks the game for up to a second.
        if (!IsHidden) _surface.ShowFrame();

        _frameCount++;
        if (_frameCount % CleanupFrames == 0)
        {
            _surface.FreeUnusedResources();
            TrimHeap();
        }
    }

    /// <summary>Simulates a click on the canvas: a press in the next frame and a release in the one after it.</summary>
    public void Click(float x, float y) => _input.Click(_canvas.FromCanvas(x, y) / SDL_GetWindowPixelDensity(_window));

    /// <summary>Shows a message box of the operating system, for problems before the game can draw anything.</summary>
    public static void ShowMessageBox(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);

    public void Dispose()
    {
        App.Dispose();
        _canvas.Dispose();
        _surface.Dispose();
        SDL_DestroyWindow(_window);
        SDL_Quit();
    }

    /// <summary>
    /// Keeps X11 from ending the program when a request fails. Otherwise, a graphics card whose driver can't be loaded, such as
    /// after an update, would end it before it can switch to drawing in memory.
    /// </summary>
    private static void IgnoreDisplayErrors()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libX11.so.6", out nint library)) return;
        var setHandler = (delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<nint, nint, int>, nint>)
            NativeLibrary.GetExport(library, "XSetErrorHandler");
        setHandler(&HandleDisplayError);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int HandleDisplayError(nint display, nint error) => 0;

    /// <summary>Opens a window that's drawn by the graphics card or, if that isn't possible, in memory.</summary>
    private static WindowSurface OpenWindow(string title, out SDL_Window* window)
    {
        window = null;
        if (HasGraphicsCard) window = CreateWindow(title, Flags.SDL_WINDOW_OPENGL);
        GraphicsSurface? graphics = GraphicsSurface.Open(window, acceptsSoftware: RequestedGraphics == Card);
        if (graphics != null) return graphics;

        // Without a suitable graphics card, draw in memory, which requires a window without OpenGL.
        if (window != null) SDL_DestroyWindow(window);
        // Turn off SDL's acceleration. Otherwise, SDL would load a software renderer just to copy the finished picture.
        if (SDL_GetCurrentVideoDriver() == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        window = CreateWindow(title, graphicsFlag: 0);
        if (window == null) throw CreateError("No window");
        return new MemorySurface(window);
    }

    private static SDL_Window* CreateWindow(string title, Flags graphicsFlag)
    {
        Flags flags = graphicsFlag
            | Flags.SDL_WINDOW_RESIZABLE | Flags.SDL_WINDOW_HIGH_PIXEL_DENSITY | Flags.SDL_WINDOW_HIDDEN;
        return SDL_CreateWindow(title, App.CanvasWidth / 2, App.CanvasHeight / 2, flags);
    }

    private void StartTextInput(SKRect area)
    {
        // On high-resolution screens, a unit of SDL's window coordinates consists of several pixels.
        float density = SDL_GetWindowPixelDensity(_window);
        Vector2 topLeft = _canvas.FromCanvas(area.Left, area.Top) / density;
        Vector2 bottomRight = _canvas.FromCanvas(area.Right, area.Bottom) / density;
        var windowArea = new SDL_Rect
        {
            x = (int)topLeft.X,
            y = (int)topLeft.Y,
            w = (int)(bottomRight.X - topLeft.X),
            h = (int)(bottomRight.Y - topLeft.Y)
        };
        // The operating system shows its character suggestions next to this area.
        SDL_SetTextInputArea(_window, &windowArea, cursor: 0);
        SDL_StartTextInput(_window);
    }

    private void RunFirstFrame()
    {
        _frameStart = Stopwatch.GetTimestamp();
        // The first frame takes longest. Show the window afterwards, because it would be black until then.
        RunFrame();
        SDL_ShowWindow(_window);
        SDL_SetWindowPosition(_window, (int)SDL_WINDOWPOS_CENTERED, (int)SDL_WINDOWPOS_CENTERED);
        _surface.ShowFrame();
        SynchronizeFrames();
    }

    private void RunFrame()
    {
        double elapsed = Stopwatch.GetElapsedTime(_frameStart).TotalSeconds;
        _frameStart = Stopwatch.GetTimestamp();
        App.RunFrame(elapsed);
        if (!IsHidden) _canvas.Draw(App, WindowPixels);
        App.EndFrame();
        if (_surface.IsLost && !IsQuitRequested) RestartWithoutGraphicsCard();
    }

    /// <summary>Restarts the program without the graphics card, which can't draw anything after a failure.</summary>
    private void RestartWithoutGraphicsCard()
    {
        EngineLog.Warn("The graphics card has failed. Restarting the game to draw in memory");
        RequestedGraphics = FailedCard;
        Restart();
    }

    private void HandleEvents()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            switch (e.Type)
            {
                case SDL_EVENT_QUIT:
                    Quit();
                    break;
                case SDL_EVENT_WINDOW_FOCUS_GAINED:
                    Focused = true;
                    break;
                case SDL_EVENT_WINDOW_FOCUS_LOST:
                    Focused = false;
                    // Let go of everything that's pressed, without clicking it.
                    App.Root.CancelClicks();
                    _input.HandleEvent(e);
                    break;
                case SDL_EVENT_WINDOW_DISPLAY_CHANGED or SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED:
                    SynchronizeFrames();
                    break;
                case SDL_EVENT_KEY_DOWN when IsFullScreenShortcut(e.key):
                    if (!e.key.repeat) SDL_SetWindowFullscreen(_window, !IsFullScreen);
                    break;
                default:
                    _input.HandleEvent(e);
                    break;
            }
        }
        _input.UpdateInput();
    }

    private static bool IsFullScreenShortcut(SDL_KeyboardEvent e)
    {
        bool isAltDown = (e.mod & SDL_Keymod.SDL_KMOD_ALT) != 0;
        return e.key == SDL_Keycode.SDLK_F11 || (isAltDown && e.key == SDL_Keycode.SDLK_RETURN);
    }

    /// <summary>
    /// Waits until the next frame is due. While the window is hidden or in the background, the frame rate is lower.
    /// </summary>
    private void WaitForNextFrame()
    {
        bool hasNewRate = _synchronizedRate != TargetFrameRate;
        if (hasNewRate) SynchronizeFrames();

        long now = Stopwatch.GetTimestamp();
        _nextFrameDue = GetNextFrameDue(now);
        long ticksLeft = _nextFrameDue - now;
        if (ticksLeft <= 0) return;

        var nanosecondsLeft = (ulong)(ticksLeft * 1e9 / Stopwatch.Frequency);
        // A precise delay wakes up every millisecond, which would waste power while nothing is visible.
        if (IsHidden) SDL_DelayNS(nanosecondsLeft);
        else SDL_DelayPrecise(nanosecondsLeft);
    }

    /// <summary>Returns when to stop waiting for the next frame, in ticks of the <see cref="Stopwatch"/>.</summary>
    private long GetNextFrameDue(long now)
    {
        double period = _framePeriod;
        if (IsHidden) period = 1.0 / HiddenRate;
        else if (!Focused) period = Math.Max(period, 1.0 / UnfocusedRate);

        // Each frame is due one period after the last one. After a late frame, the next one isn't shortened.
        if (!_isSynchronized) return Math.Max(_nextFrameDue + ToTicks(period), now);

        // Stop waiting half a period early, because a busy system may wake the game late. Showing the frame waits for the rest.
        return _frameStart + ToTicks(period - _framePeriod / 2);

        static long ToTicks(double seconds) => (long)(seconds * Stopwatch.Frequency);
    }

    /// <summary>
    /// Synchronizes the frames with the screen, so that each is shown for the same time. On a 144 Hz screen, the game runs at 72
    /// frames per second. When drawing in memory, only the frame rate limit applies.
    /// </summary>
    private void SynchronizeFrames()
    {
        _synchronizedRate = TargetFrameRate;
        _framePeriod = TargetFrameRate > 0 ? 1.0 / TargetFrameRate : 0;
        _isSynchronized = false;
        if (_surface is not GraphicsSurface) return;

        SDL_DisplayMode* mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        float refreshRate = mode == null ? 0 : mode->refresh_rate;
        if (refreshRate <= 0 || TargetFrameRate <= 0)
        {
            // Show frames immediately instead of waiting for the screen to refresh.
            SDL_GL_SetSwapInterval(0);
            return;
        }

        // Refresh rates are often slightly lower than their nominal value, such as 59.94 instead of 60 Hz.
        int refreshesPerFrame = Math.Max((int)(refreshRate / TargetFrameRate + 0.05f), 1);
        _isSynchronized = SDL_GL_SetSwapInterval(refreshesPerFrame);
        if (_isSynchronized) _framePeriod = refreshesPerFrame / refreshRate;
    }

    private void RestoreWindowSize()
    {
        SDL_Rect screen;
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(_window), &screen)) return;
        SDL_SetWindowMinimumSize(_window, App.CanvasWidth / 3, App.CanvasHeight / 3);

        int defaultHeight = (int)(screen.h * 0.92);
        int height = App.Store.GetInt(HeightKey, defaultHeight);
        int width = App.Store.GetInt(WidthKey, height * App.CanvasWidth / App.CanvasHeight);
        SDL_SetWindowSize(_window, Math.Min(width, screen.w), Math.Min(height, screen.h));
        SDL_SetWindowFullscreen(_window, App.Store.GetInt(FullScreenKey) == 1);
    }

    private void SaveWindowSize()
    {
        App.Store.SetInt(FullScreenKey, IsFullScreen ? 1 : 0);
        // If the window fills the screen, keep the size that was saved before.
        if (IsFullScreen || HasFlag(Flags.SDL_WINDOW_MAXIMIZED)) return;

        int width, height;
        SDL_GetWindowSize(_window, &width, &height);
        App.Store.SetInt(WidthKey, width);
        App.Store.SetInt(HeightKey, height);
    }

    private bool HasFlag(Flags flags) => (SDL_GetWindowFlags(_window) & flags) != 0;

    private static InvalidOperationException CreateError(string message) => new($"{message}: {SDL_GetError()}");
}
