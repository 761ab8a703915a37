using Common;

namespace VelkGame;

/// <summary>Opens message boxes, confirmations and pop-ups that many features share.</summary>
public static partial class PopUpUtil
{
    /// <param name="fromPackage">Not used.</param>
    public static void OpenPopUp(
        bool fromPackage, string title, string msg, MessageBoxStyleType styleType,
        string okTitle = "", Action? okAction = null, string cancleTitle = "", Action? cancleAction = null,
        bool hideCloseBtn = false, Action? closeAction = null) =>
        OpenPopUp(new PopUpPanelParams
        {
            Title = title,
            Msg = msg,
            StyleType = styleType,
            OkTitle = okTitle,
            OkAction = okAction,
            CancleTitle = cancleTitle,
            CancleAction = cancleAction,
            CloseAction = closeAction,
            HideCloseBtn = hideCloseBtn,
        });

    public static void OpenPopUp(PopUpPanelParams box) =>
        UIManager.Instance.Open(ComDef.PopUpPanel, push: false, ("params", box));

    /// <summary>Asks the player to confirm something, such as a purchase.</summary>
    /// <param name="message">The question.</param>
    /// <param name="ok">Title of the button that confirms.</param>
    /// <param name="cancel">Title of the button that cancels.</param>
    /// <param name="dependsOn">
    /// Returns the values that the price depends on. If they have changed by the time the player confirms, an error is shown and
    /// <paramref name="onConfirm"/> isn't called.
    /// </param>
    public static void Confirm(
        string message, Action onConfirm, string title = "", string ok = Texts.Ok, string cancel = Texts.Cancel,
        Action? onCancel = null, Func<object?>? dependsOn = null)
    {
        object? before = dependsOn?.Invoke();
        OpenPopUp(
            fromPackage: false, title, message, MessageBoxStyleType.OK_CANCLE,
            okTitle: ok, okAction: ConfirmIfUnchanged, cancleTitle: cancel, cancleAction: onCancel);

        void ConfirmIfUnchanged()
        {
            bool isUnchanged = Equals(dependsOn?.Invoke(), before);
            if (isUnchanged)
                onConfirm();
            else
                ServerMessages.ShowError(RESULT.SHOP_FAIL_BUYITEM_TIMEOUT);
        }
    }

    /// <summary>Opens a message box. Can be called on any thread.</summary>
    public static void ShowMessage(string text) =>
        App.Current.Post(() => OpenPopUp(fromPackage: false, "", text, MessageBoxStyleType.OK));

    /// <summary>Closes a message box, unless another one has replaced it.</summary>
    public static void ClosePopUp(PopUpPanelParams box)
    {
        UITaskBase? task = UIManager.Instance.GetTaskBaseByName(ComDef.PopUpPanel);
        if (task is not { IsShow: true }) return;

        var shownBox = (task.Intent as UIIntentCustom)?.GetClassParam<PopUpPanelParams>("params");
        if (shownBox == box) UIManager.Instance.CloseUI(task);
    }

    /// <summary>
    /// Asks for confirmation before the player spends diamonds in the city, unless they've turned off such questions.
    /// </summary>
    /// <param name="getCurrentMsg">
    /// Returns the current text, for a price that decreases over time. The message box closes when this callback returns null.
    /// </param>
    public static void OpenCityPopUp(
        string title, string msg, string? okTitle, Action? okAction, string? cancleTitle = null,
        Func<string?>? getCurrentMsg = null)
    {
        if (PlayerContext.Instance.cityData.CityPopupPanelNeedSkip)
        {
            okAction?.Invoke();
            return;
        }

        var content = new PopUpPanelParams
        {
            Title = title,
            Msg = msg,
            StyleType = MessageBoxStyleType.OK_CANCLE,
            OkTitle = okTitle,
            OkAction = okAction,
            CancleTitle = cancleTitle,
            GetCurrentMsg = getCurrentMsg,
        };
        UIManager.Instance.Open(ComDef.PopUpPanelWithSkipUITask, push: false, ("params", content));
    }

    /// <summary>Shows the items that the player received, one after another.</summary>
    public static void OpenObtainingItems(List<Item> list, bool fromPackage = false) =>
        UIManager.Instance.Open(ComDef.ObtainingItems, push: false, ("list", list));

    /// <summary>Asks how many items of a stack to use (type 1) or sell (type 0).</summary>
    public static void OpenItemOperate(int type, ItemBase nowitem) =>
        UIManager.Instance.Open(ComDef.ItemOperateUI, push: false, ("type", type), ("nowitem", nowitem));

    /// <summary>Tells the player that they don't have enough of a currency, and offers to open the shop.</summary>
    /// <param name="toNum">The shop tab to open. Diamonds (4) aren't for sale, so the player only sees a message.</param>
    public static void OpenPopUp_RechargeTip(bool fromPackage, int toNum)
    {
        if (toNum == (int)EMShopTagType.Diamond)
        {
            TipsUtil.OpenTips(Texts.NotEnoughDiamonds);
            return;
        }
        Confirm(Texts.AskOpenShop, () => VelkUtil.Goto(JumpType.Shop, toNum), Texts.ToTheShop, Texts.Confirm);
    }
}
