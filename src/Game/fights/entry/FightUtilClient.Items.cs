namespace VelkGame;

// Item types and bonuses, for screens outside of fights.
public static partial class FightUtilClient
{
    extension(FightUtil)
    {
        public static bool isHero(ItemListConfig item) => item.Type == (int)ItemBase.ItemType.Hero;
        public static bool isHeroDebris(ItemListConfig item) => item.Type == (int)ItemBase.ItemType.HeroPart;
        public static bool isSoldier(ItemListConfig item) => item.Type == (int)ItemBase.ItemType.Soldier;

        /// <summary>
        /// Formats a bonus from a table cell. Its parts are the property, 0 for an amount or another number for a percentage, and
        /// the value.
        /// </summary>
        public static string GetPropStr(string bonus)
        {
            if (CityUtil.GetIntIntFloat(bonus) is not [var item, ..]) return "";
            string name = item.m_Key1 is >= 1 and <= 3 ? Localize($"Attribute{item.m_Key1:d6}") : "";
            string amount = item.m_Key2 == 0
                ? $"{(int)(item.m_Value / 10000)}"
                : $"{item.m_Value / 100}%";
            return $"{name} <color=#418D3BFF>+{amount}</color>";
        }
    }
}
