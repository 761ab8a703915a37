using System.Globalization;
using Develop;

namespace VelkGame;

/// <summary>All heroes and soldiers of the player, and the heroes that are still to be found.</summary>
[Screen(ComDef.DevelopUITask, ResourceBar = ResourceLabShowType.Hero)]
public sealed class DevelopUITask(string name) : PanelTask<UI_TeamPanel>(name)
{
    protected override void OnGameObjectCreate()
    {
        panel.m_Back.Clicked.Set(Close);
        panel.m_BtnFormation.Clicked.Set(PlayerContext.Instance.developModel.GotoFormation);
        base.OnGameObjectCreate();
    }

    protected override void OnOpened() => EventManager.AddListenerT(DevelopEvents.HeroComposed, hero =>
        RewardPopups.Show([new Common.Item { configId = hero.m_RoleID, instanceId = hero.m_Uid, count = 1 }]), Scope);

    protected override void StartUpdateView()
    {
        PlayerContext.Instance.m_DevelopData.InitHeroFormation();
        PlayerContext.Instance.m_DevelopData.InitSoldierFormation();
        Refresh();
        // Coming back from a hero or soldier leaves the tab as it was.
        if (!IsReturning) panel.m_c1.SelectedPage = GetStructParam("Tag", 1) == 2 ? "soldier" : "hero";
    }

    public override void Refresh()
    {
        panel.ShowHeroes();
        panel.ShowSoldiers();
    }

    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) =>
        !int.TryParse(paramStr, CultureInfo.InvariantCulture, out int id) ? null : funcStrEx switch
        {
            "HeroItem" => panel.ScrollToHero(id),
            "HeroItemIdx" => panel.HeroAt(id),
            "SoldierItem" => panel.SoldierOf(id),
            "SoldierItemIdx" => panel.SoldierAt(id),
            _ => null,
        };
}
