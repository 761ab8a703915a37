using BackPack;

namespace VelkGame;

/// <summary>The bag with all that the player has collected.</summary>
[Screen(ComDef.BackPackUI, ResourceBar = ResourceLabShowType.City)]
public sealed class BackPackUITask(string name) : PanelTask<UI_BackPack>(name)
{
    private const double BannerSeconds = 5;

    protected override void OnOpened()
    {
        panel.m_Back.Clicked.Set(Close);
        panel.Banners.TurnAutomatically(BannerSeconds, Scope);
    }

    protected override void StartUpdateView() => panel.Open();

    public override void Refresh() => panel.Refresh();

    /// <summary>Whoever leaves the bag, by whatever way, has seen what is new in it.</summary>
    public override void OnCloseUI()
    {
        foreach (ItemBase item in PlayerContext.Instance.BackPackData.AllItemList) item.IsNew = false;
        EventManager.Brocast(EventNameConstant.EventOnRefreshBackPackRedPoint);
    }
}
