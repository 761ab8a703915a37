using System.Text.RegularExpressions;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Parses transforms such as "translate(10 20) rotate(45)".</summary>
internal static partial class SvgTransform
{
    public static SKMatrix Parse(string text)
    {
        SKMatrix all = SKMatrix.Identity;
        foreach (Match step in Steps().Matches(text))
        {
            float[] n = SvgStyle.ParseNumbers(step.Groups[2].Value);
            all = all.PreConcat(step.Groups[1].Value switch
            {
                "translate" => SKMatrix.CreateTranslation(n[0], n.Length > 1 ? n[1] : 0),
                "scale" => SKMatrix.CreateScale(n[0], n.Length > 1 ? n[1] : n[0]),
                "rotate" when n.Length > 1 => SKMatrix.CreateRotationDegrees(n[0], n[1], n[2]),
                "rotate" => SKMatrix.CreateRotationDegrees(n[0]),
                "matrix" => new SKMatrix(n[0], n[2], n[4], n[1], n[3], n[5], 0, 0, 1),
                _ => SKMatrix.Identity
            });
        }
        return all;
    }

    [GeneratedRegex(@"(\w+)\(([^)]*)\)")]
    private static partial Regex Steps();
}
