using System.Numerics;

namespace MainUI;

/// <summary>The icon of a collected resource on its way to the resource bar.</summary>
public partial class UI_MainUIResources
{
    private const double FlightSeconds = 1;

    /// <summary>Moves the icon between two points on the canvas.</summary>
    /// <param name="recycle">Called with this icon when it has arrived.</param>
    public void StartAnim(string url, Vector2 from, Vector2 to, Action<UI_MainUIResources> recycle)
    {
        m_ResIcon.Url = url;
        (float fromX, float fromY) = Parent!.GlobalToLocal(from.X, from.Y);
        (float toX, float toY) = Parent.GlobalToLocal(to.X, to.Y);
        SetPosition(fromX - Width / 2, fromY - Height / 2);
        this.MoveTo(toX - Width / 2, toY - Height / 2, FlightSeconds).Ease(Ease.InCubic).OnComplete(() => recycle(this));
    }
}
