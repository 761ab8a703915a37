/*
 * Numbers the shop's tabs and events and two VIP functions; None is 99, apart from the real tabs.
 */
namespace VelkGame;

public enum EMVipFunType
{
    DungeonAutoCombatSwitch = 0,
    DungeonCombatResSwitch = 1,
}

public enum EMShopTagType
{
    General = 0,
    Arena = 1,
    Alliance = 2,
    VIP = 3,
    Diamond = 4,
    None = 99,
}

public enum EMShopEventType
{
    OnResetShop = 0,
    OnAutoResetShop = 1,
}
