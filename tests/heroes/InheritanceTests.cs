/*
 * Checks the hero inheritance screen from end to end: the tests tap its controls and compare the
 * heroes, the player's items and the shown texts. xUnit creates a new instance for each test, so
 * the constructor opens the screen anew for the receiver. A test then picks a hero with
 * SelectHero, or picks and confirms one with SelectGiver, and can carry the inheritance out with
 * Inherit. Tests of overlapping requests tap the buttons inside a ServerSilence block and wait for
 * the outcome after it.
 */
using Common;
using Develop;
using Server;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests of inheritance, which moves one hero's quality, level and draugs to another.</summary>
[Collection("Game")]
public sealed class InheritanceTests : HeroScreens
{
    /// <summary>
    /// Has to start at quality 0, because Inherit waits for a quality above 0.
    /// </summary>
    private readonly HeroDevelopData _receiver;
    private readonly HeroDevelopData _giver;
    private readonly HeroDevelopData _otherHero;
    private readonly UI_HeroExtendPanel _screen;

    public InheritanceTests()
    {
        _receiver = OpenHero(2008);
        _giver = GetHero(2006);
        _otherHero = GetHero(2007);
        Tap(HeroPage.m_BtnExtend);
        _screen = Panel<UI_HeroExtendPanel>(ComDef.HeroExtendUITask);
    }

    private UI_HeroExtendInner Selector => _screen.m_ChoosePanel.m_Inner;

    [Fact]
    public void Hero_inherits_only_from_the_confirmed_hero()
    {
        SelectGiver(_giver);
        // The other hero is picked but the list is closed without confirmation, so the giver must
        // remain the chosen one.
        SelectHero(_otherHero);
        Tap(Selector.m_Btn_Close);
        string receiverLevel = _screen.m_ToHeroItem.m_AfterLevel.Text;
        string giverLevel = _screen.m_FromHeroItem.m_AfterLevel.Text;
        // Give the player exactly as many cards as the inheritance costs.
        SetItems(new IntInt(ProgressionRules.InheritanceCard, Owned.m_ExtendItemCost));
        int price = ReadNumber(_screen.m_Price);

        Inherit();
        // The receiver takes over the giver's 3, the giver drops to 0 and the unconfirmed hero
        // keeps its 3.
        Assert.Equal((3, 0, 3), (_receiver.m_Quality, _giver.m_Quality, _otherHero.m_Quality));
        Assert.Equal(receiverLevel, $"Lv.{_receiver.m_Level}");
        Assert.Equal(giverLevel, $"Lv.{_giver.m_Level}");
        Assert.Equal(Owned.m_ExtendItemCost - price, CountItem(ProgressionRules.InheritanceCard));
    }

    [Fact]
    public void Improved_hero_is_shown_after_inheritance()
    {
        SelectGiver(_giver);
        Inherit();
        WaitUntil(() => UIManager.Instance.IsUIShow(ComDef.CardTipsUITask));
        CardTips.UI_HeroCardPanel card = Panel<CardTips.UI_CardTipsPanel>(ComDef.CardTipsUITask).m_HeroCard;
        Assert.Equal(_receiver.m_Name, card.m_HeroName.Text);
        Assert.Equal($"{_receiver.m_Level}", card.m_Level.Text);
        Assert.Equal(
            GetMainAttributes(_receiver).Select(value => $"{value}"),
            card.m_HeroAttributes.Children.Select(row => ((CardTips.UI_HeroAttributes)row).m_Property1.Text));

        Game.App.Step(1).Click(5, 5).Step(1);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.HeroExtendUITask));
        Assert.StartsWith($"Lv.  {_receiver.m_Level}/", HeroPage.m_InformationPanel.m_Level.Text);
    }

    [Fact]
    public void Hero_can_only_inherit_from_heroes_of_a_higher_quality()
    {
        // Before a hero is selected, the inheritance button opens the list of heroes.
        Tap(_screen.m_BtnExtend);
        Assert.True(_screen.m_ChoosePanel.VisibleInTree);
        Tap(Selector.m_Btn_Close);

        // A hero of too low a quality is still listed and can be picked, but not confirmed.
        SelectHero(GetHero(2005));
        Assert.EndsWith(DevelopTexts.GetQualityName(_receiver.m_Quality), PlainText(Selector.m_Title));
        Assert.False(Selector.m_BtnConfirm.Enabled);
    }

    [Fact]
    public void Inheriting_from_a_hero_in_a_team_requires_confirmation()
    {
        _giver.m_FormationList = [2];
        SelectGiver(_giver);
        // Confirming the giver only opens the message box; the page changes once the player
        // accepts.
        Assert.Equal("empty", _screen.m_c1.SelectedPage);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Assert.Equal("chosen", _screen.m_c1.SelectedPage);
    }

    [Fact]
    public void Player_is_warned_before_a_better_draug_is_replaced()
    {
        // The receiver has the better draug in slot 1. The preview must still show 2 stars there
        // instead of 4, while slot 0 keeps the receiver's own draug.
        _receiver.GetDraugData(1)!.UpdateDraugInfo(GetDraugWithStars(4));
        _giver.GetDraugData(1)!.UpdateDraugInfo(GetDraugWithStars(2));
        SelectGiver(_giver);
        IEnumerable<UI_DraugCell> draugs = _screen.m_ToHeroItem.m_AfterDraugList.Children.Cast<UI_DraugCell>();
        Assert.Equal(
            [_receiver.GetDraugData(0)!.m_DraugStar, 2], draugs.Select(draug => draug.m_DraugIcon.m_StarList.ItemCount));
        Tap(_screen.m_BtnExtend);
        Assert.Contains("will lose a draug", BootedGame.MessageBox.m_msg.Text);
    }

    [Fact]
    public void Player_is_told_which_draugs_cannot_be_inherited()
    {
        SelectGiver(_giver);
        Assert.DoesNotContain("lost", _screen.m_Tips1.Text);
        _giver.GetDraugData(3)!.UpdateDraugInfo(GetDraugWithStars(1));
        // The giver is selected again so that the tip takes the new draug in slot 3 into account.
        SelectGiver(_giver);
        Assert.Contains("lost", _screen.m_Tips1.Text);
    }

    [Fact]
    public void Inheritance_costs_diamonds_if_the_player_has_no_inheritance_cards()
    {
        SelectGiver(_giver);
        SetItems(new IntInt(ProgressionRules.InheritanceCard, 0));
        PlayerGame.Player.UpdateCurrency4Server(
            new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, num = Owned.m_ExtendDiamondCost });
        Tap(_screen.m_BtnExtend);
        Assert.Contains($"{ReadNumber(_screen.m_Price)} diamonds", PlainText(BootedGame.MessageBox.m_msg));
    }

    [Fact]
    public void Player_cannot_pay_for_another_inheritance_before_the_new_price_is_shown()
    {
        // The first inheritance uses up all cards.
        SetItems(new IntInt(ProgressionRules.InheritanceCard, Owned.m_ExtendItemCost));
        // The first inheritance raises the receiver to 3, so the other hero needs 4 to remain of a
        // higher quality. With 3, it could be refused for that reason alone.
        EditHero(_otherHero, hero => hero.qualityLevel = 4);
        int diamonds = PlayerContext.UserBase.Diamond;
        SelectGiver(_giver);
        // During the silence the client does not know yet that the cards are used up. A second
        // inheritance accepted now would cost diamonds, so it must be dropped.
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(_screen.m_BtnExtend);
            Tap(BootedGame.MessageBox.m_Btn_ok);
            SelectGiver(_otherHero);
            Tap(_screen.m_BtnExtend);
            Tap(BootedGame.MessageBox.m_Btn_ok);
        }
        WaitUntil(() => _receiver.m_Quality > 0);
        Game.Online.WaitForReplies();
        Assert.Equal(diamonds, PlayerContext.UserBase.Diamond);
    }

    [Fact]
    public void Books_are_not_used_before_the_inherited_level_is_known()
    {
        int book = ConfigDataMgr.Instance.GetItemListByType((int)EMPanelPropItemType.HeroExpItem)[0].ItemID;
        int count = CountItem(book);
        SelectGiver(_giver);
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(_screen.m_BtnExtend);
            Tap(BootedGame.MessageBox.m_Btn_ok);
            // The books are passed by instance ID, so the config ID is looked up among the
            // player's items first.
            var selectedBooks = new Dictionary<int, int> { [PlayerGame.Player.GetItemByConfigID(book)!.InstanceId] = 10 };
            // The pending inheritance also changes the giver's level, so this request must not use
            // up any books.
            PlayerGame.Player.developModel.AddHeroExp(_giver.m_Uid, selectedBooks);
        }
        WaitUntil(() => _receiver.m_Quality > 0);
        Game.Online.WaitForReplies();
        Assert.Equal(count, CountItem(book));
    }

    [Fact]
    public void Inheritance_is_repeated_if_the_server_has_skipped_it()
    {
        SelectGiver(_giver);
        Game.Online.Server.OmitNextReply<SetHeroExtendReply>();
        Tap(_screen.m_BtnExtend);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        Game.Online.WaitForReplies();

        // The first attempt got no reply, so this tap has to complete the inheritance, without
        // another confirmation.
        Tap(_screen.m_BtnExtend);
        Game.Online.WaitForReplies();
        Assert.Equal(3, _receiver.m_Quality);
    }

    [Fact]
    public void Late_reply_does_not_interrupt_the_inheritance_of_a_different_hero()
    {
        SelectGiver(_giver);
        using (new ServerSilence(Game.Online.Server))
        {
            Tap(_screen.m_BtnExtend);
            Tap(BootedGame.MessageBox.m_Btn_ok);
            CloseScreen(ComDef.HeroExtendUITask);
            PlayerGame.Player.developModel.OpenHeroExtend(GetHero(2005).m_Uid);
            // SelectHero takes the index from the list for _receiver although the screen now
            // belongs to hero 2005, so the giver must have the same position in both lists.
            SelectGiver(_giver);
        }
        WaitUntil(() => _receiver.m_Quality > 0);
        // Gives the card of the improved hero time to appear, so that its absence is meaningful.
        Game.App.Step(5);
        Assert.False(UIManager.Instance.IsUIShow(ComDef.CardTipsUITask));
        // The selected hero has nothing left to pass on.
        Assert.Equal("empty", _screen.m_c1.SelectedPage);
    }

    [Fact]
    public void Hero_cannot_inherit_a_quality_above_the_maximum()
    {
        int limit = Owned.m_MaxHeroQualityExtend;
        EditHero(_giver, hero =>
        {
            // One above the limit, so the receiver must end at the limit itself and at the level
            // shown in the preview.
            hero.qualityLevel = limit + 1;
            hero.level = 2;
        });
        SelectGiver(_giver);
        string level = _screen.m_ToHeroItem.m_AfterLevel.Text;
        Inherit();
        Assert.Equal(limit, _receiver.m_Quality);
        Assert.Equal(level, $"Lv.{_receiver.m_Level}");
    }

    private static HeroDevelopData GetHero(int role) =>
        Owned.GetHero4RoleId(role, out HeroDevelopData? hero) ? hero : throw new InvalidOperationException();

    /// <summary>
    /// Picks a hero without confirming. The screen must list the heroes in the order of
    /// GetCanExtendHeroList; a hero missing there gets index -1, and there is no item to tap.
    /// </summary>
    private void SelectHero(HeroDevelopData hero)
    {
        Tap(_screen.m_FromHeroItem.m_BtnChoose);
        int index = Owned.GetCanExtendHeroList(_receiver).IndexOf(hero);
        Tap(((UI_HeroExtendChooseItem)Selector.m_HeroListPanel.m_HeroList.Item(index)!).m_HeroIcon);
    }

    private void SelectGiver(HeroDevelopData hero)
    {
        SelectHero(hero);
        Tap(Selector.m_BtnConfirm);
    }

    /// <summary>
    /// Suits only the first inheritance of a test: once the receiver's quality is above 0, the wait
    /// ends at once.
    /// </summary>
    private void Inherit()
    {
        Tap(_screen.m_BtnExtend);
        Tap(BootedGame.MessageBox.m_Btn_ok);
        WaitUntil(() => _receiver.m_Quality > 0);
    }
}
