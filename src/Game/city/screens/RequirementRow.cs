namespace UIPrefab;

/// <summary>
/// Shows a requirement in a list. If it isn't met, a button takes the player to whatever is missing. If a job has to finish
/// first, the row shows its countdown.
/// </summary>
public partial class UI_UpgradeRequirementItem
{
    /// <summary>Height of the area below the list, which contains the panel's buttons.</summary>
    private const float ButtonsHeight = 144;

    private readonly JobCountdown _countdown = new();

    /// <summary>Fills a list with one row per requirement.</summary>
    internal static void ShowAll(List rows, IEnumerable<Requirement> requirements, Action<Requirement> goToRequirement)
    {
        Requirement[] all = [.. requirements];
        rows.SetRowRenderer<UI_UpgradeRequirementItem>((index, row) => row.Show(all[index], goToRequirement));
        rows.ItemCount = all.Length;
    }

    /// <summary>
    /// Returns what happens when the player taps a locked button, or null if all requirements are met. The action takes the
    /// player to whatever is missing, and shows a message if the reason isn't obvious.
    /// </summary>
    internal static Action? GetLockedAction(List<Requirement> requirements, Action<Requirement> goToRequirement)
    {
        Requirement? missing = requirements.Find(requirement => !requirement.IsMet);
        return missing == null ? null : () => OnLockedButtonClick(missing, goToRequirement);
    }

    /// <summary>
    /// Adjusts the height of the panel that contains the list of requirements. The panel's lower edge stays in place.
    /// </summary>
    internal static void ResizePanel(List rows)
    {
        rows.ResizeToFit();
        Node panel = rows.Parent!;
        float bottom = panel.Y + panel.Height;
        panel.Height = rows.Y + rows.Height + ButtonsHeight;
        panel.Y = bottom - panel.Height;
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        _countdown.Update(m_Requirement);
    }

    private static void OnLockedButtonClick(Requirement missing, Action<Requirement> goToRequirement)
    {
        // If another job has to finish first, show items that speed it up.
        if (missing.Job is { IsFree: false } job)
            PlayerContext.Instance.cityModel.OnClickSpeedupByItem(job.Location, job.Kind);
        else
            goToRequirement(missing);

        ExplainMissing(missing);
    }

    /// <summary>
    /// Tells the player what's missing. Otherwise, they may not understand why they now see a different building.
    /// </summary>
    private static void ExplainMissing(Requirement missing)
    {
        if (missing.Kind is EMRequirementType.BuildingLevel or EMRequirementType.TechLevel)
        {
            TipsUtil.OpenTips(Localize(Texts.CityLacks, missing.Name, missing.Amount));
        }
        else if (missing.Job is { NeedsBuilder: true } construction)
        {
            // Except for removals, the tap has already finished a job that was free to finish, so a builder is available.
            bool isBuilderAvailable = construction.IsFree && construction.Kind != EMPropSpeedupType.Removing;
            if (!isBuilderAvailable)
                TipsUtil.OpenTips(Texts.BuildersBusy);
        }
    }

    private void Show(Requirement requirement, Action<Requirement> goToRequirement)
    {
        _countdown.SetJob(requirement.Job);
        m_Icon.Icon = requirement.Icon;
        m_Name.Text = requirement.Name;
        m_Requirement.PlainText = requirement.Amount;
        m_Name.Color = m_Requirement.Color = requirement.IsMet ? ComDef.RequirementWhiteColor : ComDef.RequirementRedColor;

        m_Yes.Visible = requirement.IsMet;
        m_No.Visible = !requirement.IsMet;
        m_Speedup.Visible = requirement.Job != null;
        m_JumpTo.Visible = !requirement.IsMet && requirement.Job == null;
        m_Speedup.Clicked.Set(() => goToRequirement(requirement));
        m_JumpTo.Clicked.Set(() => goToRequirement(requirement));
    }
}
