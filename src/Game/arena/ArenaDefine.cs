namespace VelkGame;

public static partial class ArenaDefine
{
    public const string fx_RewardTip = "fx_UI_openbox";
    public const string GradeUp = "ArenaGradeUp";
    public const string Preffix = "ui://PVP/";
}
