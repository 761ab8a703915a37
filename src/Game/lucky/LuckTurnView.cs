namespace UIPrefab;

/// <summary>The drawn cards, face down at first. The player turns them one by one or all at once.</summary>
public partial class UI_LuckTurnView
{
    private const double TurnInterval = 0.115, SingleCardDelay = 1, ButtonDelay = 1;

    private Scope _animations = new();
    private List<UI_LuckyTurnItem> _cards = [];
    private bool _isTurningAll, _isShowingSpecialCard;

    /// <summary>
    /// The pool and the number of draws that the player requested. The server may return a different number of cards.
    /// </summary>
    private (LuckyData Pool, int Count) _lastDraw;

    /// <summary>Number of cards that have been revealed. A special card only counts after its pop-up has been closed.</summary>
    private int _revealedCount;

    /// <summary>Called when all cards have been turned and the buttons appear.</summary>
    internal Action OnAllTurned { get; set; } = () => { };

    /// <summary>Called when the player closes the view with the drawn cards.</summary>
    internal Action OnClosed { get; set; } = () => { };

    /// <summary>Called with the pool and the number of draws if the player wants to draw again.</summary>
    internal Action<LuckyData, int> OnDrawAgain { get; set; } = (_, _) => { };

    protected override void OnBuilt()
    {
        m_RepBtn.IgnoresHastyClicks = true;
        m_OneKeyBtn.Clicked.Set(TurnAll);
        m_SureBtn.Clicked.Set(() => OnClosed());
        m_RepBtn.Clicked.Set(() => OnDrawAgain(_lastDraw.Pool, _lastDraw.Count));

        // Tapping outside the cards turns all of them or, if they've all been turned, closes them. The tutorial asks the player to
        // tap the button instead, so don't close the cards before it can point at the button.
        m_Dusk.Clicked.Set(() =>
        {
            if (m_OneKeyBtn.Visible) m_OneKeyBtn.Click();
            else if (m_SureBtn.Visible && !PlayerContext.Instance.luckyModel.isGuide) m_SureBtn.Click();
        });
    }

    public void Show(List<LuckyTurnData> cards, LuckyData pool, int draws, bool skipAnimations)
    {
        // End the animations of the previous draw.
        Hide();
        Visible = true;
        _lastDraw = (pool, draws);
        _animations = Scope.Own(new Scope());
        _revealedCount = 0;
        SetUpCards(cards);

        bool isSingle = cards.Count == 1;
        m_SureBtn.Visible = false;
        m_RepBtn.Visible = false;
        m_OneKeyBtn.Visible = !isSingle && !skipAnimations;
        m_RepText.Text = draws == 1 ? Texts.DrawAgain : Texts.DrawTenAgain;
        UI_LuckyTakeView.ShowPrice(pool.GetDiscount(draws), m_RepExpendIcon, m_RepExpendText);

        if (skipAnimations)
        {
            foreach (UI_LuckyTurnItem card in _cards) card.TurnInstantly();
            ShowButtons();
        }
        else
        {
            m_arrive.Play();
            if (isSingle) App.Current.After(SingleCardDelay, () => Turn(m_item), _animations);
        }
    }

    public void Hide()
    {
        _animations.Dispose();
        _isTurningAll = false;
        _isShowingSpecialCard = false;
        Visible = false;
    }

    /// <summary>Shows a single card in the center, or several in a list.</summary>
    private void SetUpCards(List<LuckyTurnData> cards)
    {
        bool isSingle = cards.Count == 1;
        m_item.Visible = isSingle;
        m_itemList.Visible = !isSingle;
        m_itemList.ItemCount = isSingle ? 0 : cards.Count;
        _cards = isSingle ? [m_item] : [.. m_itemList.Children.Cast<UI_LuckyTurnItem>()];

        for (int i = 0; i < _cards.Count; i++)
        {
            UI_LuckyTurnItem card = _cards[i];
            card.Show(cards[i]);
            card.Clicked.Set(() =>
            {
                if (!_isTurningAll && !_isShowingSpecialCard) Turn(card);
            });
        }
    }

    private void TurnAll()
    {
        if (_isTurningAll) return;

        _isTurningAll = true;
        m_OneKeyBtn.Visible = false;
        if (!_isShowingSpecialCard) TurnNextCard();
    }

    private void TurnNextCard()
    {
        UI_LuckyTurnItem? next = _cards.Find(card => !card.IsTurned);
        if (next != null) Turn(next);
    }

    /// <summary>
    /// Turns a card. If it's special, a pop-up introduces it, and the remaining cards wait until the pop-up is closed.
    /// </summary>
    private void Turn(UI_LuckyTurnItem card)
    {
        if (card.IsTurned) return;

        _isShowingSpecialCard = card.Content.IsSpecial;
        if (_isShowingSpecialCard)
        {
            card.Turn(onTurned: () => TipsUtil.OpenLuckyObatinTips(card.Content, onClose: OnIntroductionClosed));
        }
        else
        {
            card.Turn(onTurned: OnCardRevealed);
            if (_isTurningAll) App.Current.After(TurnInterval, TurnNextCard, _animations);
        }
    }

    private void OnIntroductionClosed()
    {
        _isShowingSpecialCard = false;
        OnCardRevealed();
        if (_isTurningAll) TurnNextCard();
    }

    private void OnCardRevealed()
    {
        _revealedCount++;
        if (_revealedCount == _cards.Count) ShowButtons();
    }

    /// <summary>Hides the button for turning all cards, and shows the buttons for closing the cards and drawing again.</summary>
    private void ShowButtons()
    {
        m_OneKeyBtn.Visible = false;
        App.Current.After(ButtonDelay, () =>
        {
            m_SureBtn.Visible = true;
            m_RepBtn.Visible = true;
            OnAllTurned();
        }, _animations);
    }
}

public partial class UI_LuckyTurnItem
{
    public LuckyTurnData Content { get; private set; } = null!;
    public bool IsTurned => Content.isTurn;

    public void Show(LuckyTurnData card)
    {
        Content = card;
        // Put the card face down, because it may have been turned in the previous draw.
        m_turn.Stop(toEnd: false);
        m_turn.JumpTo(0);
        m_rarity.SelectedIndex = card.Rarity;
        ShowBack(card.type);

        ItemListConfig? config = card.itemListConfig;
        int count = card.serverItem.count;
        m_Picture.Url = PathUtil.GetIconURLById(card.serverItem.configId);
        m_NameText.Text = config?.Name ?? "";
        m_NumText.Text = count > 1 ? $"{count}" : "";
        m_IsFragment.Visible = config is { IsFragment: 1 };

        // "0" and "-" also mean that the item has no label.
        string label = config?.Label ?? "";
        bool hasLabel = label is not ("" or "0" or "-");
        m_Label.Text = hasLabel ? label : "";
        m_LabelBg.Visible = hasLabel;
    }

    public void Turn(Action onTurned)
    {
        Content.isTurn = true;
        FXManager.HideEffectAtPackage(m_BackEffect);
        m_turn.Play(onTurned);
    }

    public void TurnInstantly()
    {
        Content.isTurn = true;
        FXManager.HideEffectAtPackage(m_BackEffect);
        m_turn.JumpTo(m_turn.TotalTime);
    }

    private void ShowBack(EMLuckyItemType type)
    {
        switch (type)
        {
            case EMLuckyItemType.Item:
                m_CardBg.Icon = PathUtil.GetCommonIconURL("card-back-item");
                FXManager.HideEffectAtPackage(m_BackEffect);
                break;
            case EMLuckyItemType.Soldier:
                m_CardBg.Icon = PathUtil.GetCommonIconURL("card-back-soldier");
                FXManager.ShowEffectAtPackage("fx_ui_card_1", m_BackEffect);
                break;
            default:
                m_CardBg.Icon = PathUtil.GetCommonIconURL("card-back-hero");
                FXManager.ShowEffectAtPackage("fx_ui_card_2", m_BackEffect);
                break;
        }
    }
}
