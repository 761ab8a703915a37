using Common;

namespace VelkGame;

/// <summary>Announces the player's new level.</summary>
[Screen(ComDef.PlayerUpgradeUITask, Order = 2, Modal = true)]
public sealed class PlayerUpgradeUITask(string name) : PanelTask<UI_BuildingUpgrade>(name)
{
    protected override void StartUpdateView()
    {
        var intent = m_intent as UIIntentCustom;
        panel.RefreshPlayerUpgrade(intent?.GetClassParam<string>("PlayerName"),
            intent?.GetStructParam("BeforeLevel", 0) ?? 0, intent?.GetStructParam("AfterLevel", 1) ?? 1);
    }
}
