using Common;
using Develop;

namespace Develop
{
    public partial class UI_EquipmentPanel : IClosablePanel
    {
        /// <summary>The equipment slot that the panel shows, or null if it shows what a promotion requires.</summary>
        private EquipmentData? _slot;

        /// <summary>The hero to promote, or null if the panel shows an equipment slot.</summary>
        private HeroDevelopData? _hero;

        private int _heroUid;

        private static DevelopModel Model => PlayerContext.Instance.developModel;

        public void Init(Action close)
        {
            Button[] closeButtons =
            [
                m_EquipmentInfo.m_Btn_Close, m_EquipmentInfo.m_BtnConfirm, m_CanQuickQualityUp.m_Btn_Close,
                m_NoQuickQualityUp.m_Btn_Close, m_NoQuickQualityUp.m_BtnConfirm,
            ];
            foreach (Button button in closeButtons) button.Clicked.Set(close);

            m_EquipmentInfo.m_BtnEquip.Clicked.Set(() => Model.OnEquipEquipment(_heroUid, _slot!));
            m_EquipmentInfo.m_BtnCompose.Clicked.Set(() => OpenCrafting(_slot!));
            m_CanQuickQualityUp.m_BtnQualityUp.Clicked.Set(() =>
            {
                if (!Model.CheckCanPay(m_CanQuickQualityUp.Price)) return;

                close();
                Model.FastHeroUpQuality(_heroUid);
            });
            m_EquipmentCompose.OnLeave = () =>
            {
                m_view.SelectedPage = _slot != null ? "info" : "lack";
                Refresh();
            };
        }

        /// <summary>Shows the item for an equipment slot.</summary>
        public void OpenEquipmentSlot(int heroUid, EquipmentData slot)
        {
            _heroUid = heroUid;
            _slot = slot;
            _hero = null;
            m_view.SelectedPage = "info";
            Refresh();
        }

        /// <summary>Shows what a hero needs for the next quality. If the player has everything, offers the promotion.</summary>
        public void OpenPromotion(HeroDevelopData hero)
        {
            _heroUid = hero.m_Uid;
            _slot = null;
            _hero = hero;
            m_view.SelectedPage = "lack";
            Refresh();
        }

        /// <summary>
        /// Updates how many of the required items the player has. Offers the promotion as soon as none are missing.
        /// </summary>
        public void Refresh()
        {
            if (_slot != null) m_EquipmentInfo.Show(_slot, isCrafting: IsCrafting);

            // Don't update the numbers of items during the crafting animation. This method is called again when it's finished.
            bool isAnimating = IsCrafting && m_EquipmentCompose.IsAnimating;
            if (isAnimating) return;

            if (_hero != null) ShowPromotion(_hero);
            // Check this after ShowPromotion, which hides the recipe if the hero can be promoted now.
            if (IsCrafting) m_EquipmentCompose.Refresh();
        }

        public void ShowCraftedItem()
        {
            m_EquipmentCompose.PlayCraftingAnimation(onFinished: Refresh);
            Refresh();
        }

        private bool IsCrafting => m_view.SelectedPage is "info-compose" or "lack-compose";

        private void ShowPromotion(HeroDevelopData hero)
        {
            bool hasEverything = PlayerContext.Instance.m_DevelopData.GetHeroEquipmentAllHas(hero, out _);
            if (hasEverything)
            {
                m_view.SelectedPage = "offer";
                m_CanQuickQualityUp.Show(hero);
            }
            else
            {
                if (m_view.SelectedPage == "offer") m_view.SelectedPage = "lack";
                m_NoQuickQualityUp.Show(hero, OpenCrafting);
            }
        }

        private void OpenCrafting(EquipmentData item)
        {
            m_view.SelectedPage = _slot != null ? "info-compose" : "lack-compose";
            m_EquipmentCompose.Open(_heroUid, item);
            Refresh();
        }
    }

    public partial class UI_EquipmentInfo
    {
        private const string BonusColor = "5B9F44";

        /// <param name="isCrafting">Whether the panel also shows how to craft the item.</param>
        public void Show(EquipmentData slot, bool isCrafting)
        {
            m_ItemCell.Refresh(slot.m_EquipmentID, count: 0, showCount: false, showName: false);
            m_ItemCell.Touchable = false;
            m_Name.Text = slot.m_Name;
            string countColor = slot.m_CurrNum == 0 ? DevelopTexts.NotEnoughColor : DevelopTexts.NormalColor;
            m_CurrNum.Text = Localize(Texts.OwnedOf) + " " + ColorUtil.AddColorF(slot.m_CurrNum, countColor);
            m_PropDesc.Text = string.Join("    ", slot.m_EquipmentPropList.Select(FormatBonus));
            UpdateButtons(slot, isCrafting);
        }

        /// <summary>Shows one of three buttons: to close the panel, to equip the hero, or to see how to get the item.</summary>
        private void UpdateButtons(EquipmentData slot, bool isCrafting)
        {
            bool isOwned = slot.m_State == EMEquipmentState.HasEquipment;
            bool hasRecipe = slot.m_ComposeList.Count > 0;
            bool isRecipeOpen = isCrafting && hasRecipe;
            bool showEquipButton = isOwned || isRecipeOpen;
            m_BtnConfirm.Visible = slot.m_Equiped;
            m_BtnEquip.Visible = !slot.m_Equiped && showEquipButton;
            m_BtnEquip.SetLockReason(isOwned ? null : nameof(RESULT.FAIL_EQUIP_NO_ENOUGH));
            m_BtnCompose.Visible = !slot.m_Equiped && !showEquipButton;
            m_BtnCompose.Text = Localize(hasRecipe ? Texts.Craft : Texts.Find);
        }

        private static string FormatBonus(IntIntFloat bonus)
        {
            string attribute = DevelopTexts.GetAttributeName((FightPropertyType)bonus.m_Key1);
            string value = ColorUtil.AddColorF(CityUtil.GetFightPropertyShowModel(bonus), BonusColor);
            // Allow line breaks only between two bonuses.
            return $"{attribute} +".Replace(' ', '\u00A0') + value;
        }
    }

    public partial class UI_CanQuickQualityUp
    {
        private const string HeroNameColor = "009DF0";

        public int Price { get; private set; }

        public void Show(HeroDevelopData hero)
        {
            List<IntInt> items = PlayerContext.Instance.m_DevelopData.GetFastQualityUpCost(hero, out int coins);
            Price = coins;

            string heroName = ColorUtil.AddColorF(hero.m_Name, HeroNameColor);
            string gains = ColorUtil.AddColorF(DescribeNextQuality(hero), DevelopTexts.GainColor);
            m_WarningTips.Text = Localize(Texts.AskEquipAndRaise, heroName) + "\n" + gains;
            m_LevelInfo.Text = DevelopTexts.DescribeLevelProgress(hero);
            m_ItemList.ShowRequiredItems(items, onTap: null);
            m_EquipEnoughTips.Visible = items.Count == 0;
            m_Price.Visible = m_CostIcon.Visible = coins > 0;
            m_Price.Text = DevelopTexts.FormatPrice(coins);

            bool canPay = PlayerContext.UserBase.Coin >= coins;
            if (hero.AtTopLevel) m_BtnQualityUp.SetLockReason(null);
            else m_BtnQualityUp.SetLockReason(() => OpenLevelUp(hero));
            m_BtnQualityUp.Grayed = !canPay;
            m_Glow.Visible = hero.AtTopLevel && canPay;
        }

        private static string DescribeNextQuality(HeroDevelopData hero)
        {
            int nextQuality = hero.m_Quality + 1;
            int maxLevel = ConfigDataMgr.Instance.GetTopLevelByRatingQuality(hero.m_Rating, nextQuality);
            bool unlocksDraug = hero.m_HeroDraugList.Exists(draug => draug.IsNewlyUnlockedAtQuality(nextQuality));
            return Localize(unlocksDraug ? Texts.QualityBringsDraug : Texts.QualityBrings, maxLevel);
        }

        private static void OpenLevelUp(HeroDevelopData hero)
        {
            TipsUtil.OpenTips(nameof(RESULT.FAIL_HERO_NOT_UPMAX));
            PlayerContext.Instance.developModel.OnClickHeroAddExp(hero.m_Uid);
        }
    }

    public partial class UI_NoQuickQualityUp
    {
        /// <param name="onItemTapped">Called when the player taps a missing item, to show how to get it.</param>
        public void Show(HeroDevelopData hero, Action<EquipmentData> onItemTapped)
        {
            PlayerContext.Instance.m_DevelopData.GetHeroEquipmentAllHas(hero, out List<IntInt> missing);
            m_LevelInfo.Text = DevelopTexts.DescribeLevelProgress(hero);
            m_NoItemTips.Visible = missing.Count == 0;
            m_ItemList.ShowRequiredItems(missing, onTap: item => onItemTapped(CreateMissingItem(item.m_Key, item.m_Value)));
        }

        private static EquipmentData CreateMissingItem(int itemId, int missingCount)
        {
            var item = new EquipmentData(orderId: -1, itemId, needNum: missingCount, ConfigDataMgr.Instance);
            // Items with a recipe are crafted in this number. For all others, the results of sweeps show how many the player has
            // and needs in total.
            bool hasRecipe = item.m_ComposeList.Count > 0;
            if (!hasRecipe) item.m_NeedNum += item.m_CurrNum;
            return item;
        }
    }
}

namespace VelkGame
{
    /// <summary>Shows the item for an equipment slot and how to get it, or what a hero needs for the next quality.</summary>
    [Screen(ComDef.DevelopEquipmentUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class DevelopEquipmentUITask(string name) : PanelTask<UI_EquipmentPanel>(name)
    {
        protected override void OnOpened() =>
            EventManager.AddListenerT(DevelopEvents.ItemCrafted, panel.ShowCraftedItem, Scope);

        protected override void StartUpdateView()
        {
            if (IsReturning)
            {
                Refresh();
                return;
            }

            if (GetClassParam<EquipmentData>("Equipment") is { } slot)
            {
                panel.OpenEquipmentSlot(GetStructParam<int>("EquipmentUID"), slot);
                return;
            }

            // The parameter is called "Fast" if the player can craft the missing equipment. The panel checks that itself, so
            // accept both names.
            HeroDevelopData? hero = GetClassParam<HeroDevelopData>("Fast") ?? GetClassParam<HeroDevelopData>("NoFast");
            if (hero != null) panel.OpenPromotion(hero);
        }

        public override void Refresh() => panel.Refresh();

        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) =>
            funcStrEx == "BySubName" && paramStr.Split(';') is ["CanQualityUp", var child, ..]
                ? panel.m_CanQuickQualityUp.FindDeep(child) : null;
    }
}
