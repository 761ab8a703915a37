namespace VelkGame;

/// <summary>Opens the team screen.</summary>
public static class FormationController
{
    public static void Open() => Open(0);

    /// <summary>Opens the team screen.</summary>
    /// <param name="team">Number of the team to show; 0 for the team that the player fights with.</param>
    /// <param name="forDefense">
    /// Whether the player is choosing a defense team. If so, saving doesn't change which team fights.
    /// </param>
    public static void Open(int team, bool forDefense = false) =>
        UIManager.Instance.Open(ComDef.FormationUITask, push: true, ("Team", team), ("Defends", forDefense));

    /// <summary>Returns the content of the team screen, or null if the screen hasn't been opened yet.</summary>
    public static UIPrefab.UI_FormationView? GetView() =>
        (UIManager.Instance.GetTaskBaseByName(ComDef.FormationUITask) as FormationUITask)?.View;
}
