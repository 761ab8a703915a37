/*
 * Creates the formation model on first access and then reuses it.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public FormationModel formationModel => field ??= new(ConfigDataMgr.Instance, _ => 0);
}
