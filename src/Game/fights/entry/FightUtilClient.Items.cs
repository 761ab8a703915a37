namespace VelkGame;

// Describes item types and bonuses for screens outside of fights.
public static partial class FightUtilClient
{
    extension(FightUtil)
    {
        public static bool isHero(ItemListConfig item) => item.Type == (int)ItemBase.ItemType.Hero;
        public static bool isHeroDebris(ItemListConfig item) => item.Type == (int)ItemBase.ItemType.HeroPart;
        public static bool isSoldier(ItemListConfig item) => item.Type == (int)ItemBase.ItemType.Soldier;

        /// <summary>
        /// Formats a bonus. For example, "1;0;3000000" is shown as "Attack +300", and "1;1;5000" as "Attack +50%".
        /// </summary>
        public static string GetPropStr(string bonus)
        {
            if (CityUtil.GetIntIntFloat(bonus) is not [var parts, ..]) return "";

            int property = parts.m_Key1;
            bool isAmount = parts.m_Key2 == 0;
            float tenThousandths = parts.m_Value;

            bool hasName = property is >= 1 and <= 3;
            string name = hasName ? Localize($"Attribute{property:d6}") : "";
            string value = isAmount ? $"{(int)(tenThousandths / 10000)}" : $"{tenThousandths / 100}%";
            return $"{name} <color=#418D3BFF>+{value}</color>";
        }
    }
}
