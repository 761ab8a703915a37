namespace UIPrefab;

/// <summary>A badge that shows the progress of the background download. A tap explains it, and it can be dragged.</summary>
public partial class UI_UIDowningBg
{
    private const int BadgeOrder = 50;

    private static UI_UIDowningBg? _instance;

    private float _touchStartX, _touchStartY, _badgeStartX, _badgeStartY;

    /// <summary>Shows the badge with a progress from 0 to 1.</summary>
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
        SetPosition(16, 620);
        TouchBegan.Add(e =>
        {
            (_touchStartX, _touchStartY) = (e.X, e.Y);
            (_badgeStartX, _badgeStartY) = (X, Y);
        });
        TouchMoved.Add(e => SetPosition(
            Math.Clamp(_badgeStartX + e.X - _touchStartX, 0, App.CanvasWidth - Width),
            Math.Clamp(_badgeStartY + e.Y - _touchStartY, 0, App.CanvasHeight - Height)));
        Clicked.Add(e =>
        {
            if (!e.Target.IsInside(m_tipsobj)) m_tipsobj.Visible = !m_tipsobj.Visible;
        });
        m_closebtn.Clicked.Add(() => m_tipsobj.Visible = false);
    }

    private static UI_UIDowningBg GetInstance()
    {
        if (_instance is { Disposed: false }) return _instance;

        _instance = CreateInstance();
        App.Current.Root.Add(_instance);
        return _instance;
    }
}
