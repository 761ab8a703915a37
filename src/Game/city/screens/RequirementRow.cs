namespace UIPrefab;

/// <summary>
/// A row for a requirement. If it isn't met, a button takes the player to whatever is missing. A job that has to finish first is
/// shown with a countdown.
/// </summary>
public partial class UI_UpgradeRequirementItem
{
    /// <summary>Height of the panel's buttons below these rows.</summary>
    private const float Buttons = 144;

    private readonly SecondHand _countdown = new();

    /// <summary>Fills a list with these rows.</summary>
    internal static void ShowAll(List rows, IEnumerable<Requirement> needs, Action<Requirement> jump)
    {
        Requirement[] all = [.. needs];
        rows.SetRowRenderer<UI_UpgradeRequirementItem>((index, row) => row.Show(all[index], jump));
        rows.ItemCount = all.Length;
    }

    /// <summary>
    /// Returns the action of a locked button, or null if all requirements are met. It takes the player to whatever is missing,
    /// and shows a message if the reason isn't obvious.
    /// </summary>
    internal static Action? ToMissing(List<Requirement> needs, Action<Requirement> jump) =>
        needs.Find(need => !need.IsMet) is not { } missing ? null : () =>
        {
            // Offer items instead of diamonds, because the player didn't tap a button with a price.
            if (missing.Job is { IsFree: false } job)
                PlayerContext.Instance.cityModel.OnClickSpeedupByItem(job.Location, job.Kind);
            else jump(missing);
            if (missing.Kind is EMRequirementType.BuildingLevel or EMRequirementType.TechLevel)
                TipsUtil.OpenTips(Localize(Texts.CityLacks, missing.Name, missing.Amount));
            // The player sees another building now, so explain why.
            else if (missing.Job is { Name: "" } work && (!work.IsFree || work.Kind == EMPropSpeedupType.Removing))
                TipsUtil.OpenTips(Texts.BuildersBusy);
        };

    /// <summary>Adjusts the height of the panel around these rows. Its lower edge stays in place.</summary>
    internal static void MakeRoom(List rows)
    {
        rows.ResizeToFit();
        Node panel = rows.Parent!;
        float bottom = panel.Y + panel.Height;
        panel.Height = rows.Y + rows.Height + Buttons;
        panel.Y = bottom - panel.Height;
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        _countdown.Show(m_Requirement);
    }

    private void Show(Requirement need, Action<Requirement> jump)
    {
        _countdown.Follow(need.Job);
        m_Icon.Icon = need.Icon;
        m_Name.Text = need.Name;
        m_Requirement.PlainText = need.Amount;
        m_Name.Color = m_Requirement.Color = need.IsMet ? ComDef.RequirementWhiteColor : ComDef.RequirementRedColor;
        m_Yes.Visible = need.IsMet;
        m_No.Visible = !need.IsMet;
        m_Speedup.Visible = need.Job != null;
        m_JumpTo.Visible = need is { IsMet: false, Job: null };
        m_Speedup.Clicked.Set(() => jump(need));
        m_JumpTo.Clicked.Set(() => jump(need));
    }
}
