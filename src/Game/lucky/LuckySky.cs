using System.Globalization;
using System.Numerics;
using UIPrefab;

namespace VelkGame;

/// <summary>
/// The starry sky above the water. The player drags to look around, and constellations light up near the center of the view.
/// </summary>
internal sealed class LuckySky
{
    private const float PixelsPerDegree = 11, DegreesPerPixel = 0.09f, MaxPitch = 80, VisibleRadius = 30;

    /// <summary>Fraction of the remaining distance that the view turns per second.</summary>
    private const float TurnSpeed = 4;

    private readonly List<(UI_LuckyConstellation Node, Vector2 Focus)> _constellations = [];
    private readonly Group _parent;
    private Vector2 _view, _target, _touchPosition;
    private int _finger;

    public LuckySky(Group parent)
    {
        _parent = parent;
        foreach (LuckyDrawConstellationConfig row in ConfigDataMgr.Instance.LuckyDrawConstellationConfigs.Value?.Values ?? [])
        {
            var node = UI_LuckyConstellation.CreateInstance();
            node.m_icon.Icon = PathUtil.GetCommonIconURL(row.Icon);
            node.m_text.Text = row.Name;
            parent.Add(node);
            string[] focus = row.Focus.Split(';');
            _constellations.Add((node, new(ParseAngle(focus, 1), ClampPitch(ParseAngle(focus, 0)))));
        }
        parent.TouchBegan.Add(RememberTouch);
        parent.TouchMoved.Add(touch =>
        {
            // Ignore touches with several fingers, and the jump from one finger to another.
            if (touch.Finger == _finger && App.Current.Input.Pointers.Count(pointer => pointer.Down) == 1)
            {
                Vector2 moved = (new Vector2(touch.X, touch.Y) - _touchPosition) * DegreesPerPixel;
                _target = new(_target.X - moved.X, ClampPitch(_target.Y + moved.Y));
            }
            RememberTouch(touch);
        });
    }

    /// <summary>The constellation closest to the center of the view.</summary>
    public UI_LuckyConstellation Nearest => _constellations.MaxBy(star => star.Node.Alpha).Node;

    /// <summary>Horizontal direction of the view, in degrees.</summary>
    public float Yaw => _view.X;

    /// <summary>Turns to a random constellation without an animation.</summary>
    public void FaceRandomConstellation()
    {
        _view = _target = _constellations[Random.Shared.Next(_constellations.Count)].Focus;
        UpdateView(0);
    }

    public void UpdateView(float seconds)
    {
        _view = Vector2.Lerp(_view, _target, Math.Min(seconds * TurnSpeed, 1));
        foreach ((UI_LuckyConstellation node, Vector2 focus) in _constellations)
        {
            Vector2 away = new(MathF.IEEERemainder(focus.X - _view.X, 360), _view.Y - focus.Y);
            node.SetPosition(
                _parent.Width / 2 - node.Width / 2 + away.X * PixelsPerDegree,
                _parent.Height / 2 - node.Height / 2 + away.Y * PixelsPerDegree);
            node.Alpha = Math.Clamp((VisibleRadius - away.Length()) / VisibleRadius, 0, 1);
            node.Visible = node.Alpha > 0;
        }
    }

    private void RememberTouch(PointerEvent touch) => (_finger, _touchPosition) = (touch.Finger, new(touch.X, touch.Y));

    /// <summary>Clamps a vertical angle, in degrees. The tables can contain angles of up to 360.</summary>
    private static float ClampPitch(float angle) => Math.Clamp(angle > 180 ? 360 - angle : angle, -MaxPitch, MaxPitch);

    private static float ParseAngle(string[] parts, int index) =>
        float.TryParse(parts.ElementAtOrDefault(index), CultureInfo.InvariantCulture, out float number) ? number : 0;
}
