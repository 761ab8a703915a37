/*
 * Defines constants for the lucky draw, where a card's EMLuckyItemType picks its back and whether
 * the reward gets its own pop-up.
 */
namespace VelkGame;

public enum EMLuckyItemSource
{
    Norm = 0,
    Hero = 1,
}

public enum EMLuckyItemType
{
    Hero = 0,
    Hero_Debris = 1,
    Soldier = 2,
    Item = 3,
}

public enum EmLuckySource
{
    Main = 0,
    MoMain = 1,
}

public enum EmLuckyDefine
{
    LuckyItemClick = 0,
    PreViewBtnClick = 1,
    LuckyTurnItemClick = 2,
    OnBackClick = 3,
    CloseLuckyObtainTips = 4,
    CloseLuckTurnView = 5,
    OnBackController = 6,
    Error = 7,
    RepClick = 8,
}
