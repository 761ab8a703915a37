using UIPrefab;
using static VelkGame.EMBuildingType;

namespace UIPrefab
{
    public partial class UI_BuildingInfoItem
    {
        private const float MinHeight = 56, LineHeight = 31, ColumnWidth = 250, TotalWidth = 520;

        /// <summary>Shows the values of a level, or the buildings that it unlocks.</summary>
        internal void Show(int level, int currentLevel, string[] values, List<CityBuildingBuildConfig> unlocked)
        {
            SkiaSharp.SKColor color = level == currentLevel ? ComDef.InfoCurrColor : ComDef.InfoLockedColor;
            m_Here.Visible = level == currentLevel;
            m_Value1.Text = CityTexts.FormatLevel(level);
            m_Value2.Text = values is [{ Length: > 0 } value, ..] ? value : unlocked.Count == 0 ? Texts.NothingYet : "";
            m_Value3.Text = values.ElementAtOrDefault(1) ?? "";
            m_Value2.Width = values.Length > 1 ? ColumnWidth : TotalWidth;
            m_Value1.Color = m_Value2.Color = m_Value3.Color = color;
            m_ValueLvInfo.SetRowRenderer<UI_BuildingInfoUnlock>((index, building) =>
            {
                building.m_Icon.Icon = unlocked[index].Resource;
                building.m_Name.Text = unlocked[index].Name;
                building.m_Name.Color = color;
            });
            m_ValueLvInfo.ItemCount = unlocked.Count;
            m_ValueLvInfo.ResizeToFit();
            int lines = values.Select(value => value.Count(letter => letter == '\n') + 1).DefaultIfEmpty().Max();
            Height = Math.Max(MinHeight, Math.Max((lines + 1) * LineHeight, m_ValueLvInfo.Height + 8));
        }
    }
}

namespace VelkGame
{
    /// <summary>Returns the texts for the table of a building's levels.</summary>
    internal static class LevelTable
    {
        /// <summary>Returns the titles of the columns after the level.</summary>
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

        /// <summary>Returns the contents of these columns for a level.</summary>
        public static string[] GetValues(EMBuildingType type, CityBuildingLevelUpConfig level)
        {
            ConfigDataMgr config = ConfigDataMgr.Instance;
            string effect = level.Efficacy;
            return type switch
            {
                MainCastle when config.GetUnlockBuildingByLevel(level.BuildLv).Count == 0 =>
                    [Localize(Texts.CityCastleLimit, level.BuildLv)],
                MainCastle or WorkShop => [],
                Market => [.. CityUtil.GetInt(effect).Take(1).Select(limit => $"{limit}")],
                AdvBuilding =>
                    [.. CityUtil.GetIntIntInt(effect).Take(1).Select(rest => Duration.Full(rest.m_Key1))],
                Arena => [JoinLines(CityUtil.GetInt(effect).Select(id => config.NewBuffListConfigs.Value?[id]?.Describe))],
                HeroTrainingCamp or SoldierTrainingCamp =>
                    [JoinLines(config.GetUnlockTrainingByTypeLevel((int)type, level.BuildLv).Select(unit => unit.TrainingName))],
                ResearchInstitute => [JoinLines(config.GetUnlockAcademyByLevel(level.BuildLv).Select(technology => technology.Name))],
                Warehouse => [.. CityUtil.GetIntFloat(effect).Take(1).SelectMany(FormatStorage)],
                _ => [.. CityUtil.GetIntInt(effect).Take(1)
                    .SelectMany(pair => (string[])[$"{pair.m_Key}", $"{pair.m_Value}"])],
            };
        }

        private static string[] FormatStorage(IntFloat storage)
        {
            CityBonuses bonuses = PlayerContext.Instance.cityData.Bonuses;
            double held = (1.0 + bonuses.StorageBonus) * storage.m_Key;
            double safe = ((double)storage.m_Value + bonuses.ProtectedStorageBonus) * storage.m_Key;
            return [$"{held:F0}", $"{safe:F0}"];
        }

        private static string JoinLines(IEnumerable<string?> keys) => string.Join('\n',
            from key in keys.OfType<string>() select ConfigDataMgr.Instance.GetLanguageSetting(key).Replace('|', ' '));
    }
}
