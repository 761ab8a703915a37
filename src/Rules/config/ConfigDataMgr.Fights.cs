namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>The rules of battle, parsed when the first fight needs them.</summary>
    public FightTables FightTables => field ??= new(this);

    public FighterFactory Fighters => field ??= new(this);
}
