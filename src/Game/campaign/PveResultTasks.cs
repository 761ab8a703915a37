/*
 * Defines the victory and defeat screens of a fight on a shared base class; only the victory
 * screen forwards pauses to its panel.
 */
using Common;

namespace VelkGame;

[Screen(ComDef.PveWinUITask, Order = 2)]
public sealed class PveWinUITask(string name) : FightResultUITask<UI_PveWin>(name, "ui_victory")
{
    protected override void OnPause()
    {
        // A pause that comes before m_GOCreated is set skips the panel but still reaches the base
        // class.
        if (m_GOCreated) panel.OnUIPause();
        base.OnPause();
    }
}

[Screen(ComDef.PveLoseUITask, Order = 2)]
public sealed class PveLoseUITask(string name) : FightResultUITask<UI_PveLose>(name, "ui_defeat");
