using System.Globalization;
using System.Numerics;
using UIPrefab;

namespace VelkGame;

/// <summary>
/// The starry sky in the background of the lucky draw. Players can drag to look around. Constellations light up near the center
/// of the view.
/// </summary>
internal sealed class LuckySky
{
    private const float PixelsPerDegree = 11, DegreesPerPixel = 0.09f, MaxPitch = 80, VisibleRadius = 30;

    /// <summary>
    /// How fast the view turns. It slows down near its target: with 10 degrees left, it turns at 40 degrees per second.
    /// </summary>
    private const float TurnSpeed = 4;

    private readonly List<(UI_LuckyConstellation Node, Vector2 Focus)> _constellations = [];
    private readonly Group _parent;
    private Vector2 _view, _target, _touchPosition;
    private int _finger;

    public LuckySky(Group parent)
    {
        _parent = parent;
        foreach (LuckyDrawConstellationConfig row in ConfigDataMgr.Instance.LuckyDrawConstellationConfigs.Value?.Values ?? [])
            AddConstellation(row);
        parent.TouchBegan.Add(RememberTouch);
        parent.TouchMoved.Add(OnTouchMoved);
    }

    /// <summary>The constellation closest to the center of the view.</summary>
    public UI_LuckyConstellation NearestConstellation => _constellations.MaxBy(star => star.Node.Alpha).Node;

    /// <summary>Horizontal direction of the view, in degrees.</summary>
    public float Yaw => _view.X;

    /// <summary>Turns to a random constellation without an animation.</summary>
    public void FaceRandomConstellation()
    {
        _target = _constellations[Random.Shared.Next(_constellations.Count)].Focus;
        _view = _target;
        UpdateView(seconds: 0);
    }

    /// <summary>Turns the view toward its target and moves the constellations accordingly.</summary>
    /// <param name="seconds">Time since the last update.</param>
    public void UpdateView(float seconds)
    {
        float turnedFraction = Math.Min(seconds * TurnSpeed, 1);
        _view = Vector2.Lerp(_view, _target, turnedFraction);

        foreach ((UI_LuckyConstellation node, Vector2 focus) in _constellations)
        {
            // Measure the angle in the shorter direction, so that it's never more than 180 degrees.
            float yawOffset = MathF.IEEERemainder(focus.X - _view.X, 360);
            float pitchOffset = _view.Y - focus.Y;
            node.SetPosition(
                _parent.Width / 2 - node.Width / 2 + yawOffset * PixelsPerDegree,
                _parent.Height / 2 - node.Height / 2 + pitchOffset * PixelsPerDegree);

            float distance = new Vector2(yawOffset, pitchOffset).Length();
            node.Alpha = Math.Clamp((VisibleRadius - distance) / VisibleRadius, 0, 1);
            node.Visible = node.Alpha > 0;
        }
    }

    private void AddConstellation(LuckyDrawConstellationConfig row)
    {
        var node = UI_LuckyConstellation.CreateInstance();
        node.m_icon.Icon = PathUtil.GetCommonIconURL(row.Icon);
        node.m_text.Text = row.Name;
        _parent.Add(node);

        string[] pitchAndYaw = row.Focus.Split(';');
        float pitch = ClampPitch(ParseAngle(pitchAndYaw, index: 0));
        float yaw = ParseAngle(pitchAndYaw, index: 1);
        _constellations.Add((node, new Vector2(yaw, pitch)));
    }

    private void OnTouchMoved(PointerEvent touch)
    {
        // Don't turn while several fingers touch the screen, or when the touch jumps from one finger to another.
        bool isSingleTouch = App.Current.Input.Pointers.Count(pointer => pointer.Down) == 1;
        if (touch.Finger == _finger && isSingleTouch)
        {
            Vector2 moved = (new Vector2(touch.X, touch.Y) - _touchPosition) * DegreesPerPixel;
            _target = new(_target.X - moved.X, ClampPitch(_target.Y + moved.Y));
        }
        RememberTouch(touch);
    }

    private void RememberTouch(PointerEvent touch)
    {
        _finger = touch.Finger;
        _touchPosition = new(touch.X, touch.Y);
    }

    /// <summary>
    /// Limits a vertical angle, so that the view never points straight up or down. Angles above 180 degrees are converted: 350
    /// means the same as 10.
    /// </summary>
    private static float ClampPitch(float angle)
    {
        float pitch = angle > 180 ? 360 - angle : angle;
        return Math.Clamp(pitch, -MaxPitch, MaxPitch);
    }

    /// <summary>Parses one of the two angles of a constellation. Returns 0 if the angle is missing.</summary>
    private static float ParseAngle(string[] angles, int index) =>
        float.TryParse(angles.ElementAtOrDefault(index), CultureInfo.InvariantCulture, out float angle) ? angle : 0;
}
