/*
 * Turns SVG transform text into one matrix by finding each "kind(numbers)" step and combining the
 * steps in the order they're written.
 */
using System.Text.RegularExpressions;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>Parses transforms such as "translate(10 20) rotate(45)".</summary>
internal static partial class SvgTransform
{
    public static SKMatrix Parse(string text)
    {
        SKMatrix matrix = SKMatrix.Identity;
        // PreConcat makes the last step act on a point first: with "translate(10 20) rotate(45)",
        // a shape turns before it moves.
        foreach (Match step in Steps().Matches(text))
            matrix = matrix.PreConcat(CreateMatrix(step.Groups[1].Value, SvgStyle.ParseNumbers(step.Groups[2].Value)));
        return matrix;
    }

    /// <summary>
    /// SVG lists a matrix by columns but SKMatrix by rows, hence the index order 0, 2, 4, 1, 3, 5.
    /// An unknown kind has no effect.
    /// </summary>
    private static SKMatrix CreateMatrix(string kind, float[] values) => kind switch
    {
        "translate" => SKMatrix.CreateTranslation(values[0], values.Length > 1 ? values[1] : 0),
        "scale" => SKMatrix.CreateScale(values[0], values.Length > 1 ? values[1] : values[0]),
        "rotate" when values.Length > 1 => SKMatrix.CreateRotationDegrees(values[0], values[1], values[2]),
        "rotate" => SKMatrix.CreateRotationDegrees(values[0]),
        "matrix" => new SKMatrix(values[0], values[2], values[4], values[1], values[3], values[5], 0, 0, 1),
        _ => SKMatrix.Identity
    };

    [GeneratedRegex(@"(\w+)\(([^)]*)\)")]
    private static partial Regex Steps();
}
