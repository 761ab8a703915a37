/*
 * Pairs the arena's victory and defeat panels with the result screen logic in FightResultUITask.
 */
using Common;

namespace VelkGame;

[Screen(ComDef.PvpWinUITask, Order = 2)]
public sealed class PvpWinUITask(string name) : FightResultUITask<UI_PvpWin>(name, "ui_victory");

[Screen(ComDef.PvpLoseUITask, Order = 2)]
public sealed class PvpLoseUITask(string name) : FightResultUITask<UI_PvpLose>(name, "ui_defeat");
