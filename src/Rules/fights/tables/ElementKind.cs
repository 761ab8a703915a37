namespace VelkGame;

/// <summary>A kind of board item: a row of the element table with its condition texts read once.</summary>
public sealed class ElementKind
{
    public ElementKind(ElementListConfig config)
    {
        Config = config;
        Type = config.Type is >= 1 and <= 6 ? (EMElementType)(config.Type + 1) : EMElementType.None;
        Color = config.Attribute is >= 1 and <= 5 ? (EMElementColor)config.Attribute : EMElementColor.None;

        // Whatever their rows say, nothing else is hit or counts down.
        if (Type != EMElementType.Obstacle) return;
        int[] bout = CellParser.ParseInts(config.BoutCondition, 2);
        Countdown = bout[0];
        CountsBeforeRefill = bout[1] == 1;
        BoutEffect = CellParser.ParseInts(config.BoutEffect, 1)[0];

        int[] clear = CellParser.ParseInts(config.ClearCondition, 2);
        HitBy = clear[0];
        Hits = clear[1];
        Icons = CellParser.Split(config.IconChange, ';');
    }

    public ElementListConfig Config { get; }
    public EMElementType Type { get; }
    public EMElementColor Color { get; }

    /// <summary>How many refills the obstacle's effect waits; 0 for none.</summary>
    public int Countdown { get; }
    public bool CountsBeforeRefill { get; }
    public int BoutEffect { get; }

    /// <summary>What hits the obstacle: 1 a clear around it, 2 to 6 one of that color (minus 1), 7 special items only.</summary>
    public int HitBy { get; }
    public int Hits { get; }

    /// <summary>The icon for each number of hits left, the last one first shown.</summary>
    public string[] Icons { get; } = [];

    public string Id => Config.ElementID;
    public bool IsCover => Config.IsCoexistence == 1;
}
