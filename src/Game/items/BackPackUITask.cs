using BackPack;

namespace VelkGame;

/// <summary>The screen that shows the player's bag.</summary>
[Screen(ComDef.BackPackUI, ResourceBar = ResourceLabShowType.City)]
public sealed class BackPackUITask(string name) : PanelTask<UI_BackPack>(name)
{
    private const double SecondsPerBanner = 5;

    protected override void OnOpened()
    {
        panel.m_Back.Clicked.Set(Close);
        panel.Banners.TurnAutomatically(SecondsPerBanner, Scope);
    }

    protected override void StartUpdateView() => panel.Open();

    public override void Refresh() => panel.Refresh();

    /// <summary>Marks all items as seen, no matter whether the player or another screen closes the bag.</summary>
    public override void OnCloseUI()
    {
        foreach (ItemBase item in PlayerContext.Instance.BackPackData.AllItemList)
            item.IsNew = false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshBackPackRedPoint);
    }
}
