/*
 * Tracks the phase of a touch that ICameraController is currently handling.
 */
namespace VelkGame;

public enum NewTouchStatus
{
    None = 0,
    Tag = 1,
    Moving = 2,
    Pinching = 3,
    Anim = 4,
}
