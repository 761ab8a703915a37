namespace UIPrefab;

/// <summary>One thing that a step takes. What is missing offers the way there; what has to end first counts down.</summary>
public partial class UI_UpgradeRequirementItem
{
    /// <summary>The room below these rows, for the buttons of their panel.</summary>
    private const float Buttons = 144;

    private readonly SecondHand _countdown = new();

    /// <summary>Fills a list of these rows.</summary>
    internal static void ShowAll(List rows, IEnumerable<Requirement> needs, Action<Requirement> jump)
    {
        Requirement[] all = [.. needs];
        rows.SetRowRenderer<UI_UpgradeRequirementItem>((index, row) => row.Show(all[index], jump));
        rows.ItemCount = all.Length;
    }

    /// <summary>What a button does while something is missing: it leads there, and says so where one can't see it.</summary>
    internal static Action? ToMissing(List<Requirement> needs, Action<Requirement> jump) =>
        needs.Find(need => !need.IsMet) is not { } missing ? null : () =>
        {
            // Who taps a locked button has no diamonds in mind.
            if (missing.Job is { IsFree: false } job)
                PlayerContext.Instance.cityModel.OnClickSpeedupByItem(job.Location, job.Kind);
            else jump(missing);
            if (missing.Kind is EMRequirementType.BuildingLevel or EMRequirementType.TechLevel)
                TipsUtil.OpenTips(Localize(Texts.CityLacks, missing.Name, missing.Amount));
            // The work that can be ended there isn't that of the button.
            else if (missing.Job is { Name: "" } work && (!work.IsFree || work.Kind == EMPropSpeedupType.Removing))
                TipsUtil.OpenTips(Texts.BuildersBusy);
        };

    /// <summary>Makes the panel around a list of these rows just high enough for them; its lower edge stays.</summary>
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
