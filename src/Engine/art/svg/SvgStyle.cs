using System.Globalization;
using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>The style that elements of a drawing inherit from their parents: fill, stroke and color variables.</summary>
internal readonly record struct SvgStyle()
{
    public string Fill { get; init; } = "#000";
    public string Stroke { get; init; } = "none";
    public float FillOpacity { get; init; } = 1;
    public float StrokeOpacity { get; init; } = 1;
    public float StrokeWidth { get; init; } = 1;
    public SKStrokeCap Cap { get; init; } = SKStrokeCap.Butt;
    public SKStrokeJoin Join { get; init; } = SKStrokeJoin.Miter;
    public string? Dash { get; init; }
    public bool EvenOdd { get; init; }

    /// <summary>Color variables that classes have set, such as "--lit". The innermost one comes first.</summary>
    public Variable? Variables { get; init; }

    public bool HasFill => Fill != "none" && FillOpacity > 0;
    public bool HasStroke => Stroke != "none" && StrokeWidth > 0 && StrokeOpacity > 0;

    /// <summary>Returns a copy of this style with a different value for a property. Unknown properties are ignored.</summary>
    public SvgStyle WithProperty(string name, string value)
    {
        if (name.StartsWith("--")) return this with { Variables = new Variable(name, value, Variables) };
        if (value.StartsWith("var(")) value = ResolveVariable(value);
        return name switch
        {
            "fill" => this with { Fill = value },
            "stroke" => this with { Stroke = value },
            "fill-opacity" => this with { FillOpacity = ParseNumber(value) },
            "stroke-opacity" => this with { StrokeOpacity = ParseNumber(value) },
            "stroke-width" => this with { StrokeWidth = ParseNumber(value) },
            "stroke-linecap" => this with { Cap = ParseCap(value) },
            "stroke-linejoin" => this with { Join = ParseJoin(value) },
            "stroke-dasharray" => this with { Dash = value == "none" ? null : value },
            "fill-rule" => this with { EvenOdd = value == "evenodd" },
            _ => this
        };
    }

    public static float ParseNumber(string value) =>
        float.Parse(value.EndsWith("px") ? value.AsSpan()[..^2] : value, NumberStyles.Float, CultureInfo.InvariantCulture);

    public static float[] ParseNumbers(string values) =>
        [.. values.Split([' ', ',', '\n'], StringSplitOptions.RemoveEmptyEntries).Select(ParseNumber)];

    private static SKStrokeCap ParseCap(string value) => value switch
    {
        "round" => SKStrokeCap.Round,
        "square" => SKStrokeCap.Square,
        _ => SKStrokeCap.Butt
    };

    private static SKStrokeJoin ParseJoin(string value) => value switch
    {
        "round" => SKStrokeJoin.Round,
        "bevel" => SKStrokeJoin.Bevel,
        _ => SKStrokeJoin.Miter
    };

    // In "var(--fur, #D9C6B2)", the color after the comma is the default for drawings without a class that sets the variable.
    private string ResolveVariable(string reference)
    {
        string[] parts = reference["var(".Length..^1].Split(',', 2, StringSplitOptions.TrimEntries);
        for (Variable? variable = Variables; variable != null; variable = variable.Outer)
            if (variable.Name == parts[0]) return variable.Value;
        return parts.Length > 1 ? parts[1] : "none";
    }

    internal sealed record Variable(string Name, string Value, Variable? Outer);
}
