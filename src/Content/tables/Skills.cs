namespace VelkGame.Content;

/// <summary>
/// Costs of skill levels. The skills themselves are written together with the heroes and monsters that use them.
/// </summary>
static class SkillTables
{
    private const int Ratings = 4;
    private const int MaxLevel = 60;

    public static void Write(TableSet tables)
    {
        for (int rating = 1; rating <= Ratings; rating++)
        {
            // Each level costs more than the previous one: 175 coins more for the lowest rating, and 250 for the highest.
            int priceIncrease = 150 + 25 * rating;
            foreach (EMSkillType type in new[] { EMSkillType.ActiveSkill, EMSkillType.PassiveSkill })
            {
                int totalCoins = 0;
                for (int level = 1; level < MaxLevel; level++)
                {
                    int passivePrice = priceIncrease * level;
                    int price = type == EMSkillType.ActiveSkill ? passivePrice * 3 / 2 : passivePrice;
                    tables.Add(
                        new RoleSkillUpConfig
                        {
                            RoleRating = rating,
                            SkillType = (int)type,
                            SkillLevel = level,
                            UpCurrency = price,
                            TotalCurrency = totalCoins,
                        },
                        rating, (int)type, level);
                    totalCoins += price;
                }
            }
        }
    }
}
