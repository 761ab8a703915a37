using System.Globalization;
using Common;
using Develop;

namespace Develop
{
    public partial class UI_RelationPanel
    {
        /// <summary>Shows two lists of a hero's bonds: one with only their names, and one with all details.</summary>
        public void Show(HeroDevelopData hero)
        {
            List<HeroRelationData> bonds = hero.m_RelationList;
            m_NameList.SetRowRenderer<UI_RelationCell>((index, row) =>
            {
                bool isActive = bonds[index].m_CurrLevel > 0;
                row.m_Name.Text = ColorUtil.AddColorF(
                    DevelopTexts.GetBondName(bonds[index]), isActive ? DevelopTexts.NormalColor : DevelopTexts.GrayColor);
            });
            m_NameList.ItemCount = bonds.Count;

            m_ItemList.SetRowRenderer<UI_RelationInfoCell>((index, row) => row.Show(bonds[index]));
            m_ItemList.ItemCount = bonds.Count;
        }
    }

    public partial class UI_RelationInfoCell
    {
        private const string OtherLevelColor = DevelopTexts.MissingColor;
        private const int MaxBonuses = 7;

        private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;

        public void Show(HeroRelationData bond)
        {
            m_open.SelectedPage = bond.m_CurrLevel > 0 ? "yes" : "no";
            m_NameLevel.Text = DevelopTexts.FormatBondName(bond);

            List<(int Level, IntIntFloat Bonus)> bonuses = GetBonusesByLevel(bond);
            m_PropInfo.Text = FormatBonusList(bonuses, bond.m_CurrLevel);
            // All levels of a bond improve the same attribute.
            string attribute = "";
            if (bonuses.Count > 0) attribute = DevelopTexts.GetAttributeName((FightPropertyType)bonuses[^1].Bonus.m_Key1);

            bool connectsHeroes = bond.m_Type == EMRelationType.RelationStar;
            m_RelationInfo.Visible = m_ItemList.Visible = connectsHeroes;
            if (connectsHeroes)
            {
                m_LevelUpTips.Text = DescribeNextLevel(bond);
                m_RelationInfo.Text = DevelopTexts.FormatBondHeroNames(bond) + attribute;
                ShowHeroes(bond);
            }
            else
            {
                m_LevelUpTips.Text = attribute;
            }
        }

        private static List<(int Level, IntIntFloat Bonus)> GetBonusesByLevel(HeroRelationData bond)
        {
            List<(int Level, IntIntFloat Bonus)> bonuses = [];
            foreach ((int level, RoleRelationLevelConfig row) in bond.m_LevelConfigDic)
                bonuses.Add((level, CityUtil.GetFirstIntIntFloat(row.Attribute)));
            return bonuses;
        }

        private static string DescribeNextLevel(HeroRelationData bond)
        {
            if (bond.m_CurrLevel < 1) return "";
            return bond.m_LevelConfigDic.TryGetValue(bond.m_CurrLevel + 1, out RoleRelationLevelConfig? next)
                ? Localize(Texts.NextBondLevelAtStars, "#E1CB7F", next.Value)
                : Localize(Texts.MaximumReached);
        }

        /// <summary>Lists the bonuses of a bond's levels, and highlights the bonus of the current level.</summary>
        private static string FormatBonusList(List<(int Level, IntIntFloat Bonus)> bonuses, int currentLevel)
        {
            // If there are too many levels, only show those around the current one.
            int maxSkipped = Math.Max(0, bonuses.Count - MaxBonuses);
            int skipped = Math.Clamp(currentLevel - 1 - MaxBonuses / 2, 0, maxSkipped);

            List<string> texts = [];
            if (skipped > 0) texts.Add("…");
            foreach ((int level, IntIntFloat bonus) in bonuses.Skip(skipped).Take(MaxBonuses))
            {
                string color = level == currentLevel ? DevelopTexts.GainColor : OtherLevelColor;
                texts.Add(ColorUtil.AddColorF(DevelopTexts.FormatBondBonus(bonus), color));
            }
            if (skipped < maxSkipped) texts.Add("…");
            return "(" + string.Join(ColorUtil.AddColorF("/", OtherLevelColor), texts) + ")";
        }

        /// <summary>
        /// Shows the hero, a plus sign, and the other heroes of the bond. Heroes that the player doesn't have are gray.
        /// </summary>
        private void ShowHeroes(HeroRelationData bond)
        {
            List<HeroDevelopData?> members = GetBondMembers(bond);
            List heroes = m_ItemList.m_HeroList;
            // An empty address stands for the list's default cell, which shows a hero.
            heroes.ItemProvider = index => members[index] == null ? "ui://Develop/RelationAdd" : "";
            heroes.ItemRenderer = (index, node) =>
            {
                if (members[index] is not { } hero) return;

                var cell = (UI_HeroCell)node;
                cell.ShowPortrait(hero.m_Icon, hero.m_Element, hero.m_Stars);
                cell.Grayed = hero.m_Uid < 0;
                cell.Clicked.Set(() => CardTips.UI_CardTipsPanel.Open(hero, ad: "", callBack: null));
            };
            heroes.ItemCount = members.Count;
        }

        /// <summary>Returns the heroes to show for a bond. A null stands for the plus sign.</summary>
        private static List<HeroDevelopData?> GetBondMembers(HeroRelationData bond)
        {
            List<HeroDevelopData?> members = [];
            if (Owned.GetHero(bond.m_HeroUid, out HeroDevelopData? self))
            {
                members.Add(self);
                members.Add(null);
            }

            foreach (int roleId in CityUtil.GetInt(bond.m_Config?.Value))
            {
                if (roleId == bond.m_CurrHeroConfigID) continue;

                HeroDevelopData? hero = Owned.GetMostStarHeroByRoleId(roleId);
                if (hero == null && Owned.GetNotOwnedHero(roleId) is { } missing)
                    hero = new HeroDevelopData(uid: -1, missing.m_Config, HeroOwner.Player);
                if (hero != null) members.Add(hero);
            }
            return members;
        }
    }
}

namespace VelkGame
{
    /// <summary>The bonds of a hero, with their levels and bonuses.</summary>
    [Screen(ComDef.RelationUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class RelationUITask(string name) : PanelTask<UI_RelationPanel>(name)
    {
        protected override Node CloseButton => panel.m_BtnBack;

        public override void Refresh()
        {
            if (PlayerContext.Instance.m_DevelopData.GetHero(GetStructParam<int>("Relation"), out HeroDevelopData? hero))
                panel.Show(hero);
        }

        /// <summary>Finds a control that the tutorial points at.</summary>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
        {
            // The tutorial always passes a number, even if the control doesn't need one.
            if (!int.TryParse(paramStr, CultureInfo.InvariantCulture, out int index)) return null;

            return funcStrEx switch
            {
                "RelationItem" => panel.m_ItemList.Item(index),
                "BtnBack" => panel.m_BtnBack,
                _ => null,
            };
        }
    }
}
