using Common;
using UIPrefab;

namespace UIPrefab
{
    /// <summary>Introduces a new hero or soldier, or lists new items.</summary>
    public partial class UI_LuckyObtainTips : IClosablePanel
    {
        /// <summary>Seconds until the hint for closing the pop-up appears, after a new hero's arrival or a tap.</summary>
        private const double CloseHintDelay = 1.6, TapHintDelay = 1;
        private const float FigureScale = 2.2f;

        private Scope _entrance = new();
        private Figure? _figure;

        public void Init(Action close) => m_bg.Clicked.Set(() =>
        {
            // While the hint for closing the pop-up is still hidden, a tap only shows the hint. This takes a moment, so that
            // tapping repeatedly doesn't close the pop-up before the player has seen the new hero.
            if (m_CloseText.Alpha > 0) close();
            else App.Current.After(TapHintDelay, ShowCloseHint, _entrance);
        });

        public void Show(LuckyTurnData card)
        {
            ShowSection(isHero: card.heroDevelopData != null, isSoldier: card.soldierDevelopData != null);
            if (card.heroDevelopData != null)
                ShowHero(card.heroDevelopData, card);
            else if (card.soldierDevelopData != null)
                ShowSoldier(card.soldierDevelopData, card.serverItem.count);
        }

        public void Show(IReadOnlyList<LuckyTurnData> cards)
        {
            ShowSection(isHero: false, isSoldier: false);
            m_items.SetRowRenderer<UI_LuckyRwardItem>((index, cell) =>
            {
                LuckyTurnData card = cards[index];
                cell.m_itemCell.Refresh(card.serverItem.configId, card.serverItem.count, showCount: true, showName: false);
                cell.m_NameText.Text = card.itemListConfig?.Name ?? "";
            });
            m_items.ItemCount = cards.Count;
            AnimateSize(m_ItemPanel_Title, startScale: 2, seconds: 0.3);
        }

        /// <summary>Shows the controls for a hero or a soldier or, if both parameters are false, for items.</summary>
        private void ShowSection(bool isHero, bool isSoldier)
        {
            EndPreviousEntrance();

            m_hero.Visible = isHero;
            m_HeroName.Visible = isHero;
            m_HeroText.Visible = isHero;

            m_soldier.Visible = isSoldier;
            m_SoldierName.Visible = isSoldier;

            bool showsItems = !isHero && !isSoldier;
            m_ItemPanel.Visible = showsItems;
            m_items.Visible = showsItems;

            if (isHero)
                PlayFanfare(m_hero_Title);
            else if (isSoldier)
                PlayFanfare(m_soldier_Title);
            else
                PlayFanfare(m_ItemPanel_Title);
        }

        private void EndPreviousEntrance()
        {
            _entrance.Dispose();
            _entrance = Scope.Own(new Scope());
            _figure?.Dispose();
            _figure = null;
            m_CloseText.Alpha = 1;
        }

        /// <summary>Plays a fanfare, and an effect behind the title.</summary>
        private void PlayFanfare(Node title)
        {
            SoundManager.Instance.Play2DSound("ch_hero_compose");
            m_Joy.Y = title.Y + title.Height / 2;
            FXManager.ShowEffectAtPackage("fx_UI_Congratulations", m_Joy, scale: 2);
        }

        private void ShowHero(HeroDevelopData hero, LuckyTurnData card)
        {
            m_HeroName.Text = hero.m_Name;
            m_HeroName_SSRIcon.Icon = PathUtil.GetSSRURL(hero.m_Rating + "_l");
            ShowStars(m_hero_StartList, hero.m_Stars);

            bool isNew = card.type != EMLuckyItemType.Hero_Debris;
            if (isNew)
            {
                m_Words.Text = Texts.LuckyNewHero;
                m_HeroText.Text = DevelopTexts.GetVoiceLine(hero, "Drawn");
            }
            else
            {
                string fragmentCount = ColorUtil.AddColorF(card.serverItem.count, "EDD897");
                m_Words.Text = Texts.HeroFragments;
                m_HeroText.Text = Localize(Texts.FragmentCount, fragmentCount);
            }

            ShowFigure(hero);
            if (isNew) DelayCloseHint();
            EventManager.Brocast(EventNameConstant.EventOnLuckyObtainTipsHeroModeOpen);
        }

        private void ShowSoldier(SoldierDevelopData soldier, int count)
        {
            m_SoldierName.Text = soldier.m_Name + (count > 1 ? $" x{count}" : "");
            m_soldier_SSRIcon.Icon = PathUtil.GetSSRURL(soldier.m_Rating + "_l");
            ShowStars(m_soldier_StartList, soldier.m_Stars);
            m_SoldierWords.Text = count == 1 ? Texts.LuckyNewSoldierOne : Texts.LuckyNewSoldier;

            ShowSoldierFigures(PathUtil.GetCommonIconURL(soldier.m_HeadSprite + ".whole"), count);
            FXManager.ShowEffectAtPackage($"fx_UI_shibing_0{soldier.m_Element}", m_Element, scale: 3);
            AnimateSize(m_SoldierList, startScale: 1.8f, seconds: 0.4);
            AnimateSize(m_soldier_Title, startScale: 2, seconds: 0.3);
        }

        /// <summary>Shows up to three soldiers: one in front, two side by side in the back, or both rows together.</summary>
        private void ShowSoldierFigures(string picture, int count)
        {
            bool showsFront = count is 1 or > 2;
            bool showsBack = count != 1;

            // The soldier in front comes last, because later children cover earlier ones.
            Node frontFigure = m_SoldierList.Children[^1];
            foreach (Loader figure in m_SoldierList.Children.Cast<Loader>())
            {
                figure.Url = picture;
                figure.Visible = figure == frontFigure ? showsFront : showsBack;
            }
        }

        private void ShowFigure(HeroDevelopData hero)
        {
            AnimateSize(m_hero_Title, startScale: 2, seconds: 0.3);
            if (hero.m_ModelListConfig is not { } model) return;

            _figure = new Figure(model.ResourceUI);
            _figure.SetScale(FigureScale, FigureScale);
            m_Model.SetContent(_figure);
            _figure.Play("Ui");
            SoundManager.Instance.PlayVO(model.ShowVoice);
        }

        /// <summary>Delays the hint for closing the pop-up, so that the player looks at the new hero first.</summary>
        private void DelayCloseHint()
        {
            m_CloseText.Alpha = 0;
            App.Current.After(CloseHintDelay, ShowCloseHint, _entrance);
        }

        private void ShowCloseHint() => m_CloseText.FadeTo(1, 0.2);

        /// <summary>Animates a control from the given scale to its normal size.</summary>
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
            var card = GetClassParam<LuckyTurnData>("card");
            if (card != null)
                panel.Show(card);
            else
                panel.Show(GetClassParam<IReadOnlyList<LuckyTurnData>>("cards") ?? []);
        }

        protected override void OnOpened() => SetBackgroundHidden(isHidden: true);

        protected override void OnPause()
        {
            base.OnPause();
            if (!m_GOCreated) return;

            // Wait a moment, because the pop-up may open again for another hero or soldier.
            App.Current.After(seconds: 0, UpdateBackground, PlayerContext.Instance.Session);

            void UpdateBackground() => SetBackgroundHidden(UIManager.Instance.IsUIShow(Name));
        }

        /// <summary>
        /// Hides or shows the city's menus and the training screen, which would distract from the new hero or soldier.
        /// </summary>
        private static void SetBackgroundHidden(bool isHidden)
        {
            UIManager screens = UIManager.Instance;
            Node? trainingPanel = screens.GetTaskBaseByName(ComDef.TrainingUITask)?.mWindow?.Content;
            if (trainingPanel != null)
                trainingPanel.Visible = !isHidden;

            if (screens.MainUITask is not { isInCity: true } mainScreen) return;
            if (!screens.IsShowMainUI(bCheckTop: false)) return;

            if (isHidden)
                mainScreen.HideMenuAndBottom();
            else
                mainScreen.ShowMenuAndBottom();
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
