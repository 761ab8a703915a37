using System.Collections;
using System.Collections.Concurrent;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>
/// The running application. A host calls <see cref="RunFrame"/>, <see cref="Draw"/> and <see cref="EndFrame"/> for each frame.
/// </summary>
public sealed class App : IDisposable
{
    /// <summary>Size of the canvas. All coordinates are relative to it, regardless of the window's size.</summary>
    public const int CanvasWidth = 750, CanvasHeight = 1334;

    private static App? _current;

    private readonly ConcurrentQueue<Action> _posted = new();
    private readonly ListenerList<Action> _fixedUpdating = new(), _updating = new(), _lateUpdating = new();

    public App(AppHost host, Clock clock, ISoundDevice soundDevice)
    {
        _current = this;
        Host = host;
        Clock = clock;
        Routines = new Routines(clock);
        Tweens = new Tweens(clock);
        Store = new KeyValueStore(Path.Combine(host.DataFolder, "settings.json"));
        Assets = new Assets(host.ContentFolder);
        Sound = new SoundPlayer(Assets, soundDevice);
    }

    /// <summary>The application that's currently running a frame.</summary>
    public static App Current => _current ?? throw new InvalidOperationException("No app is running");

    /// <summary>Whether an application is running. Some code also works without one.</summary>
    public static bool IsRunning => _current != null;

    public AppHost Host { get; }
    public Clock Clock { get; }
    public Input Input { get; } = new();

    /// <summary>The player's gestures on scenes, which cameras and game boards react to.</summary>
    public Gestures Gestures { get; } = new();

    public Routines Routines { get; }
    public Tweens Tweens { get; }
    public SoundPlayer Sound { get; }
    public KeyValueStore Store { get; }
    public Assets Assets { get; }

    /// <summary>The root of the node tree.</summary>
    public Root Root { get; } = new();

    /// <summary>Raised in each fixed step, every 0.02 seconds of game time.</summary>
    public event Action FixedUpdating { add => _fixedUpdating.Add(value); remove => _fixedUpdating.Remove(value); }

    /// <summary>Raised once per frame, after the fixed steps. Used by screens, the network and timers.</summary>
    public event Action Updating { add => _updating.Add(value); remove => _updating.Remove(value); }

    /// <summary>Raised once per frame, after the routines and tweens have run. Used by countdowns.</summary>
    public event Action LateUpdating { add => _lateUpdating.Add(value); remove => _lateUpdating.Remove(value); }

    /// <summary>Runs an action on the main thread, after the next update. Can be called on any thread.</summary>
    public void Post(Action action) => _posted.Enqueue(action);

    /// <summary>Runs an action once, after a delay. Dispose the result to cancel it.</summary>
    /// <param name="unscaled">Whether to use real time instead of game time.</param>
    public IDisposable After(double seconds, Action action, Scope? owner = null, bool unscaled = false)
    {
        Tween wait = Tween.Wait(seconds).OnComplete(action).OwnedBy(owner);
        return unscaled ? wait.Unscaled() : wait;
    }

    /// <summary>Runs an action repeatedly, with a fixed number of seconds in between. Dispose the result to stop it.</summary>
    /// <param name="unscaled">Whether to use real time instead of game time.</param>
    public IDisposable Every(double seconds, Action action, Scope? owner = null, bool unscaled = false)
    {
        var wait = new WaitForSeconds(seconds, unscaled);
        return Routines.Start(Repeat(), owner);

        IEnumerator Repeat()
        {
            while (true)
            {
                yield return wait;
                Guard.Call(action, "A repeated action");
            }
        }
    }

    /// <summary>Runs everything in a frame except for drawing.</summary>
    /// <param name="elapsedSeconds">Real time since the last frame.</param>
    public void RunFrame(double elapsedSeconds)
    {
        _current = this;
        Clock.Advance(elapsedSeconds);
        Guard.Call(static app => app.Root.HandleInput(app.Input), this, "Handling input");
        Guard.Call(static app => app.Gestures.Update(app.Input, app.Root), this, "Handling gestures");
        while (Clock.TryTakeFixedStep()) Guard.CallAll(_fixedUpdating, "A fixed step");
        Guard.CallAll(_updating, "An update");
        RunPosted();
        Routines.Step(endOfFrame: false);
        Tweens.Step();
        Guard.Call(static app => app.Root.Step((float)app.Clock.Delta), this, "Updating the nodes");
        Guard.CallAll(_lateUpdating, "A late update");
        // Apply tweens that have just started. Otherwise, a node that's fading in would be fully visible for one frame.
        Tweens.Step();
        Sound.Update(elapsedSeconds);
        Store.UpdateAutosave(elapsedSeconds);
    }

    /// <summary>
    /// Draws the app in canvas units. The matrix of <paramref name="canvas"/> determines the size and position in the window.
    /// </summary>
    public void Draw(SKCanvas canvas) => Root.Draw(canvas);

    /// <summary>Ends the frame. Call this even if nothing was drawn.</summary>
    public void EndFrame()
    {
        Routines.Step(endOfFrame: true);
        Input.EndFrame();
    }

    public void Dispose()
    {
        Host.RaiseQuitting();
        Guard.Call(Root.Dispose, "Disposing the nodes");
        Store.Save();
        Sound.Dispose();
        if (_current == this) _current = null;
    }

    private void RunPosted()
    {
        // Only run the actions that are already in the queue. If they post new ones, those wait for the next frame.
        int count = _posted.Count;
        for (int i = 0; i < count; i++)
            if (_posted.TryDequeue(out Action? action)) Guard.Call(action, "A posted action");
    }
}
