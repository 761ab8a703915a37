using UIPrefab;
using static VelkGame.EMBuildingType;

namespace UIPrefab
{
    public partial class UI_BuildingInfoItem
    {
        private const float MinHeight = 56, LineHeight = 31, ColumnWidth = 250, TotalWidth = 520;

        /// <summary>Shows the values of a level, or the buildings that it unlocks.</summary>
        /// <param name="values">Up to two values. A single value is as wide as both columns.</param>
        internal void Show(int level, int currentLevel, string[] values, List<CityBuildingBuildConfig> unlocked)
        {
            bool isCurrent = level == currentLevel;
            SkiaSharp.SKColor color = isCurrent ? ComDef.InfoCurrColor : ComDef.InfoLockedColor;
            m_Here.Visible = isCurrent;
            m_Value1.Text = CityTexts.FormatLevel(level);
            m_Value1.Color = color;

            string firstValue = values.ElementAtOrDefault(0) ?? "";
            bool isEmpty = firstValue == "" && unlocked.Count == 0;
            m_Value2.Text = isEmpty ? Texts.NothingYet : firstValue;
            m_Value2.Width = values.Length > 1 ? ColumnWidth : TotalWidth;
            m_Value2.Color = color;
            m_Value3.Text = values.ElementAtOrDefault(1) ?? "";
            m_Value3.Color = color;

            ShowUnlocked(unlocked, color);
            ResizeToFit(values);
        }

        /// <summary>Adjusts the row's height to its texts and to the list of unlocked buildings.</summary>
        private void ResizeToFit(string[] values)
        {
            const float textMargin = LineHeight, listMargin = 8;
            int lineCount = values.Select(value => value.Split('\n').Length).DefaultIfEmpty().Max();
            float textHeight = lineCount * LineHeight + textMargin;
            float listHeight = m_ValueLvInfo.Height + listMargin;
            Height = Math.Max(MinHeight, Math.Max(textHeight, listHeight));
        }

        private void ShowUnlocked(List<CityBuildingBuildConfig> buildings, SkiaSharp.SKColor color)
        {
            m_ValueLvInfo.SetRowRenderer<UI_BuildingInfoUnlock>((index, row) =>
            {
                row.m_Icon.Icon = buildings[index].Resource;
                row.m_Name.Text = buildings[index].Name;
                row.m_Name.Color = color;
            });
            m_ValueLvInfo.ItemCount = buildings.Count;
            m_ValueLvInfo.ResizeToFit();
        }
    }
}

namespace VelkGame
{
    /// <summary>Formats the texts for a table of a building's levels.</summary>
    internal static class LevelTable
    {
        /// <summary>Returns the titles of all columns except the first one, which contains the level.</summary>
        public static string[] GetTitles(EMBuildingType type) => type switch
        {
            MainCastle => [Texts.Unlocks],
            WorkShop => [Texts.Products],
            Market => [Texts.DailyLimit],
            AdvBuilding => [Texts.CoolDown],
            Arena => [Texts.ArenaBuffs],
            AllianceHall => [Texts.Helps, Texts.TimePerHelp],
            HeroTrainingCamp or SoldierTrainingCamp => [Texts.NewUnits],
            ResearchInstitute => [Texts.NewResearch],
            Warehouse => [Texts.Capacity, Texts.Protected],
            Citizenhouse => [Texts.HouseOutput, Texts.Storage],
            _ => [Texts.Output, Texts.Storage],
        };

        /// <summary>Returns a level's texts for the columns whose titles <see cref="GetTitles"/> returns.</summary>
        public static string[] GetValues(EMBuildingType type, CityBuildingLevelUpConfig level) => type switch
        {
            MainCastle => GetCastleValues(level.BuildLv),
            WorkShop => [],
            Market => FormatFirst(CityUtil.GetInt(level.Efficacy), limit => [$"{limit}"]),
            AdvBuilding => FormatFirst(CityUtil.GetIntIntInt(level.Efficacy), effect => [Duration.Full(effect.m_Key1)]),
            Arena => [DescribeBuffs(CityUtil.GetInt(level.Efficacy))],
            HeroTrainingCamp or SoldierTrainingCamp => [DescribeNewUnits(type, level.BuildLv)],
            ResearchInstitute => [DescribeNewTechnologies(level.BuildLv)],
            Warehouse => FormatFirst(CityUtil.GetIntFloat(level.Efficacy), FormatStorage),
            _ => FormatFirst(CityUtil.GetIntInt(level.Efficacy), FormatOutput),
        };

        /// <summary>
        /// Returns the maximum level that other buildings can have at this castle level. If the castle level unlocks buildings,
        /// returns nothing, because the table lists those buildings instead.
        /// </summary>
        private static string[] GetCastleValues(int level)
        {
            bool unlocksBuildings = ConfigDataMgr.Instance.GetUnlockBuildingByLevel(level).Count > 0;
            return unlocksBuildings ? [] : [Localize(Texts.CityCastleLimit, level)];
        }

        private static string DescribeBuffs(List<int> ids) =>
            JoinTexts(ids.Select(id => ConfigDataMgr.Instance.NewBuffListConfigs.Value?[id]?.Describe));

        private static string DescribeNewUnits(EMBuildingType camp, int level) =>
            JoinTexts(ConfigDataMgr.Instance.GetUnlockTrainingByTypeLevel((int)camp, level).Select(unit => unit.TrainingName));

        private static string DescribeNewTechnologies(int level) =>
            JoinTexts(ConfigDataMgr.Instance.GetUnlockAcademyByLevel(level).Select(technology => technology.Name));

        /// <summary>Formats the first of a level's effects. Returns an empty array if there are none.</summary>
        private static string[] FormatFirst<T>(List<T> effects, Func<T, string[]> format) =>
            effects.Count == 0 ? [] : format(effects[0]);

        private static string[] FormatOutput(IntInt output) => [$"{output.m_Key}", $"{output.m_Value}"];

        /// <summary>Returns the capacity of the warehouse and the protected amount, including bonuses.</summary>
        private static string[] FormatStorage(IntFloat storage)
        {
            CityBonuses bonuses = PlayerContext.Instance.cityData.Bonuses;
            double capacity = (1.0 + bonuses.StorageBonus) * storage.m_Key;
            double protectedAmount = ((double)storage.m_Value + bonuses.ProtectedStorageBonus) * storage.m_Key;
            return [$"{capacity:F0}", $"{protectedAmount:F0}"];
        }

        /// <summary>Returns the texts with these keys, one per line.</summary>
        private static string JoinTexts(IEnumerable<string?> keys)
        {
            IEnumerable<string> texts = keys.OfType<string>().Select(ConfigDataMgr.Instance.GetLanguageSetting);
            return string.Join('\n', texts.Select(text => text.Replace('|', ' ')));
        }
    }
}
