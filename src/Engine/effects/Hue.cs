using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The colors of an effect, from light to dark, and the shape of its particles.</summary>
internal sealed record Hue(string Shape, SKColor Glow, SKColor Lit, SKColor Main, SKColor Deep)
{
    public static readonly Hue Red = new("fx-flame", new(0xFFFFE0B0), new(0xFFFF8F6B), new(0xFFE5484D), new(0xFFA3264F));
    public static readonly Hue Purple = new("fx-rune", new(0xFFF3E2FF), new(0xFFC79BFF), new(0xFF9B5DE5), new(0xFF5E2FA8));
    public static readonly Hue Green = new("fx-leaf", new(0xFFEBFFC2), new(0xFF93DA6C), new(0xFF46A758), new(0xFF1F6B57));
    public static readonly Hue Yellow = new("fx-sun", new(0xFFFFFBE0), new(0xFFFFE98A), new(0xFFF5C83B), new(0xFFC9761B));
    public static readonly Hue Blue = new("fx-drop", new(0xFFDDF6FF), new(0xFF7CC8FF), new(0xFF3E8BFF), new(0xFF2149B8));
    public static readonly Hue Gold = Yellow with { Shape = "fx-spark" };

    private static readonly Hue[] Elements = [Red, Purple, Green, Yellow, Blue];

    public SKColor[] AllColors => [Glow, Lit, Main, Deep];

    /// <summary>
    /// Returns the colors for the name of an effect. The name can contain a color or the symbol of an element, or end with a
    /// number from "_01" to "_05". Otherwise, the colors are gold.
    /// </summary>
    public static Hue FromName(string name)
    {
        switch (Outfit.FindElement(name))
        {
            case "red": return Red;
            case "purple": return Purple;
            case "green": return Green;
            case "yellow": return Yellow;
            case "blue": return Blue;
        }

        bool hasNumber = name is [.., '_', '0', >= '1' and <= '5'];
        return hasNumber ? Elements[name[^1] - '1'] : Gold;
    }
}
