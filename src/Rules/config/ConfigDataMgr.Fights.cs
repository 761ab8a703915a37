namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>Parsed tables for fights, created on first use.</summary>
    public FightTables FightTables => field ??= new(this);

    public FighterFactory Fighters => field ??= new(this);
}
