/*
 * Numbers ten named places from 1 to 10, with 0, the value of an unset field, kept for None.
 */
namespace VelkGame;

public enum ResourceLabShowType
{
    None = 0,
    Hide = 1,
    City = 2,
    Lucky = 3,
    Alliance = 4,
    Arena = 5,
    Shop = 6,
    PVE = 7,
    Hero = 8,
    NewActivity = 9,
    Missions = 10,
}
