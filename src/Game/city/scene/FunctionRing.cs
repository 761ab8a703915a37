namespace VelkGame;

/// <summary>The ring of buttons around a tapped building or plot.</summary>
public sealed class FunctionRing : Node
{
    private const float FadeSeconds = 0.3f, Radius = 165, DegreesBetweenButtons = 46, VerticalCurve = 0.6f;

    private readonly AreaItem _plot;

    public FunctionRing(AreaItem plot, IReadOnlyList<RingButton> buttons)
    {
        Name = "FunctionRing";
        _plot = plot;

        float centerIndex = (buttons.Count - 1) / 2f;
        for (int i = 0; i < buttons.Count; i++)
        {
            float angle = DegreesBetweenButtons * (i - centerIndex) * MathF.PI / 180;
            float x = Radius * MathF.Sin(angle);
            float y = Radius * (1 - VerticalCurve * (1 - MathF.Cos(angle)));
            buttons[i].SetPosition(x, y);
            Add(buttons[i]);
        }

        Alpha = 0;
        this.FadeTo(1, FadeSeconds);
        SetScale(0.8f, 0.8f);
        this.ScaleTo(1, FadeSeconds).Ease(Ease.OutBack);
        UpdatePosition();
    }

    /// <summary>Returns whether the ring shows exactly these functions.</summary>
    public bool HasFunctions(List<FunctionBtnData> functions) =>
        functions.Select(function => function.m_Type.ToString()).SequenceEqual(Children.Select(button => button.Name));

    public void Close()
    {
        // Remove the name, so that a search for the ring doesn't find this one while it fades out.
        Name = "";
        Touchable = false;
        this.FadeTo(0, FadeSeconds).OnComplete(Dispose);
    }

    protected override void OnUpdate(float seconds) => UpdatePosition();

    // Keep the ring below the building's name and countdown, regardless of the camera's height.
    private void UpdatePosition() => SetPosition(0, _plot.FrontEdge - 14);
}
