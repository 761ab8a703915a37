/*
 * Connects attribute text, typed values and nodes. ParseSetting and GetCurrentSetting both wrap a
 * value in a Value, whose ApplyTo passes it to the property's setter. CreateTrack returns a
 * KeyTrack, which finds the keys around a time, mixes their values and calls the same setter.
 */
using System.Globalization;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>A property of a node that layouts can set, controllers can change and transitions can animate.</summary>
internal abstract class Property(string name)
{
    public string Name => name;

    public abstract Setting ParseSetting(string text);

    /// <summary>Returns a setting that restores the node's current value.</summary>
    public abstract Setting GetCurrentSetting(Node node);

    public abstract Transition.Track CreateTrack(Node node, List<LayoutTransition.Keyframe> keys);
}

/// <summary>A value for a property, which can be applied to any number of nodes.</summary>
internal abstract class Setting(Property property)
{
    public Property Property => property;

    public abstract void ApplyTo(Node node);
}

/// <param name="mix">Interpolates between two values. If null, the value changes abruptly.</param>
internal sealed class Property<T>(string name, Func<string, T> parse, Func<Node, T> get, Action<Node, T> set,
    Func<T, T, float, T>? mix = null) : Property(name)
{
    /// <summary>
    /// Each call returns a new object, and PageRules compares settings by reference, so equal
    /// values still count as different settings.
    /// </summary>
    public override Setting ParseSetting(string text) => new Value(this, parse(text));

    public override Setting GetCurrentSetting(Node node) => new Value(this, get(node));

    public override Transition.Track CreateTrack(Node node, List<LayoutTransition.Keyframe> keys) =>
        new KeyTrack(this, node, keys);

    private void Set(Node node, T value) => set(node, value);

    private T Interpolate(T from, T to, float progress)
    {
        // Returns the exact end value, so an ease that goes above 1 can't overshoot it.
        if (progress >= 1) return to;
        return mix == null ? from : mix(from, to, progress);
    }

    private sealed class Value(Property<T> property, T content) : Setting(property)
    {
        public T Content => content;

        public override void ApplyTo(Node node) => property.Set(node, content);
    }

    /// <summary>
    /// Needs at least one key, in ascending order of time, with settings made by a Property of the
    /// same T, because GetValue casts them.
    /// </summary>
    private sealed class KeyTrack(Property<T> property, Node node, List<LayoutTransition.Keyframe> keys) : Transition.Track
    {
        public override void ShowAt(double time)
        {
            // Finds the first key after the time. If several keys share a time, the last of them
            // wins.
            int next = 0;
            while (next < keys.Count && keys[next].Time <= time) next++;

            bool isBetweenKeys = next > 0 && next < keys.Count;
            if (!isBetweenKeys)
            {
                // Holds the first value before the first key, and the last value from the last key
                // on.
                property.Set(node, GetValue(Math.Max(next - 1, 0)));
                return;
            }

            LayoutTransition.Keyframe from = keys[next - 1], to = keys[next];
            // The search ensures that from.Time <= time < to.Time, so the divisor is above 0. With
            // keys at 1 and 3, time 1.5 gives 0.25.
            float progress = (float)((time - from.Time) / (to.Time - from.Time));
            T value = property.Interpolate(GetValue(next - 1), GetValue(next), to.Ease.GetProgress(progress));
            property.Set(node, value);
        }

        private T GetValue(int key) => ((Value)keys[key].Setting).Content;
    }
}

/// <summary>Parses attribute values in layouts.</summary>
internal static class AttributeParser
{
    /// <summary>
    /// The invariant culture reads a comma as a thousands separator, so "1,5" is 15.
    /// </summary>
    public static float ParseNumber(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    public static (float Width, float Height) ParseSize(string text)
    {
        int blank = text.IndexOf(' ');
        return (ParseNumber(text[..blank]), ParseNumber(text[(blank + 1)..]));
    }

    public static bool ParseFlag(string text) => bool.Parse(text);

    /// <summary>Parses "#RRGGBB" or "#RRGGBBAA".</summary>
    public static SKColor ParseColor(string text)
    {
        ReadOnlySpan<char> digits = text.AsSpan().TrimStart('#');
        uint value = uint.Parse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture);
        // SKColor expects alpha in the top byte: 0x11223380 becomes 0x80112233.
        return digits.Length == 8 ? new SKColor((value >> 8) | (value << 24)) : new SKColor(value | 0xFF000000);
    }

    /// <summary>Parses an enum value such as "in-out-quad".</summary>
    public static T ParseEnum<T>(string text) where T : struct, Enum => Enum.Parse<T>(text.Replace("-", ""), ignoreCase: true);

    /// <summary>
    /// Blanks only separate entries if there's no comma: "big red, blue" gives "big red" and
    /// "blue".
    /// </summary>
    public static string[] ParseList(string text) =>
        text.Split(text.Contains(',') ? ',' : ' ', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
}
