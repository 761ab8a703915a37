namespace VelkGame;

/// <summary>
/// Lets screens find the camera of a scene by a key. Add it to the scene; the key is free again when the scene ends.
/// </summary>
public sealed class RegCamera : Node
{
    public RegCamera(string keyName, SceneCamera camera)
    {
        UIManager screens = UIManager.Instance;
        if (screens.RegisterCamera(keyName, camera)) Scope.OnEnd(() => screens.UnRegisterCamera(keyName));
    }
}
