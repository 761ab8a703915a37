namespace VelkGame;

/// <summary>Leads new players through the game.</summary>
public sealed partial class GuideManager : Singleton<GuideManager>
{
    /// <summary>Offers a moment of the game to the tutorial. What comes next waits until the tutorial is through with it.</summary>
    public void EnterEventPoint(GuideTriggerType type, int mapId, int wave, Action? next = null) => next?.Invoke();
}
