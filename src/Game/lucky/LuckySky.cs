using System.Globalization;
using System.Numerics;
using UIPrefab;

namespace VelkGame;

/// <summary>
/// The starry sky above the water. The player drags to look around, and constellations light up near the center of the view.
/// </summary>
internal sealed class LuckySky
{
    private const float PixelsPerDegree = 11, DegreesPerPixel = 0.09f, MostPitch = 80, Reach = 30;

    /// <summary>Fraction of the remaining distance that the view turns per second.</summary>
    private const float Speed = 4;

    private readonly List<(UI_LuckyConstellation Node, Vector2 Focus)> _stars = [];
    private readonly Group _place;
    private Vector2 _view, _target, _pressed;
    private int _finger;

    public LuckySky(Group place)
    {
        _place = place;
        foreach (LuckyDrawConstellationConfig row in ConfigDataMgr.Instance.LuckyDrawConstellationConfigs.Value?.Values ?? [])
        {
            var node = UI_LuckyConstellation.CreateInstance();
            node.m_icon.Icon = PathUtil.GetCommonIconURL(row.Icon);
            node.m_text.Text = row.Name;
            place.Add(node);
            string[] focus = row.Focus.Split(';');
            _stars.Add((node, new(Number(focus, 1), Pitch(Number(focus, 0)))));
        }
        place.TouchBegan.Add(Follow);
        place.TouchMoved.Add(touch =>
        {
            // Ignore touches with several fingers, and the jump from one finger to another.
            if (touch.Finger == _finger && App.Current.Input.Pointers.Count(pointer => pointer.Down) == 1)
            {
                Vector2 moved = (new Vector2(touch.X, touch.Y) - _pressed) * DegreesPerPixel;
                _target = new(_target.X - moved.X, Pitch(_target.Y + moved.Y));
            }
            Follow(touch);
        });
    }

    /// <summary>The constellation closest to the center of the view.</summary>
    public UI_LuckyConstellation Nearest => _stars.MaxBy(star => star.Node.Alpha).Node;

    /// <summary>Horizontal direction of the view, in degrees.</summary>
    public float Yaw => _view.X;

    /// <summary>Turns to a random constellation without an animation.</summary>
    public void FaceAny()
    {
        _view = _target = _stars[Random.Shared.Next(_stars.Count)].Focus;
        Turn(0);
    }

    public void Turn(float seconds)
    {
        _view = Vector2.Lerp(_view, _target, Math.Min(seconds * Speed, 1));
        foreach ((UI_LuckyConstellation node, Vector2 focus) in _stars)
        {
            Vector2 away = new(MathF.IEEERemainder(focus.X - _view.X, 360), _view.Y - focus.Y);
            node.SetPosition(
                _place.Width / 2 - node.Width / 2 + away.X * PixelsPerDegree,
                _place.Height / 2 - node.Height / 2 + away.Y * PixelsPerDegree);
            node.Alpha = Math.Clamp((Reach - away.Length()) / Reach, 0, 1);
            node.Visible = node.Alpha > 0;
        }
    }

    private void Follow(PointerEvent touch) => (_finger, _pressed) = (touch.Finger, new(touch.X, touch.Y));

    /// <summary>Clamps a vertical angle, in degrees. The tables can contain angles of up to 360.</summary>
    private static float Pitch(float angle) => Math.Clamp(angle > 180 ? 360 - angle : angle, -MostPitch, MostPitch);

    private static float Number(string[] parts, int index) =>
        float.TryParse(parts.ElementAtOrDefault(index), CultureInfo.InvariantCulture, out float number) ? number : 0;
}
