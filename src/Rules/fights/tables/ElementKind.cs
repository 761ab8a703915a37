namespace VelkGame;

/// <summary>A parsed row of the board item table.</summary>
public sealed class ElementKind
{
    public ElementKind(ElementListConfig config)
    {
        Config = config;
        Type = config.Type is >= 1 and <= 6 ? (EMElementType)(config.Type + 1) : EMElementType.None;
        Color = config.Attribute is >= 1 and <= 5 ? (EMElementColor)config.Attribute : EMElementColor.None;

        // Only obstacles can be hit or count down, even if the rows of other items contain values for that.
        if (Type != EMElementType.Obstacle) return;

        int[] countdown = CellParser.ParseInts(config.BoutCondition, 2);
        Countdown = countdown[0];
        CountsBeforeRefill = countdown[1] == 1;
        BoutEffect = CellParser.ParseInts(config.BoutEffect, 1)[0];

        int[] clear = CellParser.ParseInts(config.ClearCondition, 2);
        HitBy = clear[0];
        Hits = clear[1];
        IconsByHits = CellParser.SplitCell(config.IconChange, ';');
    }

    public ElementListConfig Config { get; }
    public EMElementType Type { get; }
    public EMElementColor Color { get; }

    /// <summary>Number of refills until the obstacle takes effect; 0 if it never does.</summary>
    public int Countdown { get; }
    public bool CountsBeforeRefill { get; }
    public int BoutEffect { get; }

    /// <summary>
    /// What can hit the obstacle: 1 for any items cleared next to it, 2 to 6 for items of a single color (red to blue), 7 for
    /// special items only.
    /// </summary>
    public int HitBy { get; }
    public int Hits { get; }

    /// <summary>Icons by the number of remaining hits, starting with 1.</summary>
    public string[] IconsByHits { get; } = [];

    public string Id => Config.ElementID;
    public bool IsCover => Config.IsCoexistence == 1;
}
