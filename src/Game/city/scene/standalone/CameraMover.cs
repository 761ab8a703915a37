/*
 * Passes touch gestures to a RectCameraController, which does the actual moving, and stores the
 * camera's position so that the map can reopen at the same place. The constructor restores the
 * stored position. Gesture handlers are attached in OnShown and removed in OnHidden, and OnUpdate
 * advances the controller's glide. The position is stored when a glide ends, after a move that
 * keeps the depth, and when the node's scope ends.
 */
using System.Numerics;

namespace VelkGame;

/// <summary>Moves the camera of a flat map by touch, and saves its position.</summary>
public sealed class CameraMover : Node
{
    private readonly SceneCamera _camera;
    private Scope? _gestures;
    /// <summary>
    /// The saved position lives only in memory, apart from the stored one. Call SaveCameraPosition
    /// before ResoreCameraPosition, which otherwise moves to the zero vector.
    /// </summary>
    private Vector3 _savedPosition, _lastPosition;

    public CameraMover(CameraTouchInfo touchInfo, SceneCamera camera)
    {
        _camera = camera;
        controller = new RectCameraController(touchInfo, camera);
        // Sets the camera without clamping. The controller starts in the Anim state, so its first
        // Update brings the position within the borders.
        RestoreCameraPositionByPref(touchInfo);
        Scope.OnEnd(SaveCameraPositionPref);
    }

    public RectCameraController controller { get; }

    /// <summary>Whether the camera moved in the last frame.</summary>
    public bool CameraMoving { get; private set; }

    public void EnableTouchMove(bool isOn) => controller.enableTouchMove(isOn);

    /// <summary>Ignores touches while a window is open.</summary>
    public void OnWindowStatusChanged(bool anyWindowShowing)
    {
        if (anyWindowShowing)
            OnHidden();
        else
            OnShown();
    }

    public void SaveCameraPosition() => _savedPosition = _camera.Position;

    public void ResoreCameraPosition(bool anim) => moveCameraTo(_savedPosition, anim, null);

    public void moveCameraTo(Vector3 place, bool anim, Action? arrived)
    {
        // Set right away, so that callers see the movement before the next OnUpdate computes the
        // value again.
        CameraMoving = true;
        // Compare before moveTo changes the camera. A move from depth -11 to -9, for example,
        // isn't stored here.
        bool keepsDepth = place.Z == _camera.Position.Z;
        controller.moveTo(place, anim ? null : arrived);
        if (keepsDepth)
            SaveCameraPositionPref();
    }

    public void SaveCameraPositionPref()
    {
        KeyValueStore store = App.Current.Store;
        store.SetFloat(CommonDefine.StoreInnerCityCameraX, _camera.Position.X);
        store.SetFloat(CommonDefine.StoreInnerCityCameraY, _camera.Position.Y);
        store.SetFloat(CommonDefine.StoreInnerCityCameraZ, _camera.Position.Z);
    }

    protected override void OnShown()
    {
        // Remove the previous listeners, because OnWindowStatusChanged may call this method while the map is already visible.
        OnHidden();
        _gestures = new Scope();
        Gestures gestures = App.Current.Gestures;
        Listen(gestures.TouchStarted, controller.onTouchStart);
        Listen(gestures.TouchHeld, controller.onTouchDown);
        Listen(gestures.TouchEnded, controller.onTouchUp);
        Listen(gestures.Pinched, controller.Pinch);
        // Zooming with the mouse wheel raises PinchEnded, but not TouchEnded.
        Listen(gestures.PinchEnded, controller.onTouchUp);

        void Listen(Listeners<Gesture> gesture, Action<Gesture> handler)
        {
            gesture.Add(handler);
            _gestures.OnEnd(() => gesture.Remove(handler));
        }
    }

    protected override void OnHidden() => _gestures?.Dispose();

    protected override void OnUpdate(float seconds)
    {
        // Read the state before Update, which changes Anim to None in the frame where the glide
        // and spring-back end.
        bool wasGliding = controller.TouchState == NewTouchStatus.Anim;
        controller.Update();
        bool hasStopped = wasGliding && controller.TouchState == NewTouchStatus.None;
        if (hasStopped)
            SaveCameraPositionPref();

        // Comparing positions between updates also catches drags and pinches, which move the
        // camera from the gesture handlers.
        CameraMoving = _camera.Position != _lastPosition;
        _lastPosition = _camera.Position;
    }

    private void RestoreCameraPositionByPref(CameraTouchInfo touchInfo)
    {
        float x = ReadCoordinate(CommonDefine.StoreInnerCityCameraX);
        float y = ReadCoordinate(CommonDefine.StoreInnerCityCameraY);
        float z = ReadCoordinate(CommonDefine.StoreInnerCityCameraZ);
        // NaN marks a coordinate that isn't stored. If even one is missing, all three are replaced
        // by the default view.
        bool isMissing = float.IsNaN(x) || float.IsNaN(y) || float.IsNaN(z);
        float defaultDepth = touchInfo.cameraZ_Area[2];
        _camera.Position = isMissing ? new Vector3(0, 0, defaultDepth) : new Vector3(x, y, z);

        static float ReadCoordinate(string key) => App.Current.Store.GetFloat(key, float.NaN);
    }
}
