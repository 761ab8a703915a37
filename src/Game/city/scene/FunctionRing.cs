namespace VelkGame;

/// <summary>The buttons around a tapped building.</summary>
public sealed class FunctionRing : Node
{
    private const float FadeSeconds = 0.3f, Radius = 165, Step = 42;

    private readonly BuildingItem _item;

    public FunctionRing(BuildingItem item, List<FunctionBtnData> buttons, Action<EMFunctionBtnType, BuildingData> callback)
    {
        Name = "FunctionRing";
        _item = item;
        for (int i = 0; i < buttons.Count; i++)
        {
            float angle = Step * (i - (buttons.Count - 1) / 2f) * MathF.PI / 180;
            var button = new FunctionButtonItem(buttons[i].m_Type, item.m_Data, callback);
            button.SetPosition(Radius * MathF.Sin(angle), Radius * MathF.Cos(angle));
            Add(button);
        }
        Alpha = 0;
        this.FadeTo(1, FadeSeconds);
        SetScale(0.8f, 0.8f);
        this.ScaleTo(1, FadeSeconds).Ease(Ease.OutBack);
        Follow();
    }

    public void Close()
    {
        Touchable = false;
        this.FadeTo(0, FadeSeconds).OnComplete(Dispose);
    }

    protected override void OnUpdate(float seconds) => Follow();

    private void Follow() => SetPosition(0, _item.Area.FrontEdge * 0.4f);
}
