/*
 * Hands the name and both levels from the screen's parameters to a building upgrade panel, which
 * shows the player's new level modally.
 */
using Common;

namespace VelkGame;

/// <summary>Announces the player's new level.</summary>
[Screen(ComDef.PlayerUpgradeUITask, Order = 2, Modal = true)]
public sealed class PlayerUpgradeUITask(string name) : PanelTask<UI_BuildingUpgrade>(name)
{
    protected override void StartUpdateView()
    {
        panel.RefreshPlayerUpgrade(GetClassParam<string>("PlayerName"),
            GetStructParam<int>("BeforeLevel"), GetStructParam("AfterLevel", 1));
    }
}
