/*
 * Selects which kind of slot FormationModel.UpdateFormation fills, and the sort type, initially
 * rating.
 */
namespace VelkGame;

public enum EmFormationOpeation
{
    None = 0,
    SelectHero = 1,
    SelectSoldier = 2,
    SelectHelpHero = 3,
    SelectItem = 4,
}

public enum EmSortType
{
    None = 0,
    power = 1,
    star = 2,
    rating = 3,
    level = 4,
}
