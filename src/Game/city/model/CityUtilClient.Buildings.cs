/*
 * Builds the text that describes what a building has at a given level, as labels and matching
 * values. GetEffectByTypeLevel looks up the level's Efficacy setting, parses it in the format that
 * the building type uses, and leaves longer texts to the helpers below it. Base values come from
 * the level passed in, but bonuses come from the building itself. Nothing is stored or changed
 * here.
 */
namespace VelkGame;

public static partial class CityUtilClient
{
    extension(CityUtil)
    {
        /// <summary>Describes the effects of a building's level.</summary>
        /// <param name="color">Color of a resource building's values.</param>
        /// <param name="info">Labels, one per line.</param>
        /// <param name="data">The value for each label.</param>
        public static void GetEffectByTypeLevel(int level, string color, out string info, out string data, BuildingData building)
        {
            // Both stay empty if the level has no effect or the type has no case below.
            info = data = "";
            EMBuildingType type = building.m_BuildingType;
            if (ConfigDataMgr.Instance.GetBuildingLevelConfigByIDLv((int)type, level)?.Efficacy is not { } effect) return;
            switch (type)
            {
                case EMBuildingType.MainCastle:
                    info = Localize(Texts.CityCastleLimit, level);
                    break;
                case EMBuildingType.Market:
                    info = Localize(Texts.DailyLimit);
                    if (CityUtil.GetInt(effect) is [var limit, ..]) data = $"{limit}";
                    break;
                case EMBuildingType.AdvBuilding:
                    info = Localize(Texts.CoolDown);
                    if (CityUtil.GetIntIntInt(effect) is [var reward, ..]) data = Duration.Full(reward.m_Key1);
                    break;
                case EMBuildingType.Arena:
                    // Each buff's description is a complete line, so there are no values to go
                    // with it.
                    info = string.Join('\n', CityUtil.GetInt(effect).Select(DescribeBuff));
                    break;
                case EMBuildingType.AllianceHall:
                    info = JoinLines(Texts.Helps, Texts.TimePerHelp);
                    if (CityUtil.GetIntInt(effect) is [var help, ..]) data = $"{help.m_Key}\n{help.m_Value}";
                    break;
                // Without a parsed pair, this case doesn't match and even the labels stay empty,
                // unlike in the cases that check inside.
                case EMBuildingType.Warehouse when CityUtil.GetIntFloat(effect) is [var storage, ..]:
                    info = JoinLines(Texts.Capacity, Texts.Protected);
                    data = DescribeStorage((WarehouseData)building, storage.m_Key, storage.m_Value);
                    break;
                case EMBuildingType.Farmland or EMBuildingType.Mine or EMBuildingType.Sawmill or EMBuildingType.Citizenhouse:
                    info = JoinLines(type == EMBuildingType.Citizenhouse ? Texts.HouseOutput : Texts.Output, Texts.Storage);
                    if (CityUtil.GetIntInt(effect) is [var output, ..])
                        data = DescribeOutput(building, output.m_Key, output.m_Value, color);
                    break;
            }
        }

        // If the lookup gives null, the buff still takes up a line in the joined text, but an
        // empty one.
        private static string DescribeBuff(int id) => ConfigDataMgr.Instance.NewBuffListConfigs.Value?[id] is { } buff
            ? $"[color=#FFFFFFFF]{Localize(buff.Describe)}[/color]"
            : "";

        private static string DescribeOutput(BuildingData building, int output, int capacity, string color)
        {
            bool hasBonus = building.m_BuildingType is EMBuildingType.Farmland or EMBuildingType.Mine;
            // Rounding comes before FormatBonus checks for at least 1, so a bonus of 0.6 is shown
            // as +1.
            float outputBonus = hasBonus ? MathF.Round(building.GetOutputIncrease(output)) : 0;
            int capacityBonus = building.GetCapacityIncrease(capacity);
            return $"[color=#{color}]{output}{FormatBonus(outputBonus)}[/color]\n"
                + $"[color=#{color}]{capacity}{FormatBonus(capacityBonus)}[/color]";
        }

        // Both bonuses are shares of the full capacity. With a capacity of 1000, a safeShare of
        // 0.3 and a safe rate of 0.1, the second line reads 300 +100.
        private static string DescribeStorage(WarehouseData warehouse, int capacity, float safeShare) =>
            $"{capacity}{FormatBonus(warehouse.m_ResourcesContainmentIncreaseRate * capacity)}\n"
            + $"{safeShare * capacity:F0}{FormatBonus(warehouse.m_ResourcesSafeRate * capacity)}";

        // The no-break space keeps the bonus on the same line as its base value.
        private static string FormatBonus(float amount) => amount < 1 ? "" : $"\u00A0[color=#17DF02FF]+{amount:F0}[/color]";

        private static string JoinLines(string first, string second) => $"{Localize(first)}\n{Localize(second)}";
    }
}
