/*
 * Stateless lookups: GetFuseType turns a pair of items into a fusion, which then selects the
 * squares cleared and how long the effect shows. Rows and columns are offsets from the item's own
 * square, and their sign doesn't matter.
 */
namespace VelkGame;

/// <summary>The areas that special items and their fusions clear, and the duration of a fusion's effect.</summary>
public static class SpecialAreas
{
    /// <summary>Returns whether a special item clears a square that's this many rows and columns away.</summary>
    public static bool CanReach(EMElementType special, int rows, int columns) => special switch
    {
        EMElementType.RocketRow => rows == 0,
        EMElementType.RocketColumn => columns == 0,
        EMElementType.Bomb => Math.Max(Math.Abs(rows), Math.Abs(columns)) <= 1,
        _ => rows == 0 && columns == 0,
    };

    /// <summary>
    /// Two bombs clear 5 by 5 squares, and a bomb with a rocket clears three full rows or columns.
    /// Bomb_Element and Rocket_Element reach no square here, not even offset 0, 0.
    /// </summary>
    public static bool CanReach(EMFuseType fusion, int rows, int columns) => fusion switch
    {
        EMFuseType.Bomb_Bomb => Math.Max(Math.Abs(rows), Math.Abs(columns)) <= 2,
        EMFuseType.Rocket_Rocket => rows == 0 || columns == 0,
        EMFuseType.Bomb_RocketRow => Math.Abs(rows) <= 1,
        EMFuseType.Bomb_RocketColumn => Math.Abs(columns) <= 1,
        EMFuseType.Element_Element => true,
        _ => false,
    };

    /// <summary>
    /// Swapping the two arguments gives the same fusion. Cases run from specific to general: Bomb
    /// with RocketRow is matched before the discard that makes other Bomb pairs Bomb_RocketColumn.
    /// Pairs without Element or Bomb give Rocket_Rocket, whatever their directions.
    /// </summary>
    public static EMFuseType GetFuseType(EMElementType click, EMElementType fuse) => (click, fuse) switch
    {
        (EMElementType.Element, EMElementType.Element) => EMFuseType.Element_Element,
        (EMElementType.Element, EMElementType.Bomb) or (EMElementType.Bomb, EMElementType.Element) => EMFuseType.Bomb_Element,
        (EMElementType.Element, _) or (_, EMElementType.Element) => EMFuseType.Rocket_Element,
        (EMElementType.Bomb, EMElementType.Bomb) => EMFuseType.Bomb_Bomb,
        (EMElementType.Bomb, EMElementType.RocketRow) or (EMElementType.RocketRow, EMElementType.Bomb) =>
            EMFuseType.Bomb_RocketRow,
        (EMElementType.Bomb, _) or (_, EMElementType.Bomb) => EMFuseType.Bomb_RocketColumn,
        _ => EMFuseType.Rocket_Rocket,
    };

    /// <summary>
    /// The default of 2 covers the fusions that involve Element.
    /// </summary>
    public static float GetFuseSpecialShowTime(EMFuseType fusion) => fusion switch
    {
        EMFuseType.Bomb_Bomb => 1.4f,
        EMFuseType.Rocket_Rocket => 0.5f,
        EMFuseType.Bomb_RocketRow or EMFuseType.Bomb_RocketColumn => 1,
        _ => 2,
    };
}
