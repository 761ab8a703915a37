namespace VelkGame.UI;

// Keeps the cameras of scenes, so that screens can point at something in a scene.
public sealed partial class UIManager
{
    private readonly Dictionary<string, SceneCamera> _cameras = [];

    /// <returns>Whether the camera was registered. False if the key is already in use.</returns>
    public bool RegisterCamera(string key, SceneCamera camera)
    {
        if (_cameras.TryAdd(key, camera)) return true;
        Debug.LogError("RegisterCamera 键值重复 " + key);
        return false;
    }

    public void UnRegisterCamera(string key) => _cameras.Remove(key);

    public SceneCamera? GetCameraByKey(string key) => _cameras.GetValueOrDefault(key);
}
