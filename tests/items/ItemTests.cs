/*
 * Checks three things that items do outside the bag: the order in which rewards are announced, the
 * tooltip of a hero fragment, and the use of a Rune of Change. Each test starts on the main screen
 * of a new game with two runes. ReadAndClose steps through pop-ups that follow each other, and
 * UseRune goes through the whole path from using a rune to confirming the controls.
 */
using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ItemTests : IDisposable
{
    private const int HeroBook = 1101, RuneOfChange = 1008, Fragment = 3004;

    private readonly MainScreenGame _game = new(game => game.GiveItem(RuneOfChange, 2));

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void New_heroes_and_soldiers_are_shown_before_other_rewards()
    {
        // The text expected below names the Torchbearer, so the test depends on that soldier being
        // the first in the config.
        SoldierListConfig soldier = ConfigDataMgr.Instance.SoldierListConfigs.Value!.Values.First();
        // The book comes first here but has to be shown last. The pop-ups appear one after
        // another, so each must be closed before the next can be read.
        RewardPopups.Show(
            [
                new() { configId = HeroBook, count = 3 },
                new() { configId = soldier.SoldierID, count = 2 },
                new() { configId = Fragment, count = 14, isHero = IS_HERO.THIS_HERO },
            ]);
        Assert.StartsWith("New Soldiers Torchbearer x2", ReadAndClose(ComDef.LuckyObtainTipsUITask));
        Assert.StartsWith("Fragments Solveig 14 fragments", ReadAndClose(ComDef.LuckyObtainTipsUITask));
        Assert.StartsWith("Received 3 Tales of the Village", ReadAndClose(ComDef.ObtainingItems));
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ObtainingItems));
    }

    [Fact]
    public void Hero_fragment_tooltip_has_a_button_that_opens_the_hero_card()
    {
        TipsUtil.OpenItemTips(Fragment, false, _game.MainPanel.m_FirstGiftIcon);
        _game.App.Step(0.5);
        var tooltip = Panel<ItemTip.UI_Tip>(ComDef.ItemTipUI);
        Assert.StartsWith("Solveig (Fragment)", tooltip.VisibleText());

        _game.Tap(tooltip.m_Btn_Info);
        _game.App.Step(0.5);
        Assert.Contains("Solveig", Panel<Component>(ComDef.CardTipsUITask).VisibleText());

        // The same tooltip is reused for plain text, so the button left from the fragment must be
        // hidden again.
        tooltip.ShowString("Food", "Soldiers are always hungry.", number: null);
        Assert.False(tooltip.m_Btn_Info.Visible);
    }

    [Fact]
    public void Rune_of_Change_is_only_used_up_if_the_fight_controls_change()
    {
        EmOperation oldControls = PlayerContext.UserBase.fightOperation;
        EmOperation newControls = oldControls == EmOperation.Click ? EmOperation.Slide : EmOperation.Click;

        // Choosing the current controls must cost nothing, so both runes remain. The two real
        // changes below then take the count from 2 to 1 and to 0.
        UseRune(oldControls);
        Assert.Equal(2, Player.GetItemNumByConfigID(RuneOfChange));

        UseRune(newControls);
        Assert.Equal(1, Player.GetItemNumByConfigID(RuneOfChange));
        Assert.Equal(newControls, PlayerContext.UserBase.fightOperation);

        UseRune(oldControls);
        Assert.Equal(0, Player.GetItemNumByConfigID(RuneOfChange));
        Assert.Equal(oldControls, PlayerContext.UserBase.fightOperation);
    }

    /// <summary>Uses a Rune of Change and selects how to control fights.</summary>
    private void UseRune(EmOperation controls)
    {
        Player.BackPackData.UseItem(Player.GetItemByConfigID(RuneOfChange)!.InstanceId, 1);
        _game.App.Step(1);
        var screen = Panel<Set.UI_FightModify>(ComDef.FightModify);
        // The first handle selects Click and the second Slide.
        _game.Tap(controls == EmOperation.Click ? screen.m_Choose.m_Handle1 : screen.m_Choose.m_Handle2);
        _game.Tap(screen.m_Sure);
        _game.App.Step(1);
    }

    /// <summary>Returns the text of a pop-up, and closes the pop-up with a tap.</summary>
    private string ReadAndClose(string screen)
    {
        _game.App.Step(2);
        string text = Panel<Component>(screen).VisibleText();
        // Taps a fixed point instead of a node, so the same helper works for different pop-ups.
        // The two seconds before it let the pop-up finish appearing, so that a single tap closes
        // it.
        _game.App.Click(375, 1250);
        return text;
    }
}
