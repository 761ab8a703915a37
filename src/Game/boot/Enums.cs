/*
 * Numbers each scene's states in pairs: even Go, then odd At, such as GoPve 2 and AtPve 3.
 */
namespace VelkGame;

public enum GameSceneState
{
    GoMain = 0,
    AtMain = 1,
    GoPve = 2,
    AtPve = 3,
    GoFight = 4,
    AtFight = 5,
    GoDailyCopy = 6,
    AtDailyCopy = 7,
}
