/*
 * Registers the result screens for won and lost Titan fights; the defeat screen also keeps its
 * retry button current.
 */
using Common;

namespace VelkGame;

[Screen(ComDef.TitanWinUITask, Order = 2)]
public sealed class TitanWinUITask(string name) : FightResultUITask<UI_TitanWin>(name, "ui_victory");

[Screen(ComDef.TitanLoseUITask, Order = 2)]
public sealed class TitanLoseUITask(string name) : FightResultUITask<UI_TitanLose>(name, "ui_defeat")
{
    protected override void OnOpened()
    {
        base.OnOpened();
        // Ticks every second, so the button updates even without a Refresh.
        App.Current.Every(1, panel.RefreshRetryButton, Scope);
    }

    public override void Refresh() => panel.RefreshRetryButton();
}
