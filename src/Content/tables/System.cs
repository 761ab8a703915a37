/*
 * Fills small system tables: the data version, the resource bar, banners, gift codes and the word
 * list for the chat filter. Write is the entry point and passes one TableSet through the helpers,
 * which add their rows to it and return nothing. Rows that are looked up by number repeat that
 * number as the key given to Add, so the field and the key must change together.
 */
namespace VelkGame.Content;

static class SystemTables
{
    private static readonly string[] ForbiddenWords =
        ["fuck", "Fuck", "shit", "Shit", "asshole", "Asshole", "arschloch", "Arschloch", "Scheiß"];

    public static void Write(TableSet tables)
    {
        tables.Add(new DataVersion { Version = 1 });
        WriteResourceBar(tables);
        WriteBanners(tables);
        // Gift codes, which players can learn from others in the chat. Each reward consists of an item ID and a count.
        tables.Add(new CDKeyConfig { ID = 793, Times = 1, RewardProps = "1;50|1121;1" }, 793);
        // A bar separates the rewards, and a semicolon separates the item from its count: this
        // code gives one of item 1003 and 10,000 of item 2.
        tables.Add(new CDKeyConfig { ID = 1000, Times = 1, RewardProps = "1003;1|2;10000" }, 1000);
        // IDs are positions counted from 1, so inserting a word in the middle of the array shifts
        // the IDs of all later words.
        for (int i = 0; i < ForbiddenWords.Length; i++)
            tables.Add(new DirtywordsListConfig { ID = i + 1, Dirtywords = ForbiddenWords[i] }, i + 1);
    }

    /// <summary>Writes which currencies the resource bar shows on each screen. The bar has room for five.</summary>
    private static void WriteResourceBar(TableSet tables)
    {
        const int on = 1;
        Add(ResourceLabShowType.City, new() { Food = on, Ore = on, Populace = on, Gold = on, Diamond = on });
        Add(ResourceLabShowType.Lucky, new() { ItemCard = on, SoldierCard = on, HeroCard = on, Gold = on, Diamond = on });
        Add(ResourceLabShowType.Alliance, new() { AllianceTicket = on, AllianceCoin = on, Gold = on, Diamond = on });
        Add(ResourceLabShowType.Arena, new() { ArenaPoint = on, ArenaCoin = on, Gold = on, Diamond = on });
        Add(ResourceLabShowType.Shop, new() { AllianceCoin = on, ArenaCoin = on, Gold = on, Diamond = on });
        Add(ResourceLabShowType.PVE, new() { SwipTicket = on, Energy = on, Gold = on, Diamond = on });
        Add(ResourceLabShowType.Hero, new() { InheritCard = on, RinseCoin = on, Gold = on, Diamond = on });
        Add(ResourceLabShowType.NewActivity, new() { Gold = on, Diamond = on });
        Add(ResourceLabShowType.Missions, new() { PointCoin = on, Gold = on, Diamond = on });

        // Sets the row's type and its key from the same value, so the callers can leave TypeID out
        // and the two can't disagree. Two calls with the same mode would produce the same key.
        void Add(ResourceLabShowType mode, ResourceLabListConfig row)
        {
            row.TypeID = (int)mode;
            tables.Add(row, (int)mode);
        }
    }

    /// <summary>Writes the banners that rotate in the bag and the mailbox. Each opens a screen when it's tapped.</summary>
    private static void WriteBanners(TableSet tables)
    {
        const int bag = 3, mailbox = 4;
        const string linkToLuckyDraw = "11", linkToHeroes = "8", linkToCampaign = "2", linkToEvents = "16;1";
        (string Picture, string Link)[] banners =
        [
            ("BannerLucky", linkToLuckyDraw), ("BannerEquipment", linkToHeroes), ("BannerCampaign", linkToCampaign),
            ("BannerCards", linkToEvents),
        ];
        // Both places get the same banners, and the numbering restarts at 1 for each. The place is
        // therefore part of the key: the first banner has the key (3, 1) in the bag and (4, 1) in
        // the mailbox.
        foreach (int place in (int[])[bag, mailbox])
        {
            for (int i = 0; i < banners.Length; i++)
            {
                tables.Add(
                    new BannerManageListConfig
                    {
                        Type = place,
                        Sort = i + 1,
                        Priority = i + 1,
                        Banner = banners[i].Picture,
                        ClickFeedback = banners[i].Link,
                    },
                    place, i + 1);
            }
        }
    }
}
