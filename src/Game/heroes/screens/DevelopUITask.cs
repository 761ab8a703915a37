using System.Globalization;
using Develop;

namespace VelkGame;

/// <summary>The player's heroes and soldiers, and the heroes that are still missing.</summary>
[Screen(ComDef.DevelopUITask, ResourceBar = ResourceLabShowType.Hero)]
public sealed class DevelopUITask(string name) : PanelTask<UI_TeamPanel>(name)
{
    protected override void OnGameObjectCreate()
    {
        panel.m_Back.Clicked.Set(Close);
        panel.m_BtnFormation.Clicked.Set(PlayerContext.Instance.developModel.GotoFormation);
        base.OnGameObjectCreate();
    }

    protected override void OnOpened() => EventManager.AddListenerT(DevelopEvents.HeroReceived, hero =>
        RewardPopups.Show([new Common.Item { configId = hero.m_RoleID, instanceId = hero.m_Uid, count = 1 }]), Scope);

    protected override void StartUpdateView()
    {
        PlayerContext.Instance.m_DevelopData.InitHeroFormation();
        PlayerContext.Instance.m_DevelopData.InitSoldierFormation();
        Refresh();
        // Keep the tab when the player returns from the page of a hero or soldier.
        if (!IsReturning) panel.m_c1.SelectedPage = GetStructParam("Tag", 1) == 2 ? "soldier" : "hero";
    }

    public override void Refresh()
    {
        panel.ShowHeroes();
        panel.ShowSoldiers();
    }

    /// <summary>Finds a control that the tutorial points at.</summary>
    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
    {
        if (!int.TryParse(paramStr, CultureInfo.InvariantCulture, out int idOrIndex)) return null;

        return funcStrEx switch
        {
            "HeroItem" => panel.ScrollToHero(idOrIndex),
            "HeroItemIdx" => panel.GetHeroCard(idOrIndex),
            "SoldierItem" => panel.ScrollToSoldier(idOrIndex),
            "SoldierItemIdx" => panel.GetSoldierCard(idOrIndex),
            _ => null,
        };
    }
}
