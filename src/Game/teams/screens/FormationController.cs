namespace VelkGame;

/// <summary>The way to the team screen, for all who send the player there.</summary>
public static class FormationController
{
    public static void Open() => UIManager.Instance.Open(ComDef.FormationUITask, push: true);

    /// <summary>What the open screen shows; null while it was never open.</summary>
    public static UIPrefab.UI_FormationView? GetView() =>
        (UIManager.Instance.GetTaskBaseByName(ComDef.FormationUITask) as FormationUITask)?.View;
}
