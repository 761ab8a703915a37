using System.Globalization;
using Common;
using Develop;

namespace Develop
{
    public partial class UI_RelationPanel
    {
        /// <summary>Lists the bonds of a hero, first only their names and then all details.</summary>
        public void Show(HeroDevelopData hero)
        {
            List<HeroRelationData> bonds = hero.m_RelationList;
            m_NameList.SetRowRenderer<UI_RelationCell>((index, row) => row.m_Name.Text = ColorUtil.AddColorF(
                DevelopTexts.BondName(bonds[index]),
                bonds[index].m_CurrLevel > 0 ? DevelopTexts.EnoughColor : DevelopTexts.GrayColor));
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
            int level = bond.m_CurrLevel;
            bool connectsHeroes = bond.m_Type == EMRelationType.RelationStar;
            List<(int Level, IntIntFloat Bonus)> bonuses =
                [.. bond.m_LevelConfigDic.Select(row => (row.Key, CityUtil.GetFirstIntIntFloat(row.Value.Attribute)))];
            string attribute = bonuses is [.., var top] ? DevelopTexts.Attribute((FightPropertyType)top.Bonus.m_Key1) : "";
            m_open.SelectedPage = level > 0 ? "yes" : "no";
            m_NameLevel.Text = ColorUtil.AddColorF(DevelopTexts.BondName(bond), level > 0 ? "D2DFF1" : DevelopTexts.GrayColor);
            m_LevelUpTips.Text =
                !connectsHeroes ? attribute
                : level < 1 ? ""
                : !bond.m_LevelConfigDic.TryGetValue(level + 1, out RoleRelationLevelConfig? next)
                    ? Localize(Texts.MaximumReached)
                : Localize(Texts.NextBondLevelAtStars, "#E1CB7F", next.Value);

            // If there are too many levels, show those around the current one.
            int first = Math.Clamp(level - 1 - MaxBonuses / 2, 0, Math.Max(0, bonuses.Count - MaxBonuses));
            IEnumerable<string> shown = bonuses.Skip(first).Take(MaxBonuses).Select(row => ColorUtil.AddColorF(
                DevelopTexts.BondBonus(row.Bonus), row.Level == level ? DevelopTexts.GainColor : OtherLevelColor));
            if (first > 0) shown = shown.Prepend("…");
            if (first + MaxBonuses < bonuses.Count) shown = shown.Append("…");
            m_PropInfo.Text = "(" + string.Join(ColorUtil.AddColorF("/", OtherLevelColor), shown) + ")";
            m_RelationInfo.Visible = m_ItemList.Visible = connectsHeroes;
            if (!connectsHeroes) return;
            m_RelationInfo.Text = DevelopTexts.ListBondHeroes(bond) + attribute;
            ShowHeroes(bond);
        }

        /// <summary>
        /// Shows the hero, a plus sign, and the other heroes of the bond. Those that the player doesn't have are gray.
        /// </summary>
        private void ShowHeroes(HeroRelationData bond)
        {
            // null is the plus sign.
            List<HeroDevelopData?> members = [];
            if (Owned.GetHero(bond.m_HeroUid, out HeroDevelopData? self)) members.AddRange([self, null]);
            members.AddRange(
                from roleId in CityUtil.GetInt(bond.m_Config?.Value)
                where roleId != bond.m_CurrHeroConfigID
                let hero = Owned.GetMostStarHeroByRoleId(roleId)
                    ?? (Owned.GetNotOwnedHero(roleId) is { } missing ? new(-1, missing.m_Config, HeroOwner.Player) : null)
                where hero != null
                select hero);
            List heroes = m_ItemList.m_HeroList;
            heroes.ItemProvider = index => members[index] == null ? "ui://Develop/RelationAdd" : "";
            heroes.ItemRenderer = (index, node) =>
            {
                if (members[index] is not { } hero) return;
                var cell = (UI_HeroCell)node;
                cell.ShowPortrait(hero.m_Icon, hero.m_Element, hero.m_Stars);
                cell.Grayed = hero.m_Uid < 0;
                cell.Clicked.Set(() => CardTips.UI_CardTipsPanel.Open(hero, "", null));
            };
            heroes.ItemCount = members.Count;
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

        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) =>
            !int.TryParse(paramStr, CultureInfo.InvariantCulture, out int index) ? null : funcStrEx switch
            {
                "RelationItem" => panel.m_ItemList.Item(index),
                "BtnBack" => panel.m_BtnBack,
                _ => null,
            };
    }
}
