namespace VelkGame;

/// <summary>
/// Registers a scene's camera under a key, so that screens can find it. Add this node to the scene: the camera is unregistered
/// when the scene ends.
/// </summary>
public sealed class RegCamera : Node
{
    public RegCamera(string keyName, SceneCamera camera)
    {
        UIManager screens = UIManager.Instance;
        if (screens.RegisterCamera(keyName, camera)) Scope.OnEnd(() => screens.UnRegisterCamera(keyName));
    }
}
