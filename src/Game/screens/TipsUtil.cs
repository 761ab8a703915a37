using Common;

namespace VelkGame;

/// <summary>
/// Opens the short-lived texts: the floating line, the texts beside a control and the help behind a question mark.
/// </summary>
public static class TipsUtil
{
    /// <summary>A line that rises, stays a moment and fades. A newer one takes its place.</summary>
    /// <param name="fromPackage">Has no meaning; callers say where they come from.</param>
    public static void OpenTips(string word, bool fromPackage = false)
    {
        App.Current.Sound.Play("ui_inaccessible2");
        OpenFloatingText(word);
    }

    /// <summary>The same for things that the player got.</summary>
    public static void OpenTips(List<Item> itemList, string head, bool fromPackage = false)
    {
        App.Current.Sound.Play("ui_reward-simple");
        OpenFloatingText(SetTipsWords(head, itemList));
    }

    /// <summary>Locks a button with the words that a tap on it brings; null opens it.</summary>
    public static void SetLockReason(this Button button, string? reason) =>
        button.SetLockReason(reason == null ? null : () => OpenTips(reason));

    /// <summary>Says that a part of the game can't be entered yet.</summary>
    public static void OpenNotAvailable() => OpenTips(Texts.NotOpenYet);

    public static void OpenHelpTips(string title, string msg, bool fromPackage = false) =>
        UIManager.Instance.Open(ComDef.HelpPanel, push: false, ("BoxName", title), ("msg", msg));

    /// <summary>The name and the story of an item, beside the control that shows it.</summary>
    public static void OpenItemTips(int configId, bool fromPackage, Node target) =>
        UIManager.Instance.Open(ComDef.ItemTipUI, push: false, ("configId", configId), ("target", target));

    /// <summary>A title, a text and a line with a number beside a control.</summary>
    /// <param name="bdownward">Below the control if there is room, else above.</param>
    public static void OpenStringTips(
        string sTitle, string sContent, string? number, bool fromPackage, bool bdownward, Node target) =>
        UIManager.Instance.Open(ComDef.ItemTipUI, push: false,
            ("word", true), ("sTitle", sTitle), ("sContent", sContent), ("sNumber", number),
            ("bdownward", bdownward), ("target", target));

    /// <summary>The same; the tip keeps to its control whatever its height.</summary>
    public static void OpenStringTipsX(
        string sTitle, string sContent, string? number, bool fromPackage, bool bdownward, Node target) =>
        OpenStringTips(sTitle, sContent, number, fromPackage, bdownward, target);

    public static void CloseItemTips(bool fromPackage = false) => UIManager.Instance.CloseUI(ComDef.ItemTipUI);

    /// <summary>Announces the level that a building has reached.</summary>
    public static UITaskBase? OpenBuildingLvUp(BuildingData data) =>
        UIManager.Instance.Open(ComDef.BuildingLvUpPop, push: false, ("building", data));

    public static UITaskBase? OpenTechLvUp(ResearchData data) =>
        UIManager.Instance.Open(ComDef.BuildingLvUpPop, push: false, ("tech", data));

    /// <summary>Celebrates whoever came to the player; plain items get the smaller pop-up.</summary>
    /// <param name="closed">Runs when the player has seen it.</param>
    public static void OpenLuckyObatinTips(
        LuckyTurnData? card, IReadOnlyList<LuckyTurnData>? cards = null, bool push = false, Action? closed = null)
    {
        cards ??= card == null ? [] : [card];
        if (cards.Count == 0) return;
        if (cards[0].type == EMLuckyItemType.Item) PopUpUtil.OpenObtainingItems([.. cards.Select(entry => entry.serverItem)]);
        else UIManager.Instance.Open(ComDef.LuckyObtainTipsUITask, push, ("card", card), ("cards", cards), ("closed", closed));
    }

    private static void OpenFloatingText(string word) => UIManager.Instance.Open(ComDef.TipsPanel, push: false, ("word", word));

    private static string SetTipsWords(string head, List<Item> items)
    {
        string entry = Localize(Texts.RewardEntry);
        return head + string.Concat(items.Select(item =>
            string.Format(entry, ConfigDataMgr.Instance.GetItemIconByID(item.configId), item.count)));
    }
}
