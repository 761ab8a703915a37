using Common;
using UIPrefab;

namespace UIPrefab
{
    /// <summary>The lucky draw panel, which shows the list of pools, a single pool, or the drawn cards.</summary>
    public partial class UI_Canvas_Lucky
    {
        /// <summary>Seconds from the end of the drawing animation until the cards appear.</summary>
        private const double SingleDrawDelay = 0.8, TenDrawsDelay = 1.4;

        private readonly UI_LuckyTakeView _poolView = UI_LuckyTakeView.CreateInstance();
        private readonly UI_LuckTurnView _cardsView = UI_LuckTurnView.CreateInstance();
        private readonly ThrottledRequest _poolRequest = new(PlayerContext.Instance.GetLuckyDrawInfo);

        /// <summary>Ends when the player leaves the current draw, so that no cards appear if the server replies later.</summary>
        private Scope _drawScope = new();

        /// <summary>The cards of the current draw; null until the server has replied.</summary>
        private List<LuckyTurnData>? _drawnCards;

        /// <summary>Whether the drawing animation is finished or skipped.</summary>
        private bool _isAnimationFinished;

        /// <summary>
        /// Shows or hides the resource bar. The bar is hidden during a draw, because tapping it would open another screen.
        /// </summary>
        internal Action<bool> SetResourceBarVisible { get; set; } = _ => { };

        private static LuckyModel Model => PlayerContext.Instance.luckyModel;

        protected override void OnBuilt()
        {
            Add(_poolView);
            Add(_cardsView);
            m_view.OnPoolSelected = pool =>
            {
                Model.currData = pool;
                ShowPool();
            };
            _poolView.m_Back.Clicked.Set(ShowPoolList);
            _poolView.OnDrawTapped = count =>
            {
                if (Model.currData is { } pool) ConfirmDraw(pool, count);
            };
            _cardsView.OnAllTurned = () => SetResourceBarVisible(true);
            _cardsView.OnClosed = ShowPool;
            _cardsView.OnDrawAgain = (pool, count) => ConfirmDraw(Model.GetLatest(pool), count);
        }

        public void ShowPoolList()
        {
            _drawScope.Dispose();
            _cardsView.Hide();
            _poolView.Visible = false;
            m_view.Open();
            SetResourceBarVisible(true);
        }

        public void Refresh()
        {
            m_view.Refresh();
            bool isDrawing = _poolView.m_Mask.Visible;
            if (_poolView.Visible && !isDrawing) _poolView.Refresh();
        }

        /// <summary>Updates the countdowns, and loads the next weekly pool when the current one ends. Called every second.</summary>
        public void Tick()
        {
            if (m_view.Visible) m_view.Tick();
            else Refresh();
            _poolRequest.SendIf(Model.datas.Exists(pool => pool.IsOver));
        }

        private void ShowPool()
        {
            _drawScope.Dispose();
            _cardsView.Hide();
            m_view.Visible = false;
            _poolView.Show();
            SetResourceBarVisible(true);
        }

        /// <summary>
        /// Draws cards. Before spending diamonds, asks for confirmation, because players who tap quickly could spend them by
        /// mistake.
        /// </summary>
        private void ConfirmDraw(LuckyData pool, int count)
        {
            (int currency, int price) = pool.GetDiscount(count);
            bool costsDiamonds = currency == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND && !IsFree(pool, count);

            // Don't ask if the player has too few diamonds or the pool has ended. Draw reports these problems right away.
            bool willSpendDiamonds = costsDiamonds && PlayerContext.UserBase.Diamond >= price && !pool.IsOver;
            if (willSpendDiamonds)
                PopUpUtil.Confirm(Localize(Texts.AskDraw, price), onConfirm: () => Draw(pool, count), ok: Texts.Confirm);
            else
                Draw(pool, count);
        }

        private static bool IsFree(LuckyData pool, int count) => count == 1 && pool.IsFree;

        /// <summary>Draws cards, unless the pool has ended or the player can't pay.</summary>
        private void Draw(LuckyData pool, int count)
        {
            // Close the cards of the previous draw.
            if (_cardsView.Visible) ShowPool();
            if (pool.IsOver)
            {
                ServerMessages.ShowError(RESULT.SHOP_FAIL_BUYITEM_TIMEOUT);
                return;
            }

            bool isFree = IsFree(pool, count);
            if (isFree || CheckBalance(pool.GetDiscount(count))) StartDraw(pool, count, isFree);
        }

        /// <summary>
        /// Plays the drawing animation and sends the request. The cards appear when the animation is finished and the server has
        /// replied.
        /// </summary>
        private void StartDraw(LuckyData pool, int count, bool isFree)
        {
            _drawScope.Dispose();
            Scope draw = Scope.Own(new Scope());
            _drawScope = draw;
            _drawnCards = null;
            _isAnimationFinished = Model.isSkip;

            SetResourceBarVisible(false);
            // With or without the animation, a mask blocks further taps until the cards appear.
            if (Model.isSkip)
                _poolView.m_Mask.Visible = true;
            else
                PlayDrawAnimation(count, draw);

            Model.Draw(pool, count, isFree, OnDrawn, OnFailure);

            void OnDrawn(List<LuckyTurnData> cards)
            {
                if (draw.Ended) return;

                _drawnCards = cards;
                ShowCardsIfReady(count);
            }

            void OnFailure(RESULT result)
            {
                if (!draw.Ended) HandleFailure(result);
            }
        }

        /// <summary>Returns whether the player can pay a price. If not, shows where to get what's missing.</summary>
        private static bool CheckBalance(UVector2 price)
        {
            (int currency, int amount) = price;
            if (PlayerContext.Instance.IsCanBuy(currency, amount)) return true;

            bool needsDiamonds = currency == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
            EMShopTagType shopTab = needsDiamonds ? EMShopTagType.Diamond : EMShopTagType.General;
            PopUpUtil.OpenPopUp_RechargeTip(fromPackage: false, (int)shopTab);
            return false;
        }

        private void PlayDrawAnimation(int count, Scope draw)
        {
            bool isSingle = count == 1;
            double delay = isSingle ? SingleDrawDelay : TenDrawsDelay;
            SoundManager.Instance.Play2DSound(isSingle ? "ui_card_draw" : "ui_card_drawx10");
            _poolView.PlayDrawAnimation(() => App.Current.After(delay, OnAnimationFinished, draw));

            void OnAnimationFinished()
            {
                if (draw.Ended) return;
                _isAnimationFinished = true;
                ShowCardsIfReady(count);
            }
        }

        private void ShowCardsIfReady(int count)
        {
            if (!_isAnimationFinished || _drawnCards == null) return;

            _poolView.Visible = false;
            if (_drawnCards.Count > 0)
                _cardsView.Show(_drawnCards, Model.currData!, count, Model.isSkip);
            else
                ShowPool();
        }

        private void HandleFailure(RESULT result)
        {
            // Show the pool now instead of waiting until the player closes the error message. Another message could replace it,
            // and then the pool would never appear.
            ShowPool();
            PopUpUtil.OpenPopUp(
                false, Texts.NoticeOfResult, ServerMessages.GetErrorKey(result), MessageBoxStyleType.OK, Texts.Ok);
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.LuckyUITask, ResourceBar = ResourceLabShowType.Lucky)]
    public sealed class LuckyUITask(string name) : PanelTask<UI_Canvas_Lucky>(name)
    {
        /// <summary>Enables or disables scrolling, for the tutorial.</summary>
        public void EnableViewScroll(bool enabled) => panel.m_view.m_LuckyItemList.TouchScrolls = enabled;

        public bool IsLuckyItemReady => mainFPanel != null && panel.m_view.IsLuckyItemReady;

        /// <summary>Finds a pool for the tutorial, by its position in the list.</summary>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
        {
            if (funcStrEx == "LuckyItem" && int.TryParse(paramStr, out int index))
                return panel.m_view.m_LuckyItemList.Item(index);
            return null;
        }

        protected override Node CloseButton => panel.m_view.m_Back;

        protected override void OnGameObjectCreate()
        {
            panel.SetResourceBarVisible = isVisible =>
            {
                m_ResourceShow = isVisible ? ResourceLabShowType.Lucky : ResourceLabShowType.Hide;
                if (IsShow) UIManager.Instance.RefreshResourceLabShow(m_ResourceShow);
            };
            base.OnGameObjectCreate();
        }

        protected override void OnOpened()
        {
            PlayerContext.Instance.GetLuckyDrawInfo();
            panel.ShowPoolList();
            App.Current.Every(seconds: 1, panel.Tick, Scope);
        }

        public override void Refresh() => panel.Refresh();
    }
}
