/*
 * Gives shared string keys one spelling each, with a text equal to the constant's own name.
 */
namespace VelkGame;

public static class CommonDefine
{
    public const string StoreInnerCityCameraX = "StoreInnerCityCameraX";
    public const string StoreInnerCityCameraY = "StoreInnerCityCameraY";
    public const string StoreInnerCityCameraZ = "StoreInnerCityCameraZ";
    public const string EventCommonJump = "EventCommonJump";
}
