using Common;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>What the player is told about items, and who comes out of them.</summary>
[Collection("Game")]
public sealed class ItemTests : IDisposable
{
    private const int HeroBook = 1101, RuneOfChange = 1008, Fragment = 3004;

    private readonly MainScreenGame _game = new(game => game.GiveItem(RuneOfChange, 2));

    private static PlayerContext Player => PlayerContext.Instance;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Whoever_comes_steps_forward_before_the_things_that_came_with_him()
    {
        SoldierListConfig soldier = ConfigDataMgr.Instance.SoldierListConfigs.Value!.Values.First();
        RewardPopups.Show(
        [
            new() { configId = HeroBook, count = 3 }, new() { configId = soldier.SoldierID, count = 2 },
            new() { configId = Fragment, count = 14, isHero = IS_HERO.THIS_HERO },
        ]);
        Assert.StartsWith("New Soldiers Torchbearer x2", Next(ComDef.LuckyObtainTipsUITask));
        Assert.StartsWith("Fragments Solveig 14 fragments", Next(ComDef.LuckyObtainTipsUITask));
        Assert.StartsWith("Received 3 Tales of the Village", Next(ComDef.ObtainingItems));
        Assert.False(UIManager.Instance.IsUIShow(ComDef.ObtainingItems));

        // What the player reads, until he taps on.
        string Next(string screen)
        {
            _game.App.Step(2);
            string words = Window(screen)!.VisibleText();
            _game.App.Click(375, 1250);
            return words;
        }
    }

    [Fact]
    public void The_tip_of_a_fragment_leads_to_the_card_of_its_hero()
    {
        TipsUtil.OpenItemTips(Fragment, false, _game.MainPanel.m_FirstGiftIcon);
        _game.App.Step(0.5);
        var tip = (ItemTip.UI_Tip)Window(ComDef.ItemTipUI)!.Content!;
        Assert.StartsWith("Solveig (Fragment)", tip.VisibleText());
        _game.Tap(tip.m_Btn_Info);
        _game.App.Step(0.5);
        Assert.Contains("Solveig", Window(ComDef.CardTipsUITask)!.VisibleText());
    }

    [Fact]
    public void A_rune_of_change_is_spent_when_the_player_has_changed_something()
    {
        EmOperation now = PlayerContext.UserBase.fightOperation;
        EmOperation other = now == EmOperation.Click ? EmOperation.Slide : EmOperation.Click;
        Use(now);
        Assert.Equal(2, Player.GetItemNumByConfigID(RuneOfChange));
        Use(other);
        Assert.Equal((1, other), (Player.GetItemNumByConfigID(RuneOfChange), PlayerContext.UserBase.fightOperation));
        Use(now);
        Assert.Equal((0, now), (Player.GetItemNumByConfigID(RuneOfChange), PlayerContext.UserBase.fightOperation));

        void Use(EmOperation way)
        {
            Player.BackPackData.UseItem(Player.GetItemByConfigID(RuneOfChange)!.InstanceId, 1);
            _game.App.Step(1);
            var choice = (Set.UI_FightModify)Window(ComDef.FightModify)!.Content!;
            _game.Tap(way == EmOperation.Click ? choice.m_Choose.m_Handle1 : choice.m_Choose.m_Handle2);
            _game.Tap(choice.m_Sure);
            _game.App.Step(1);
        }
    }

    private static UIWindow? Window(string screen) => UIManager.Instance.GetTaskBaseByName(screen)?.mWindow;
}
