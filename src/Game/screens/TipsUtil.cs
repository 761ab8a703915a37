using Common;

namespace VelkGame;

/// <summary>Shows short messages, tooltips and help texts.</summary>
public static class TipsUtil
{
    /// <summary>Shows a short message that floats up and fades. It replaces the previous one.</summary>
    /// <param name="fromPackage">Not used.</param>
    public static void OpenTips(string word, bool fromPackage = false)
    {
        App.Current.Sound.Play("ui_inaccessible2");
        OpenFloatingText(word);
    }

    /// <summary>Shows a short message with the items that the player received.</summary>
    public static void OpenTips(List<Item> itemList, string head, bool fromPackage = false)
    {
        App.Current.Sound.Play("ui_reward-simple");
        OpenFloatingText(SetTipsWords(head, itemList));
    }

    /// <summary>Locks a button. When the player taps it, a message explains why it's locked.</summary>
    /// <param name="reason">The message, or null to unlock the button.</param>
    public static void SetLockReason(this Button button, string? reason) =>
        button.SetLockReason(reason == null ? null : () => OpenTips(reason));

    /// <summary>Tells the player that a part of the game isn't available yet.</summary>
    public static void OpenNotAvailable() => OpenTips(Texts.NotOpenYet);

    public static void OpenHelpTips(string title, string msg, bool fromPackage = false) =>
        UIManager.Instance.Open(ComDef.HelpPanel, push: false, ("BoxName", title), ("msg", msg));

    /// <summary>Opens a tooltip next to a control. It contains an item's name and description.</summary>
    public static void OpenItemTips(int configId, bool fromPackage, Node target) =>
        UIManager.Instance.Open(ComDef.ItemTipUI, push: false, ("configId", configId), ("target", target));

    /// <summary>Opens a tooltip next to a control. It contains a title, a description and an optional line of numbers.</summary>
    /// <param name="bdownward">Whether to prefer the space below the control.</param>
    public static void OpenStringTips(
        string sTitle, string sContent, string? number, bool fromPackage, bool bdownward, Node target) =>
        UIManager.Instance.Open(ComDef.ItemTipUI, push: false,
            ("word", true), ("sTitle", sTitle), ("sContent", sContent), ("sNumber", number),
            ("bdownward", bdownward), ("target", target));

    /// <summary>The same as <see cref="OpenStringTips"/>.</summary>
    public static void OpenStringTipsX(
        string sTitle, string sContent, string? number, bool fromPackage, bool bdownward, Node target) =>
        OpenStringTips(sTitle, sContent, number, fromPackage, bdownward, target);

    public static void CloseItemTips(bool fromPackage = false) => UIManager.Instance.CloseUI(ComDef.ItemTipUI);

    /// <summary>Announces a building's new level.</summary>
    public static UITaskBase? OpenBuildingLvUp(BuildingData data) =>
        UIManager.Instance.Open(ComDef.BuildingLvUpPop, push: false, ("building", data));

    public static UITaskBase? OpenTechLvUp(ResearchData data) =>
        UIManager.Instance.Open(ComDef.BuildingLvUpPop, push: false, ("tech", data));

    /// <summary>Shows the heroes or soldiers that the player has received. Items only get a smaller pop-up.</summary>
    /// <param name="card">A single hero, soldier or item; null if there are several.</param>
    /// <param name="cards">Several heroes, soldiers or items. Not needed if there's a single one.</param>
    /// <param name="onClose">Called when the player closes the screen with the heroes or soldiers. Not used for items.</param>
    public static void OpenLuckyObatinTips(
        LuckyTurnData? card, IReadOnlyList<LuckyTurnData>? cards = null, bool push = false, Action? onClose = null)
    {
        cards ??= card == null ? [] : [card];
        if (cards.Count == 0) return;

        bool areItems = cards[0].type == EMLuckyItemType.Item;
        if (areItems)
            PopUpUtil.OpenObtainingItems([.. cards.Select(entry => entry.serverItem)]);
        else
            UIManager.Instance.Open(ComDef.LuckyObtainTipsUITask, push, ("card", card), ("cards", cards), ("closed", onClose));
    }

    private static void OpenFloatingText(string word) => UIManager.Instance.Open(ComDef.TipsPanel, push: false, ("word", word));

    private static string SetTipsWords(string head, List<Item> items)
    {
        string format = Localize(Texts.RewardEntry);
        return head + string.Concat(items.Select(FormatItem));

        string FormatItem(Item item) =>
            string.Format(format, ConfigDataMgr.Instance.GetItemIconByID(item.configId), item.count);
    }
}
