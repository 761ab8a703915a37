/*
 * Adds an item row for each listed currency, so that currencies have a picture, a star rating,
 * texts and places to get them, like other items. Write makes one call per currency to its local
 * function Add, which fills in the row.
 */
using Common;
using static Common.CURRENCY_TYPE;

namespace VelkGame.Content;

/// <summary>Items that represent currencies. They have the same IDs as the currencies.</summary>
static class CurrencyTables
{
    public static void Write(TableSet tables)
    {
        Add(CURRENCY_TYPE_DIAMOND, "icon-diamond", 5);
        Add(CURRENCY_TYPE_MONEY, "icon-coin", 2, Item.Campaign, Item.Trials, Item.Shop);
        Add(CURRENCY_TYPE_VIGOR, "icon-vigor", 3);
        Add(CURRENCY_TYPE_ARENA_TICKET, "icon-ticket", 3);
        Add(CURRENCY_TYPE_FOOD, "icon-food", 1, Item.Farm, LinkToMarket(CURRENCY_TYPE_FOOD), Item.Trials);
        Add(CURRENCY_TYPE_WOOD, "icon-wood", 1);
        Add(CURRENCY_TYPE_ORE, "icon-ore", 1, Item.Mine, LinkToMarket(CURRENCY_TYPE_ORE), Item.Trials);
        Add(CURRENCY_TYPE_POPULACE, "icon-people", 1, Item.Houses);
        Add(CURRENCY_TYPE_EXP, "icon-up", 2);
        Add(CURRENCY_TYPE_VIP_EXP, "icon-vip", 4);
        Add(CURRENCY_TYPE_SKILL_POINTS, "icon-scroll", 3);
        Add(CURRENCY_TYPE_RINSE_POINTS, "water-rinse", 3, Item.Trials);
        Add(CURRENCY_TYPE_UNION_MONEY, "icon-alliance", 3);
        Add(CURRENCY_TYPE_PVP_MONEY, "icon-arena", 3);
        Add(CURRENCY_TYPE_TITANS_VIGOR, "icon-titan", 4);

        // Builds a source entry that leads to the market and names the wanted currency. Only food
        // and ore use it.
        static string LinkToMarket(CURRENCY_TYPE wanted)
        {
            const int linkToBuilding = 20;
            return Cell.Numbers(linkToBuilding, (int)EMBuildingType.Market, (int)wanted);
        }

        void Add(CURRENCY_TYPE currency, string picture, int star, params string[] sources)
        {
            // The enum's number serves as item ID, row key and, padded to nine digits, as text
            // key: 7 would give 000000007ItemName. Renumbering a currency therefore also changes
            // its texts.
            int id = (int)currency;
            tables.Add(
                new ItemListConfig
                {
                    ItemID = id,
                    Icon = picture,
                    Star = star,
                    Name = $"{id:000000000}ItemName",
                    Describe = $"{id:000000000}ItemDescribe",
                    Output = Cell.List(sources),
                },
                id);
        }
    }
}
