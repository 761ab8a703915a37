using Common;
using UIPrefab;

namespace UIPrefab
{
    /// <summary>Introduces a new hero or soldier, or lists new items.</summary>
    public partial class UI_LuckyObtainTips : IClosablePanel
    {
        private const double HintDelay = 1.6;
        private const float FigureScale = 2.2f;

        private Scope _entrance = new();
        private Figure? _figure;

        public void Init(Action close) => m_bg.Clicked.Set(() =>
        {
            // During a new hero's entrance, the first tap only shows the hint for closing.
            if (m_CloseText.Alpha > 0) close();
            else ShowHint();
        });

        public void Show(LuckyTurnData card)
        {
            ShowSection(card.heroDevelopData != null, card.soldierDevelopData != null);
            if (card.heroDevelopData is { } hero)
            {
                m_HeroName.Text = hero.m_Name;
                m_HeroName_SSRIcon.Icon = PathUtil.GetSSRURL(hero.m_Rating + "_l");
                ShowStars(m_hero_StartList, hero.m_Stars);
                bool isKnown = card.type == EMLuckyItemType.Hero_Debris;
                m_Words.Text = isKnown ? Texts.HeroFragments : Texts.LuckyNewHero;
                m_HeroText.Text = isKnown
                    ? Localize(Texts.FragmentCount,
                        ColorUtil.AddColorF(card.serverItem.count, "EDD897"))
                    : DevelopTexts.GetVoiceLine(hero, "Drawn");
                ShowFigure(hero);
                if (!isKnown) DelayHint();
                EventManager.Brocast(EventNameConstant.EventOnLuckyObtainTipsHeroModeOpen);
            }
            else if (card.soldierDevelopData is { } soldier)
            {
                m_SoldierName.Text = soldier.m_Name + (card.serverItem.count > 1 ? $" x{card.serverItem.count}" : "");
                m_soldier_SSRIcon.Icon = PathUtil.GetSSRURL(soldier.m_Rating + "_l");
                ShowStars(m_soldier_StartList, soldier.m_Stars);
                bool isAlone = card.serverItem.count == 1;
                m_SoldierWords.Text = isAlone ? Texts.LuckyNewSoldierOne : Texts.LuckyNewSoldier;
                foreach (Loader figure in m_SoldierList.Children.Cast<Loader>())
                {
                    figure.Url = PathUtil.GetCommonIconURL(soldier.m_HeadSprite + ".whole");
                    // The last figure stands in front. It's the only one for a single soldier, and hidden if there are two.
                    figure.Visible = card.serverItem.count > 2 || isAlone == (figure == m_SoldierList.Children[^1]);
                }
                FXManager.ShowEffectAtPackage($"fx_UI_shibing_0{soldier.m_Element}", m_Element, scale: 3);
                AnimateSize(m_SoldierList, 1.8f, 0.4);
                AnimateSize(m_soldier_Title, 2, 0.3);
            }
        }

        public void Show(IReadOnlyList<LuckyTurnData> cards)
        {
            ShowSection(isHero: false, isSoldier: false);
            m_items.SetRowRenderer<UI_LuckyRwardItem>((index, cell) =>
            {
                cell.m_itemCell.Refresh(
                    cards[index].serverItem.configId, cards[index].serverItem.count, showCount: true, showName: false);
                cell.m_NameText.Text = cards[index].itemListConfig?.Name ?? "";
            });
            m_items.ItemCount = cards.Count;
            AnimateSize(m_ItemPanel_Title, 2, 0.3);
        }

        private void ShowSection(bool isHero, bool isSoldier)
        {
            _entrance.Dispose();
            _entrance = Scope.Own(new Scope());
            _figure?.Dispose();
            _figure = null;
            m_hero.Visible = m_HeroName.Visible = m_HeroText.Visible = isHero;
            m_soldier.Visible = m_SoldierName.Visible = isSoldier;
            m_ItemPanel.Visible = m_items.Visible = !isHero && !isSoldier;
            m_CloseText.Alpha = 1;
            SoundManager.Instance.Play2DSound("ch_hero_compose");
            Node title = isHero ? m_hero_Title : isSoldier ? m_soldier_Title : m_ItemPanel_Title;
            m_Joy.Y = title.Y + title.Height / 2;
            FXManager.ShowEffectAtPackage("fx_UI_Congratulations", m_Joy, scale: 2);
        }

        private void ShowFigure(HeroDevelopData hero)
        {
            AnimateSize(m_hero_Title, 2, 0.3);
            if (hero.m_ModelListConfig is not { } model) return;
            _figure = new Figure(model.ResourceUI);
            _figure.SetScale(FigureScale, FigureScale);
            m_Model.SetContent(_figure);
            _figure.Play("Ui");
            SoundManager.Instance.PlayVO(model.ShowVoice);
        }

        /// <summary>Delays the hint for closing, so that the player looks at the new hero first.</summary>
        private void DelayHint()
        {
            m_CloseText.Alpha = 0;
            App.Current.After(HintDelay, ShowHint, _entrance);
        }

        private void ShowHint() => m_CloseText.FadeTo(1, 0.2);

        private static void AnimateSize(Node node, float startScale, double seconds)
        {
            node.SetScale(startScale, startScale);
            node.ScaleTo(1, seconds);
        }

        private static void ShowStars(Group slots, int count)
        {
            for (int i = 0; i < slots.ChildCount; i++) slots.ChildAt(i).Visible = i < count;
        }
    }
}

namespace VelkGame
{
    /// <summary>The pop-up that celebrates new heroes, soldiers and items.</summary>
    [Screen(ComDef.LuckyObtainTipsUITask, Order = 3, ResourceBar = ResourceLabShowType.Hide)]
    public sealed class LuckyObtainTipsUITask(string name) : PanelTask<UI_LuckyObtainTips>(name)
    {
        protected override void StartUpdateView()
        {
            if (GetClassParam<LuckyTurnData>("card") is { } card) panel.Show(card);
            else panel.Show(GetClassParam<IReadOnlyList<LuckyTurnData>>("cards") ?? []);
        }

        protected override void OnOpened() => UpdateBackground(true);

        protected override void OnPause()
        {
            base.OnPause();
            if (!m_GOCreated) return;
            // Another new hero or soldier may be shown right away.
            App.Current.After(0, () => UpdateBackground(UIManager.Instance.IsUIShow(Name)), PlayerContext.Instance.Session);
        }

        /// <summary>
        /// Hides or shows the city's menus and the training screen, which would distract from the new hero or soldier.
        /// </summary>
        private static void UpdateBackground(bool isHidden)
        {
            UIManager screens = UIManager.Instance;
            if (screens.GetTaskBaseByName(ComDef.TrainingUITask)?.mWindow?.Content is { } camp) camp.Visible = !isHidden;
            if (screens.MainUITask is not { isInCity: true } main || !screens.IsShowMainUI(false)) return;
            if (isHidden) main.HideMenuAndBottom();
            else main.ShowMenuAndBottom();
        }

        protected override void Close()
        {
            var closed = GetClassParam<Action>("closed");
            SoundManager.Instance.StopVOSound();
            base.Close();
            closed?.Invoke();
        }
    }
}
