/*
 * Fills a page with a hero's details from a single HeroDevelopData, whether the player has the
 * hero or not. The screen class finds or creates that object and passes it to the panel's Open,
 * which stores it, selects the page of the sheet and has UI_DescInfo fill each section in turn. An
 * m_Uid below 1 marks a hero the player doesn't have, which leads to the sheet and the fragment
 * progress. Refresh repeats the drawing with the stored object, so it does nothing until Open has
 * run.
 */
using Develop;

namespace Develop
{
    public partial class UI_HeroDescPanel
    {
        private HeroDevelopData? _hero;

        protected override void OnBuilt()
        {
            // The inner panel has its own page selection that follows this one. Code should
            // therefore change only the outer m_sheet, as the handlers below do, or the two would
            // differ.
            m_sheet.Changed.Add(() => m_DescInfo.m_sheet.SelectedPage = m_sheet.SelectedPage);
            m_DescInfo.m_BtnUp.Clicked.Set(() => m_sheet.SelectedPage = "high");
            m_DescInfo.m_Btn_Down1.Clicked.Set(() => m_sheet.SelectedPage = "low");
            m_DescInfo.m_DescList.DragStarted.Add(drag =>
            {
                // On the other pages the drag goes on and scrolls the list as usual.
                if (m_sheet.SelectedPage != "low") return;

                // Pull the sheet up instead of scrolling the list.
                drag.Stop();
                m_sheet.SelectedPage = "high";
            });
        }

        public void Open(HeroDevelopData hero)
        {
            _hero = hero;
            // The "low" and "high" pages are for a missing hero only. With "owned", the drag
            // handler never pulls the sheet.
            m_sheet.SelectedPage = hero.m_Uid > 0 ? "owned" : "low";
            Refresh();
            // Done only on opening and after the sections are filled, so that a later Refresh
            // doesn't send the reader back to the top.
            m_DescInfo.m_DescList.ScrollToTop();
        }

        public void Refresh()
        {
            if (_hero != null) m_DescInfo.Show(_hero);
        }
    }

    public partial class UI_DescInfo
    {
        /// <summary>
        /// The sections are found by their position in m_DescList. The casts fail at run time if
        /// the list's children are reordered, so both have to be changed together.
        /// </summary>
        public void Show(HeroDevelopData hero)
        {
            if (hero.m_Uid < 1) ShowFragments(hero);
            ((UI_PropDescCell)m_DescList.ChildAt(0)).Show(hero);
            ((UI_RelationDescCell)m_DescList.ChildAt(1)).Show(hero);
            ((UI_SkillDescCell)m_DescList.ChildAt(2)).Show(hero);
            ((UI_DraugDescCell)m_DescList.ChildAt(3)).Show(hero);
            ((UI_IntroductionCell)m_DescList.ChildAt(4)).m_Desc.Text = hero.m_Desc;
        }

        private void ShowFragments(HeroDevelopData hero)
        {
            // The bar, the text and the link for getting more all use this one number, so they
            // agree.
            int needed = ProgressionRules.GetFragmentsToCompose(ConfigDataMgr.Instance, hero.m_RoleListConfig);
            m_HeroCell.ShowPortrait(hero.m_Icon, hero.m_Element, stars: 0);
            m_HeroCell.m_IsFragment.Visible = true;
            m_FragmentProgress.Max = needed;
            m_FragmentProgress.Value = hero.FragmentNum;
            m_Experience.Text = DevelopTexts.FormatOwnedAndNeeded(hero.FragmentNum, needed);
            m_BtnGet.Clicked.Set(() => PlayerContext.Instance.developModel.OpenGetItem(hero.m_FragmentID, needed));
        }
    }

    public partial class UI_PropDescCell
    {
        public void Show(HeroDevelopData hero)
        {
            m_PowerValue.Text = $"{hero.m_Power}";
            m_LvValue.Text = $"{hero.m_Level}";
            ShowMainAttribute(hero, FightPropertyType.Attack, m_Attack, m_AttackValue);
            ShowMainAttribute(hero, FightPropertyType.Defense, m_Defense, m_DefenseValue);
            ShowMainAttribute(hero, FightPropertyType.Life, m_Life, m_LifeValue);

            // Filtered once into a list of its own, because the row index has to match the shown
            // attributes and not the whole dictionary.
            List<DevelopPropertyItem> others = [.. hero.m_PropertyDic.Values.Where(IsInAttributeList)];
            m_ItemList.SetRowRenderer<UI_PropItem>((index, row) =>
            {
                row.m_Name.Text = others[index].m_Name;
                row.m_Value.Text = others[index].GetFixedValue();
            });
            m_ItemList.ItemCount = others.Count;
            // Comes after the count is set, since the fitting size depends on the number of rows.
            m_ItemList.ResizeToFit();
        }

        private static void ShowMainAttribute(HeroDevelopData hero, FightPropertyType type, Text name, Text value)
        {
            name.Text = DevelopTexts.GetAttributeName(type);
            // A hero without this attribute shows 0 instead of an empty text.
            value.Text = hero.GetPorp(type)?.GetFixedValue() ?? "0";
        }

        /// <summary>Whether an attribute is in the list below the main attributes.</summary>
        private static bool IsInAttributeList(DevelopPropertyItem attribute)
        {
            // Checked before the test flag, so that a main attribute isn't listed twice even when
            // m_IsInfoTest shows everything else.
            if (HeroDevelopData.MainTypes.Contains(attribute.m_Type)) return false;
            if (PlayerContext.Instance.developModel.m_IsInfoTest) return true;
            return attribute.m_ShowType switch
            {
                EMPropertyShowType.AlwaysShow => true,
                EMPropertyShowType.ShowWhenNotDefault => !attribute.IsDefaultValue,
                _ => false,
            };
        }
    }

    public partial class UI_RelationDescCell
    {
        private const string ActiveNameColor = "44D7F4";
        public void Show(HeroDevelopData hero)
        {
            // Other relation types are left out here, so the row index refers to this filtered
            // list and not to m_RelationList.
            List<HeroRelationData> bonds = hero.m_RelationList.FindAll(bond => bond.m_Type == EMRelationType.RelationStar);
            m_ItemList.SetRowRenderer<UI_RelationInfoItem>((index, row) => ShowBond(bonds[index], row));
            m_ItemList.ItemCount = bonds.Count;
            m_ItemList.ResizeToFit();
        }

        private static void ShowBond(HeroRelationData bond, UI_RelationInfoItem row)
        {
            // If the bond isn't active yet, show the bonus of its first level.
            int level = Math.Max(bond.m_CurrLevel, 1);
            // For a bond at level 0 this reads the config of level 1. If there is no config for
            // the level, null is passed on. The bonus names its attribute in m_Key1, which is why
            // that is cast below.
            IntIntFloat bonus = CityUtil.GetFirstIntIntFloat(bond.m_LevelConfigDic.GetValueOrDefault(level)?.Attribute);
            string attribute = DevelopTexts.GetAttributeName((FightPropertyType)bonus.m_Key1);

            // Uses the bond's real level, not the raised one above, which is at least 1 and would
            // make every bond look active.
            bool isActive = bond.m_CurrLevel > 0;
            string nameColor = isActive ? ActiveNameColor : DevelopTexts.MissingColor;
            string bonusColor = isActive ? DevelopTexts.GainColor : DevelopTexts.MissingColor;
            row.m_Name.Text = ColorUtil.AddColorF(DevelopTexts.GetBondName(bond) + ": ", nameColor);
            row.m_Desc.Text = DevelopTexts.FormatBondHeroNames(bond) + attribute
                + ColorUtil.AddColorF(" " + DevelopTexts.FormatBondBonus(bonus), bonusColor);
        }
    }

    public partial class UI_SkillDescCell
    {
        public void Show(HeroDevelopData hero)
        {
            m_ItemList.SetRowRenderer<UI_SkillCell>((index, row) =>
            {
                // Each row keeps its own skill, so its click handler opens that skill and not the
                // last one rendered.
                HeroSkillData skill = hero.m_SkillList[index];
                row.m_SkillCellIcon.Refresh(skill);
                row.m_SkillCellIcon.Clicked.Set(() => PlayerContext.Instance.developModel.OpenSkillDesc(skill));
            });
            m_ItemList.ItemCount = hero.m_SkillList.Count;
        }
    }

    public partial class UI_DraugDescCell
    {
        public void Show(HeroDevelopData hero)
        {
            m_ItemList.SetRowRenderer<UI_DraugCell>((index, row) =>
            {
                HeroDraugData draug = hero.m_HeroDraugList[index];
                row.Refresh(draug);
                // Locked draugs have a row too, but without their name. The tap handler is set for
                // both.
                row.m_DraugIcon.m_Name.Visible = draug.m_UnlockState == EMDraugLockState.Unlocked;
                row.m_DraugIcon.m_Name.Text = draug.m_DraugName;
                row.m_DraugIcon.Clicked.Set(() => PlayerContext.Instance.developModel.OpenDraugDesc(draug));
            });
            m_ItemList.ItemCount = hero.m_HeroDraugList.Count;
        }
    }
}

namespace VelkGame
{
    /// <summary>
    /// Shows the details of a hero. They fill the screen if the player has the hero. Otherwise, they're on a sheet that can be
    /// pulled up over the hero's page.
    /// </summary>
    [Screen(ComDef.HeroDescUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class HeroDescUITask(string name) : PanelTask<UI_HeroDescPanel>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.m_DescInfo.m_BtnBack.Clicked.Set(Close);
            panel.m_BtnBackNoHero.Clicked.Set(() =>
            {
                // The details are on a sheet over the hero's page, and this button leaves both.
                Close();
                UIManager.Instance.CloseUI(ComDef.HeroInfoUITask);
            });
            base.OnGameObjectCreate();
        }

        /// <summary>
        /// A hero the player has, given by "HasHero", takes priority. Otherwise "NoHero" names a
        /// missing one, which is first checked against the heroes the player has by now.
        /// </summary>
        protected override void StartUpdateView()
        {
            PlayerContext player = PlayerContext.Instance;
            if (player.m_DevelopData.GetHero(GetStructParam<int>("HasHero"), out HeroDevelopData? hero))
            {
                panel.Open(hero);
                return;
            }

            RoleListConfig? missingHero = GetClassParam<NotOwnedHeroData>("NoHero")?.m_Config;
            // Nothing is opened without a hero, and Refresh copes with that because the panel's
            // _hero may be null.
            if (missingHero == null) return;

            // Searched by role, because the parameter was made for a missing hero and has no uid
            // to search by.
            if (player.m_DevelopData.GetHero4RoleId(missingHero.RoleID, out hero))
            {
                // The player has received this hero in the meantime, for example by following a link from this screen.
                Close();
                player.developModel.OpenHasHeroInfo(hero.m_Uid);
            }
            else
            {
                // Creates a temporary object for display. Its uid of -1 makes Open choose the
                // "low" page and Show add the fragment progress.
                panel.Open(new HeroDevelopData(uid: -1, missingHero, HeroOwner.Player));
            }
        }

        /// <summary>
        /// Redraws the object given to Open without searching for the hero again, so a change of
        /// ownership is noticed only in StartUpdateView.
        /// </summary>
        public override void Refresh() => panel.Refresh();
    }
}
