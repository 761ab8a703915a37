/*
 * Distinguishes hero cards from soldier cards, and names item-request channels.
 */
namespace VelkGame;

public enum EMCardType
{
    hero = 0,
    soldier = 1,
}

public enum EMGetItemChannel
{
    SpeedUp = 0,
    Hero = 1,
    Equipment = 2,
}
