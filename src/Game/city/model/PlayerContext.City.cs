namespace VelkGame;

public sealed partial class PlayerContext
{
    public CityData cityData => field ??= new();
}
