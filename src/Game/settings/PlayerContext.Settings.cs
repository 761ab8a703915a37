/*
 * Creates the settings data on first access, then reuses it.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public InfoSettingData InfoSettingData => field ??= new();
}
