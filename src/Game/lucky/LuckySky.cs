using System.Globalization;
using System.Numerics;
using UIPrefab;

namespace VelkGame;

/// <summary>The stars over the water. The player turns the sky with a drag; a constellation shines when he looks at it.</summary>
internal sealed class LuckySky
{
    private const float PixelsPerDegree = 11, DegreesPerPixel = 0.09f, MostPitch = 80, Reach = 30;

    /// <summary>How much of the way to where the player looks the sky turns in a second.</summary>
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
            // Two fingers turn nothing, and neither does the way from one to the other.
            if (touch.Finger == _finger && App.Current.Input.Pointers.Count(pointer => pointer.Down) == 1)
            {
                Vector2 moved = (new Vector2(touch.X, touch.Y) - _pressed) * DegreesPerPixel;
                _target = new(_target.X - moved.X, Pitch(_target.Y + moved.Y));
            }
            Follow(touch);
        });
    }

    /// <summary>The constellation that the player looks at.</summary>
    public UI_LuckyConstellation Nearest => _stars.MaxBy(star => star.Node.Alpha).Node;

    /// <summary>How far the player has turned, in degrees.</summary>
    public float Yaw => _view.X;

    /// <summary>Looks at one of the constellations at once.</summary>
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

    /// <summary>How far up or down one can look. A row may write it as a turn of more than half a circle.</summary>
    private static float Pitch(float angle) => Math.Clamp(angle > 180 ? 360 - angle : angle, -MostPitch, MostPitch);

    private static float Number(string[] parts, int index) =>
        float.TryParse(parts.ElementAtOrDefault(index), CultureInfo.InvariantCulture, out float number) ? number : 0;
}
