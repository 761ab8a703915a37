using VelkGame;
using VelkGame.UI;

namespace CardTips;

public partial class UI_CardTipsPanel
{
    /// <summary>Shows a hero as a large card.</summary>
    /// <param name="callBack">Runs when the card has closed.</param>
    public static void Open(HeroDevelopData data, string ad, Action? callBack) =>
        UIManager.Instance.Open(ComDef.CardTipsUITask, push: false, ("card", data), ("ad", ad), ("closed", callBack));

    public static void Open(SoldierDevelopData data) =>
        UIManager.Instance.Open(ComDef.CardTipsUITask, push: false, ("card", data));

    /// <summary>Shows the card of somebody that the player may not own, as a beginner.</summary>
    public static void Open(int configId, EMCardType type, string ad)
    {
        if (type == EMCardType.soldier && ConfigDataMgr.Instance.GetSoldierListConfig4ID(configId) is { } soldier)
            Open(new SoldierDevelopData(0, soldier));
        else if (type == EMCardType.hero && ConfigDataMgr.Instance.GetRoleListConfig4ID(configId) is { } hero)
            Open(new HeroDevelopData(0, hero), ad, null);
    }
}
