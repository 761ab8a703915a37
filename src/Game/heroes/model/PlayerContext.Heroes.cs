/*
 * Creates the player's hero models on first access and then reuses them.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public DevelopModel developModel => field ??= new();
    public DevelopDataMgr m_DevelopData => field ??= new();

    [Subscribes]
    private void RegisterHeroes() => developModel.Register();
}
