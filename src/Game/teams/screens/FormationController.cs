namespace VelkGame;

/// <summary>The way to the team screen, for all who send the player there.</summary>
public static class FormationController
{
    public static void Open() => Open(0);

    /// <summary>Opens the screen with a team that the player looks at; 0 is the one that goes into fights.</summary>
    /// <param name="defends">He chooses who defends: what he saves doesn't go into his fights for that.</param>
    public static void Open(int team, bool defends = false) =>
        UIManager.Instance.Open(ComDef.FormationUITask, push: true, ("Team", team), ("Defends", defends));

    /// <summary>What the open screen shows; null while it was never open.</summary>
    public static UIPrefab.UI_FormationView? GetView() =>
        (UIManager.Instance.GetTaskBaseByName(ComDef.FormationUITask) as FormationUITask)?.View;
}
