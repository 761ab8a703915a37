using static Common.CURRENCY_TYPE;
using static VelkGame.MissionKind;

namespace VelkGame.Content;

/// <summary>
/// Events: daily sign-in, chests for spending diamonds, cards with daily rewards, banners, and the Five Day Challenge.
/// </summary>
static class ActivityTables
{
    private const int Coins = (int)CURRENCY_TYPE_MONEY, Diamonds = (int)CURRENCY_TYPE_DIAMOND;
    private const int Day = 86400;
    private const int ChallengeId = 1;
    private const int MediumBook = 1102, Essence = 1111, MediumEssence = 1112, LargeVigorDrink = 1122;

    /// <summary>Types of goals and offers in the Five Day Challenge.</summary>
    private const int EasyGoalType = 1, TaskType = 2, OfferType = 3;

    /// <summary>Daily sign-in rewards. Every fifth one is larger.</summary>
    private static readonly (int Item, int Count)[] SignInRewards =
    [
        (Coins, 5000), (Goods.Book, 5), (Goods.FiveMinutes, 4), (Goods.SweepTicket, 5), (Diamonds, 50),
        (Coins, 8000), (MediumBook, 3), (LargeVigorDrink, 1), (Goods.ItemToken, 2), (Goods.SoldierToken, 2),
        (Coins, 12000), (MediumEssence, 3), (Goods.Hour, 2), (ProgressionRules.UniversalFragment, 8), (Goods.HeroToken, 1),
    ];

    /// <summary>
    /// Chests for each spending event. Players get a chest when they have spent the given number of diamonds during the event.
    /// </summary>
    private static readonly (int Spent, (int, int)[] Gifts)[][] Chests =
    [
        [
            (100, [(Goods.Book, 5), (Goods.FiveMinutes, 3)]),
            (300, [(Goods.ItemToken, 2), (Coins, 5000)]),
            (600, [(MediumBook, 3), (Goods.SoldierToken, 1), (Coins, 10000)]),
        ],
        [
            (500, [(Diamonds, 20), (MediumBook, 3), (Goods.FiveMinutes, 5)]),
            (1000, [(Goods.SoldierToken, 2), (Goods.Hour, 2), (Coins, 15000)]),
            (2500, [(Goods.HeroToken, 1), (Goods.LargeBook, 1), (ProgressionRules.UniversalFragment, 5)]),
            (5000, [(Goods.HeroToken, 2), (Diamonds, 150), (ProgressionRules.UniversalFragment, 10)]),
        ],
        [
            (2000, [(Goods.HeroToken, 1), (Goods.LargeBook, 2)]),
            (6000, [(Goods.HeroToken, 2), (ProgressionRules.UniversalFragment, 20), (Goods.ThreeHours, 2)]),
            (15000, [(Goods.HeroToken, 5), (ProgressionRules.InheritanceCard, 1), (ProgressionRules.UniversalFragment, 40)]),
        ],
    ];

    private static readonly string[] Banners = ["BannerRoyal", "BannerDragon", "BannerDivine"];

    /// <summary>
    /// Goals of the Five Day Challenge, by day. The first three of each day are easy. Each goal has a link to the screen where
    /// players can work toward it, or "0" for none.
    /// </summary>
    private static readonly (MissionKind Kind, int Goal, string Link)[][] ChallengeGoals =
    [
        [(SecondsPlayed, 600, "0"), (PlayerLevel, 3, "2"), (CardsDrawn, 1, "11"), (BattlesWon, 5, "2"),
         (BuildingLevel, 2, "21;1"), (TopHeroLevel, 5, "8")],
        [(SecondsPlayed, 1800, "0"), (PlayerLevel, 6, "2"), (CardsDrawn, 3, "11"), (BattlesWon, 12, "2"),
         (BuildingLevel, 3, "21;1"), (TopHeroQuality, 1, "8")],
        [(SecondsPlayed, 3600, "0"), (PlayerLevel, 9, "2"), (CardsDrawn, 6, "11"), (BattlesWon, 20, "2"),
         (SoldiersTrained, 10, "20;8"), (HeroStars, 1, "8")],
        [(SecondsPlayed, 5400, "0"), (PlayerLevel, 12, "2"), (ItemsWorn, 12, "8"), (BattlesWon, 30, "2"),
         (TrialsWon, 2, "26"), (BuildingLevel, 5, "21;1")],
        [(SecondsPlayed, 7200, "0"), (PlayerLevel, 14, "2"), (CardsDrawn, 12, "11"), (BattlesWon, 40, "2"),
         (ArenaFought, 3, "3"), (TopHeroQuality, 2, "8")],
    ];

    public static void Write(TableSet tables)
    {
        WriteSignIn(tables);
        WriteBanners(tables);
        for (int type = 1; type <= Chests.Length; type++) WriteSpendingChests(tables, type, Chests[type - 1]);
        WriteMonthCards(tables);
        WriteFiveDayChallenge(tables);
    }

    private static void WriteSignIn(TableSet tables)
    {
        for (int day = 1; day <= SignInRewards.Length; day++)
        {
            (int item, int count) = SignInRewards[day - 1];
            bool isHighlighted = day % 5 == 0;
            tables.Add(
                new BuiltInSignConfig { ID = day, Time = day, Award = Cell.Pair(item, count), IsHint = isHighlighted ? 1 : 0 },
                day);
        }
    }

    private static void WriteBanners(TableSet tables)
    {
        for (int type = 1; type <= Banners.Length; type++)
            tables.Add(new BuiltInActivitySummaryConfig { ID = type, Type = type, Banner = Banners[type - 1] }, type);
    }

    private static void WriteSpendingChests(TableSet tables, int type, (int Spent, (int, int)[] Gifts)[] chests)
    {
        const string linkToLuckyDraw = "11";
        for (int number = 1; number <= chests.Length; number++)
        {
            (int spent, (int, int)[] gifts) = chests[number - 1];
            tables.Add(
                new BuiltInActivityContentConfig
                {
                    ID = number,
                    Type = type,
                    Sort = number,
                    Title = $"ChestForSpending{spent}",
                    Value = $"{spent}",
                    Award = FormatItems(gifts),
                    Trace = linkToLuckyDraw,
                },
                type, number);
        }
    }

    private static void WriteMonthCards(TableSet tables)
    {
        AddCard(1, Texts.DailyDiamonds, diamondsToSpend: 1500, (Diamonds, 5));
        AddCard(2, Texts.DailySupplies, diamondsToSpend: 2000, (Diamonds, 5), (ProgressionRules.UniversalFragment, 1));

        void AddCard(int id, string name, int diamondsToSpend, params (int, int)[] dailyGifts) => tables.Add(
            new BuiltInMonthCardConfig
            {
                ID = id,
                CardID = id,
                Name = name,
                PayValue = diamondsToSpend,
                Indate = 30,
                EverydayAward = FormatItems(dailyGifts),
            },
            id);
    }

    /// <summary>
    /// Writes the Five Day Challenge. Players who complete all goals and buy all offers reach a score of 100. The final prize
    /// consists of fragments of a hero with a rating of 3. A score above 70 gives enough fragments for the complete hero.
    /// </summary>
    private static void WriteFiveDayChallenge(TableSet tables)
    {
        tables.Add(
            new NewbieActivityConfig
            {
                ID = 1,
                ActivityID = 1,
                ActivityName = Texts.FiveDayChallenge,
                ExistTime = 7 * Day,
                // The final prize can be claimed after this time.
                GetTime = 5 * Day,
                Enable = 1,
            },
            1);
        for (int day = 1; day <= ChallengeGoals.Length; day++)
        {
            tables.Add(new NewbieActivityInfoConfig { Sort = day, UnlockTime = (day - 1) * Day }, ChallengeId, day);
            for (int number = 1; number <= ChallengeGoals[day - 1].Length; number++) WriteGoal(tables, day, number);
            WriteOffers(tables, day);
        }
        WriteChallengePrizes(tables);
    }

    /// <summary>
    /// Returns the ID of a goal or offer in the Five Day Challenge. The server expects it to begin with the day.
    /// </summary>
    private static int GetChallengeEntryId(int day, int number) => day * 10 + number;

    private static void WriteGoal(TableSet tables, int day, int number)
    {
        const int easyGoals = 3, easyScore = 2, taskScore = 4;
        (MissionKind kind, int goal, string link) = ChallengeGoals[day - 1][number - 1];
        bool isEasy = number <= easyGoals;
        bool isFirstTask = number == easyGoals + 1;
        string reward = isEasy
            ? FormatItems((Coins, 1000 * day), (Goods.Book, 1 + day))
            : FormatItems((Diamonds, 5), (Goods.FiveMinutes, 1 + day), (isFirstTask ? Goods.ItemToken : Essence, 1));
        int id = GetChallengeEntryId(day, number);
        tables.Add(
            new NewbieActivityContentTaskConfig
            {
                ID = id,
                ContentID = isEasy ? EasyGoalType : TaskType,
                TaskID = id,
                Integral = isEasy ? easyScore : taskScore,
                Describe = $"First{kind}{goal}",
                Value = Cell.Pair((int)kind, goal),
                Trace = link,
                Award = reward,
            },
            id);
    }

    /// <summary>
    /// Writes the two offers for a day of the Five Day Challenge. Their old price is what new players would pay for the same
    /// items in the shop.
    /// </summary>
    private static void WriteOffers(TableSet tables, int day)
    {
        // Offers are numbered after the day's goals.
        const int firstOffer = 8, secondOffer = 9;
        const int bookPrice = 25, hourPrice = 15;

        int books = 2 * day;
        const int priceOfOtherItems = 36;
        WriteOffer(
            tables, GetChallengeEntryId(day, firstOffer), oldPrice: priceOfOtherItems + books * bookPrice, price: 60,
            (MediumBook, books), (Goods.FiveMinutes, 5), (Goods.ItemToken, 1));

        int hours = day;
        const int priceOfTokenAndFragments = 360;
        WriteOffer(
            tables, GetChallengeEntryId(day, secondOffer), oldPrice: priceOfTokenAndFragments + hours * hourPrice, price: 280,
            (Goods.HeroToken, 1), (ProgressionRules.UniversalFragment, 4), (Goods.Hour, hours));
    }

    private static void WriteOffer(TableSet tables, int id, int oldPrice, int price, params (int, int)[] goods) => tables.Add(
        new NewbieActivityContentCommodityConfig
        {
            ContentID = OfferType,
            GoodsId = id,
            Integral = 1,
            ItemNum = FormatItems(goods),
            OldCost = Cell.Pair(Diamonds, oldPrice),
            NewCost = Cell.Pair(Diamonds, price),
        },
        id);

    /// <summary>
    /// Writes the final prizes of the Five Day Challenge, which consist of hero fragments. Players get 5 fragments for a score of
    /// 0, 15 for a score of up to 10, and 100 for a score above 90. A complete hero needs 80.
    /// </summary>
    private static void WriteChallengePrizes(TableSet tables)
    {
        const int scorePerTier = 10;
        int[] fragmentCounts = [5, 15, 25, 35, 45, 55, 65, 75, 80, 90, 100];
        int fragment = HeroTables.Heroes.First(hero => hero.Rating == 3).Fragment;
        for (int tier = 0; tier < fragmentCounts.Length; tier++)
        {
            tables.Add(
                new NewbieActivityIntegralConfig
                {
                    ID = tier + 1,
                    ActivityID = ChallengeId,
                    Sort = tier + 1,
                    Integral = tier * scorePerTier,
                    Award = Cell.Pair(fragment, fragmentCounts[tier]),
                },
                ChallengeId, tier + 1);
        }
    }

    private static string FormatItems(params (int Item, int Count)[] items) =>
        Cell.List(items.Select(item => Cell.Pair(item.Item, item.Count)));
}
