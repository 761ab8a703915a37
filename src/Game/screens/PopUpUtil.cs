using Common;

namespace VelkGame;

/// <summary>Opens the message boxes and the pop-ups that many features share.</summary>
public static partial class PopUpUtil
{
    /// <param name="fromPackage">Has no meaning; callers say where they come from.</param>
    public static void OpenPopUp(
        bool fromPackage, string title, string msg, MessageBoxStyleType styleType,
        string okTitle = "", Action? okAction = null, string cancleTitle = "", Action? cancleAction = null,
        bool hideCloseBtn = false, Action? closeAction = null) =>
        OpenPopUp(new PopUpPanelParams
        {
            Title = title, Msg = msg, StyleType = styleType, OkTitle = okTitle, OkAction = okAction,
            CancleTitle = cancleTitle, CancleAction = cancleAction, CloseAction = closeAction, HideCloseBtn = hideCloseBtn,
        });

    public static void OpenPopUp(PopUpPanelParams box) =>
        UIManager.Instance.Open(ComDef.PopUpPanel, push: false, ("params", box));

    /// <summary>Asks before something happens.</summary>
    /// <param name="ok">What the button says that agrees.</param>
    /// <param name="cancel">What the other one says.</param>
    /// <param name="dependsOn">What the offer and its price depend on: if it has changed meanwhile, a yes buys nothing.</param>
    public static void Confirm(
        string message, Action onConfirm, string title = "", string ok = Texts.Ok, string cancel = Texts.Cancel,
        Action? onCancel = null, Func<object?>? dependsOn = null)
    {
        object? before = dependsOn?.Invoke();
        OpenPopUp(false, title, message, MessageBoxStyleType.OK_CANCLE, ok, () =>
        {
            if (Equals(dependsOn?.Invoke(), before)) onConfirm();
            else ServerMessages.ShowError(RESULT.SHOP_FAIL_BUYITEM_TIMEOUT);
        }, cancel, onCancel);
    }

    /// <summary>Tells the player something, from whatever thread.</summary>
    public static void ShowMessage(string text) =>
        App.Current.Post(() => OpenPopUp(false, "", text, MessageBoxStyleType.OK));

    /// <summary>Closes a message box if it still stands; another one in its place stays.</summary>
    public static void ClosePopUp(PopUpPanelParams box)
    {
        UITaskBase? task = UIManager.Instance.GetTaskBaseByName(ComDef.PopUpPanel);
        if (task is { IsShow: true, Intent: UIIntentCustom shown } && shown.GetClassParam<PopUpPanelParams>("params") == box)
            UIManager.Instance.CloseUI(task);
    }

    /// <summary>Asks before the player spends diamonds in the city, unless the player doesn't want to be asked.</summary>
    /// <param name="msgNow">The text as it is later, for a price that falls; null ends the question.</param>
    public static void OpenCityPopUp(
        string title, string msg, string? okTitle, Action? okAction, string? cancleTitle = null, Func<string?>? msgNow = null)
    {
        if (PlayerContext.Instance.cityData.CityPopupPanelNeedSkip)
        {
            okAction?.Invoke();
            return;
        }
        UIManager.Instance.Open(ComDef.PopUpPanelWithSkipUITask, push: false, ("params", new PopUpPanelParams
        {
            Title = title, Msg = msg, StyleType = MessageBoxStyleType.OK_CANCLE,
            OkTitle = okTitle, OkAction = okAction, CancleTitle = cancleTitle, GetCurrentMsg = msgNow,
        }));
    }

    /// <summary>Shows what the player got, one thing after the other.</summary>
    public static void OpenObtainingItems(List<Item> list, bool fromPackage = false) =>
        UIManager.Instance.Open(ComDef.ObtainingItems, push: false, ("list", list));

    /// <summary>Asks how many pieces of a stack to use (1) or to sell (0).</summary>
    public static void OpenItemOperate(int type, ItemBase nowitem) =>
        UIManager.Instance.Open(ComDef.ItemOperateUI, push: false, ("type", type), ("nowitem", nowitem));

    /// <summary>Says that a currency doesn't suffice, and offers the way to more.</summary>
    /// <param name="toNum">The shop's tab; 4 only says it.</param>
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
