using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>Items in shops and chests, with their values in diamonds. Most prices are calculated from these values.</summary>
static class Goods
{
    public const int Coins = (int)CURRENCY_TYPE_MONEY, ItemToken = 1001, SoldierToken = 1002, HeroToken = 1003;
    public const int AnyFragment = 1004, SweepTicket = 1007, InheritanceRune = 1009, Book = 1101, LargeBook = 1103;
    public const int FiveMinutes = 1200, Hour = 1201, ThreeHours = 1202, EightHours = 1203, Day = 1204;
    public const int VipCoin = 1401, VipMedal = 1402;

    /// <summary>
    /// The smallest speed-up item for each type of job, which saves five minutes. The four IDs after it are items for an hour,
    /// three hours, eight hours and a day.
    /// </summary>
    public const int BuilderMinutes = 1210, HeroMinutes = 1220, SoldierMinutes = 1230, ScholarMinutes = 1240;

    /// <summary>Returns the value of an item in diamonds. It doesn't depend on the player's progress.</summary>
    public static double GetDiamondValue(int item) => item switch
    {
        ItemToken => 30,
        SoldierToken => 15,
        HeroToken => 280,
        AnyFragment => 20,
        SweepTicket => 1,
        InheritanceRune => 400,
        FiveMinutes => 1.25,
        Hour => 15,
        ThreeHours => 45,
        // Larger items are cheaper per hour, because finishing a longer job instantly is, too.
        EightHours => 100,
        Day => 240,
        // Speed-up items for one type of job are worth a third less than those for any job. The last digit of the ID stands for
        // the time that they save.
        >= BuilderMinutes and < ScholarMinutes + 10 => GetDiamondValue(FiveMinutes + item % 10) / 1.5,
        VipCoin => 50,
        VipMedal => 500,
        // All other items are hero fragments. They're worth less than universal fragments, which suit any hero.
        _ => 4 * HeroTables.Heroes.Single(hero => hero.Fragment == item).Rating,
    };
}
