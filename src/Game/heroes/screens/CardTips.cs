using CardTips;

namespace CardTips
{
    public partial class UI_CardTipsPanel
    {
        /// <summary>Opens a large card of a hero.</summary>
        /// <param name="ad">Promotional text to show instead of the hero's battle cry; empty for none.</param>
        /// <param name="callBack">Called when the card has been closed.</param>
        public static void Open(HeroDevelopData data, string ad, Action? callBack) =>
            UIManager.Instance.Open(ComDef.CardTipsUITask, push: false, ("card", data), ("ad", ad), ("closed", callBack));

        public static void Open(SoldierDevelopData data) =>
            UIManager.Instance.Open(ComDef.CardTipsUITask, push: false, ("card", data));

        /// <summary>Opens a card that shows a hero or soldier at its initial level, even if the player doesn't have it.</summary>
        public static void Open(int configId, EMCardType type, string ad)
        {
            if (type == EMCardType.soldier && ConfigDataMgr.Instance.GetSoldierListConfig4ID(configId) is { } soldier)
                Open(new SoldierDevelopData(0, soldier, ConfigDataMgr.Instance));
            else if (type == EMCardType.hero && ConfigDataMgr.Instance.GetRoleListConfig4ID(configId) is { } hero)
                Open(new HeroDevelopData(0, hero, HeroOwner.Player), ad, null);
        }
    }

    public partial class UI_HeroCardPanel
    {
        private static readonly (FightPropertyType Type, string Icon)[] MainAttributes =
        [
            (FightPropertyType.Attack, "Property_1"),
            (FightPropertyType.Defense, "Property_2"),
            (FightPropertyType.Life, "Property_3"),
        ];

        /// <param name="ad">Promotional text to show instead of the hero's battle cry; empty for none.</param>
        public void SetData(HeroDevelopData data, string ad)
        {
            ShowBackground(data.m_Element);
            m_Hero.Url = PathUtil.GetCommonIconURL(data.m_ModelListConfig?.Resource + ".whole");
            m_SSR.Url = PathUtil.GetSSRURL(data.m_Rating + "_l");
            m_Race.Url = ElementLook.GetIcon(data.m_Element);
            m_Quality.Url = PathUtil.GetQualityURL(data.m_Quality);
            m_HeroName.Text = data.m_Name;
            m_Level.Text = data.m_Level.ToString();
            m_Star.ShowStars(data.m_Stars);

            bool hasAd = ad != "";
            m_AdText.Text = ad;
            m_AdText.Visible = hasAd;
            m_Cry.Text = hasAd ? "" : DevelopTexts.GetVoiceLine(data, "Cry");

            m_HeroAttributes.SetRowRenderer<UI_HeroAttributes>((index, row) => ShowAttribute(row, data, index));
            m_HeroAttributes.ItemCount = MainAttributes.Length;
            ShowSkill(data.m_ActiveSkill);
        }

        /// <summary>Shows the card in the color of an element. The names of its pictures contain that color in Chinese.</summary>
        private void ShowBackground(int element)
        {
            char color = ElementLook.GetCardColorName(element);
            m_HeroCard1.Url = $"ui://CardTips/英雄卡{color}1";
            m_HeroCard.m_HeroCard.Url = $"ui://CardTips/英雄卡{color}";
            m_HeroCard.m_Line.Url = $"ui://CardTips/{color}线大";
            FXManager.ShowEffectAtPackage("fx_UI_cark01_" + ElementLook.GetPalette(element), m_Effect, scale: 2.4f);
        }

        private static void ShowAttribute(UI_HeroAttributes row, HeroDevelopData data, int index)
        {
            StaticUtil.SetPropertIcon(row.m_PropertyIcon1, MainAttributes[index].Icon, data.m_Element);
            row.m_Property1.Text = data.GetPorp(MainAttributes[index].Type)?.GetFixedValue() ?? "0";
        }

        private void ShowSkill(HeroSkillData? skill)
        {
            m_SkillIcon.Visible = skill != null;
            m_SkillName.Text = skill?.m_Name ?? "";
            m_SkillText.Text = skill?.GetSkillDesc(isWidget: false) ?? "";
            if (skill != null) m_SkillIcon.m_SkillCellIcon.Refresh(skill);
        }
    }

    public partial class UI_SoldierCardPanel
    {
        private const float BottomMargin = 32;

        public void SetData(SoldierDevelopData data)
        {
            // The names of the card's pictures contain the color of the element in Chinese.
            char color = ElementLook.GetCardColorName(data.m_Element);
            m_Frame.Url = $"ui://CardTips/英雄卡{color}1";
            m_ElementBG.Url = PathUtil.GetCommonIconURL("ElementBG" + data.m_Element);
            m_Line.Url = $"ui://CardTips/{color}线";
            m_Light.m_Img.Tint = ColorUtil.GetSoldierEffColorByElement(data.m_Element);
            m_Soldier.Url = PathUtil.GetCommonIconURL(data.m_HeadSprite + ".whole");

            m_SSR.Url = PathUtil.GetSSRURL(data.m_Rating + "_l");
            m_Race.Url = ElementLook.GetIcon(data.m_Element);
            m_SoldierName.Text = data.m_Name;
            m_Level.Text = data.m_Level.ToString();
            m_Star.ShowStars(data.m_Stars);
            ShowBonuses(data);
        }

        /// <summary>Lists the bonuses that the soldier gives to its hero, and adjusts the card's height to the list.</summary>
        private void ShowBonuses(SoldierDevelopData data)
        {
            m_AttributesList.RemoveAllItems();
            foreach (FightPropertyType type in data.m_PropDic.Types)
            {
                AddBonusRow(data, type, data.GetShowValue(type, needNoDecimal: true));
                AddBonusRow(data, type, data.GetShowRate(type, needNoDecimal: true));
            }
            m_AttributesList.ResizeToFit();
            Height = m_AttributesList.Y + m_AttributesList.Height + BottomMargin;
        }

        /// <param name="bonus">The formatted bonus, or null if there's none.</param>
        private void AddBonusRow(SoldierDevelopData data, FightPropertyType type, StringString? bonus)
        {
            if (bonus == null) return;

            bool isAmount = bonus.m_Key == SoldierDevelopData.AmountKey;
            string picture = PathUtil.GetPropPathById((int)type, isAmount);
            if (picture == "") return;

            var row = (UI_Attributes)m_AttributesList.AddItem();
            StaticUtil.SetPropertIcon_path(row.m_PropertyIcon1, picture, data.m_Element);
            row.m_Property1.Text = "+" + bonus.m_Value;
        }
    }
}

namespace Develop
{
    public partial class UI_SkillCellIcon
    {
        /// <summary>Shows a skill. If the skill is locked, also shows how many stars the hero needs to unlock it.</summary>
        public void Refresh(HeroSkillData skill)
        {
            bool isUnlocked = skill.m_UnlockState;
            m_Icon.Url = PathUtil.GetCommonIconURL(skill.m_Icon);
            m_Icon.Grayed = m_lock.Visible = m_UnlockTips.Visible = !isUnlocked;
            m_UnlockTips.Text = Localize(Texts.UnlocksAtStars, skill.m_UnlockStar);
            m_Level.Visible = isUnlocked;
            m_Level.Text = skill.m_Level.ToString();
            m_SpecialGroup.Visible = skill.m_SkillType == EMSkillType.ActiveSkill;
        }
    }
}

namespace VelkGame
{
    /// <summary>A large card of a hero or soldier. Tapping outside the card closes it.</summary>
    [Screen(ComDef.CardTipsUITask, Order = 3, Modal = true)]
    public sealed class CardTipsUITask(string name) : PanelTask<UI_CardTipsPanel>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.m_Bg.Clicked.Set(() =>
            {
                var closed = GetClassParam<Action>("closed");
                Close();
                closed?.Invoke();
            });
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            HeroDevelopData? hero = GetClassParam<HeroDevelopData>("card");
            SoldierDevelopData? soldier = GetClassParam<SoldierDevelopData>("card");
            panel.m_HeroCard.Visible = hero != null;
            panel.m_SoldierCard.Visible = soldier != null;
            if (hero != null) panel.m_HeroCard.SetData(hero, GetClassParam<string>("ad") ?? "");
            if (soldier != null) panel.m_SoldierCard.SetData(soldier);
        }
    }
}
