namespace VelkGame;

public static partial class PVEDefine
{
    public const string LayerPVE = "PVE";
    /// <summary>
    /// WorldMap.UnlockUpTo broadcasts this after setting IsReady, so listeners find chapters,
    /// dungeons and nodes already unlocked up to the player's progress.
    /// </summary>
    public const string OnAwake = "OnAwake";
    public const string EffectUnlockChapter = "fx_UI_unlock";
    public const string EffectUnlockDungeon = "fx_UI_unlock3";
    public const string EffectNodeRes = "fx_UI_ziyuan";
    public const string EffectChest = "fx_UI_baoxiang";
    public const string EffectDoor = "fx_UI_door";
    public const string EffectOpenBox = "fx_UI_openbox";
    public const string EventSmoothBack = "EventSmoothBack";
    public const string EventSmoothLocate = "EventSmoothLocate";
    public const string EventLocate = "EventLocate";
    public const string EventToggleTitle = "EventToggleTitle";
    public const string EventUnlockChapterPlayEffect = "EventUnlockChapterPlayEffect";
    public const string EventUnlockDungeonPlayEffect = "EventUnlockDungeonPlayEffect";
    public const string Preffix = "ui://CommonIcon/";
    public const string PreffixPVE = "ui://PVE/";
    public const string PreffixPVP = "ui://PVP/";
}
