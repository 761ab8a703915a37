/*
 * Defines named constants for team formation: what is being selected, what a list is sorted by and
 * which event occurred. The values are explicit, so reordering the members doesn't change their
 * numbers.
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

public enum EmFormationEvent
{
    FormationManageBtnClick = 0,
    HeroClick = 1,
    SoldierClick = 2,
    ItemClick = 3,
    DelectHeroBgClick = 4,
    DelectItemBgClick = 5,
    PageIndexChange = 6,
    InitTeamList = 7,
    SelectHeroClick = 8,
    SelectSoldierClick = 9,
    SelectItemClick = 10,
    SelectPreItem = 11,
    ChangeHeroIndex = 12,
    BackBtnClick = 13,
    OnBackController = 14,
    SortTypeUpdate = 15,
    FormationDragPage = 16,
    FormationOnClickSlide = 17,
}
