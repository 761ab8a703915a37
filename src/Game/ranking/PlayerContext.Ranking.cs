/*
 * Creates the ranking model on first access and then keeps it.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public RankModel rankModel => field ??= new();
}
