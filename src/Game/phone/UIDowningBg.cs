namespace UIPrefab;

/// <summary>
/// A badge that shows the progress of the background download. Tapping it opens an explanation, and it can be dragged.
/// </summary>
public partial class UI_UIDowningBg
{
    private const int BadgeOrder = 50;

    private static UI_UIDowningBg? _instance;

    private float _touchStartX, _touchStartY, _badgeStartX, _badgeStartY;

    /// <summary>Shows the download badge.</summary>
    public static void SettingInfos(float progress, string speed)
    {
        UI_UIDowningBg badge = GetInstance();
        badge.m_progresstxt.Text = ((int)(progress * 100)).ToString();
        badge.m_progressimage.Fill = progress;
        badge.m_speedtxt.Text = speed;
        badge.Visible = true;
    }

    public static void SetHidorSHow(bool show)
    {
        if (show)
            GetInstance().Visible = true;
        else if (_instance != null)
            _instance.Visible = false;
    }

    protected override void OnBuilt()
    {
        SortingOrder = BadgeOrder;
        SetPosition(x: 16, y: 620);
        TouchBegan.Add(StartDrag);
        TouchMoved.Add(Drag);
        Clicked.Add(e =>
        {
            // Tapping the badge opens or closes the explanation, but tapping the explanation itself does nothing.
            Node explanation = m_tipsobj;
            if (!e.Target.IsInside(explanation)) explanation.Visible = !explanation.Visible;
        });
        m_closebtn.Clicked.Add(() => m_tipsobj.Visible = false);
    }

    private void StartDrag(PointerEvent touch)
    {
        (_touchStartX, _touchStartY) = (touch.X, touch.Y);
        (_badgeStartX, _badgeStartY) = (X, Y);
    }

    private void Drag(PointerEvent touch)
    {
        float x = _badgeStartX + touch.X - _touchStartX;
        float y = _badgeStartY + touch.Y - _touchStartY;
        SetPosition(Math.Clamp(x, 0, App.CanvasWidth - Width), Math.Clamp(y, 0, App.CanvasHeight - Height));
    }

    private static UI_UIDowningBg GetInstance()
    {
        if (_instance is { Disposed: false }) return _instance;

        _instance = CreateInstance();
        App.Current.Root.Add(_instance);
        return _instance;
    }
}
