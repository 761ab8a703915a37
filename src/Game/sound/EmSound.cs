/*
 * Numbers the interface sounds, with zero for none; SoundManager's methods take string names or
 * keys instead.
 */
namespace VelkGame;

public enum EmSound
{
    none = 0,
    ui_ok = 1,
    ui_cancel = 2,
    ui_close = 3,
    ui_mall = 4,
    ui_item = 5,
    ui_inbox = 6,
    ui_task = 7,
    ui_leaderboard = 8,
    ui_hero = 9,
    ui_map = 10,
    ui_submenu = 11,
    ui_inaccessible = 12,
    ui_inaccessible2 = 13,
    ui_building = 14,
}
