using Common;
using Set;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The player's own page against the local server.</summary>
[Collection("Game")]
public sealed class ProfileTests : IDisposable
{
    private readonly MainScreenGame _game = new();

    private static UserBase User => PlayerContext.UserBase;
    private static UIManager Screens => UIManager.Instance;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("X", "The name must be 2 to 14 characters long.")]
    [InlineData("ÄÖÜÄÖÜÄÖ", "The name must be 2 to 14 characters long.")]
    [InlineData("A.B", "This text contains words or characters that are not allowed.")]
    [InlineData("shitty", "This text contains words or characters that are not allowed.")]
    [InlineData("Sigurd", null)]
    public void A_name_is_checked_and_a_good_one_closes_the_box(string name, string? objection)
    {
        UI_NameModify box = Open<UI_NameModify>(ComDef.ChangeNameUITask);
        Assert.Equal((true, false), (box.m_Get.Visible, box.m_Pay.Visible));
        box.m_Enter.PlainText = name;
        _game.Tap(box.m_Sure);
        if (objection == null)
        {
            // A double click is no second wish.
            _game.Tap(box.m_Sure);
            _game.Online.WaitUntil(() => !Screens.IsUIShow(ComDef.ChangeNameUITask));
            _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
            Assert.Equal((name, null), (User.Nickname, MainScreenGame.Tip));
            Assert.True(Open<UI_NameModify>(ComDef.ChangeNameUITask).m_Pay.Visible);

            // From now on it costs something, and the key that ends the typing buys nothing.
            box.m_Enter.PlainText = "Eydis";
            box.m_Enter.Focus();
            _game.App.Press(Key.Enter).Step(0.5);
            _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
            Assert.Equal(name, User.Nickname);

            const CURRENCY_TYPE diamond = CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
            int price = int.Parse(box.m_Pay.m_Number.Text);
            _game.Online.Server.Edit(game => game.Pay(diamond, game.Amount(diamond) - price));
            PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = diamond, num = price });
            _game.Tap(box.m_Sure);
            _game.Online.WaitUntil(() => User.Nickname == "Eydis");
            Assert.Equal(0, User.Diamond);
            return;
        }
        Assert.Equal(objection, MainScreenGame.Tip);
        Assert.True(Screens.IsUIShow(ComDef.ChangeNameUITask));
    }

    [Fact]
    public void Another_portrait_shows_on_the_page_and_on_the_main_screen()
    {
        UI_Set page = Open<UI_Set>(ComDef.PlayerSettingUI);
        _game.Tap(page.m_PlayerInfo.m_Player.m_Btn_ModifyName);
        Assert.True(Screens.IsUIShow(ComDef.ChangeNameUITask));
        Screens.CloseUI(ComDef.ChangeNameUITask);
        _game.App.Step(0.5);
        _game.Tap(page.m_PlayerInfo.m_Player.m_Select);
        var picker = page.Children.OfType<UI_HeadPicModify>().Single();
        int old = User.Avatar;
        UI_Select[] free = [.. ((UI_HeadGroup)picker.m_HeadList.Item(1)!).Children.OfType<UI_Select>()];
        _game.Tap(free.First(portrait => !portrait.m_Gou.Visible));
        _game.App.Step(0.5);
        var details = (UI_ItemOperation)picker.m_HeadList.Item(2)!;
        Assert.True(details.m_Select_2.Visible);
        _game.Tap(details.m_Select_2);
        _game.Online.WaitUntil(() => User.Avatar != old);

        string picture = PathUtil.GetHeadIconById(User.Avatar);
        Assert.Equal(picture, page.m_PlayerInfo.m_Player.m_Head.m_Head.Url);
        Assert.Equal(picture, _game.MainPanel.m_Player.m_SimpleHead.m_Head.Url);
        Assert.Null(picker.m_HeadList.Item(2) as UI_ItemOperation);

        // The way to a locked one is the way to its hero.
        picker.m_HeadList.Children.OfType<UI_HeadGroup>().SelectMany(row => row.Children.OfType<UI_Select>())
            .First(portrait => portrait.m_Head.m_HeadPicLock.VisibleInTree).Press();
        _game.App.Step(0.5);
        picker.m_HeadList.Children.OfType<UI_ItemOperation>().Single().m_Select.Press();
        Assert.True(Screens.IsUIShow(ComDef.GetItemUITask));
        Screens.CloseUI(ComDef.GetItemUITask);

        picker.m_c1.SelectedPage = "frames";
        old = User.AvatarFrame;
        Choose(row: 1, portrait => !portrait.m_Gou.Visible);
        _game.Tap(((UI_ItemOperation)picker.m_HeadBoxList.Item(2)!).m_Select_2);
        _game.Online.WaitUntil(() => User.AvatarFrame != old);
        // Below the free ones and those of the arena.
        Choose(row: 5, _ => true);
        var locked = (UI_ItemOperation)picker.m_HeadBoxList.Item(6)!;
        Assert.Contains("Reach VIP level 3.", locked.m_Text.Text);
        Assert.Equal((true, false), (locked.m_Select.Visible, locked.m_Select_2.Visible));
        Choose(row: 3, _ => true);
        Assert.Contains("Reach the Bronze League", ((UI_ItemOperation)picker.m_HeadBoxList.Item(4)!).m_Text.Text);

        void Choose(int row, Func<UI_Select, bool> which)
        {
            _game.App.Step(0.5);
            _game.Tap(((UI_HeadGroup)picker.m_HeadBoxList.Item(row)!).Children.OfType<UI_Select>().First(which));
            _game.App.Step(0.5);
        }
    }

    [Fact]
    public void Another_clan_shows_at_once_and_another_language_after_the_start()
    {
        UI_Set page = Open<UI_Set>(ComDef.PlayerSettingUI);
        _game.Tap(page.m_PlayerInfo.m_DetailedInf.m_Language);
        UI_LanguageNtionality picker = page.Children.OfType<UI_LanguageNtionality>().Single();
        _game.Tap(picker.m_Nationality);
        Choose("Clan of the Owl");
        _game.Online.WaitUntil(() => User.NationalFlag == 4);
        Assert.EndsWith("flag-owl", page.m_PlayerInfo.m_Player.m_Flag.Url);

        _game.Tap(picker.m_Language);
        Choose("Deutsch");
        _game.Online.WaitUntil(() => _game.App.App.Host.IsRestartRequested);
        LocalizationManager.Instance.Init();
        Assert.Equal("de-DE", LocalizationManager.Instance.CurrentLanguage);

        void Choose(string name)
        {
            _game.App.Step(0.5);
            _game.Tap(picker.m_LanguageList.Children.Cast<UI_SelectFlag>().First(row => row.m_Language.Text == name));
            _game.App.Step(0.5);
            _game.Tap(BootedGame.MessageBox.m_Btn_ok);
        }
    }

    [Fact]
    public void Each_figure_stands_under_its_own_name()
    {
        (User.Cup, User.Cup_history, User.Rank_best) = (120, 130, 70);
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_EXP, num = 33 });
        UI_Player player = Open<UI_Set>(ComDef.PlayerSettingUI).m_PlayerInfo.m_Player;
        Assert.Equal(("Jarl", "0"), (player.m_Name.Text, player.m_Vip.m_Vip_2.Text));
        Assert.StartsWith("33/", player.m_ExpSlider.m_Experience.Text);
        UI_DetailedInf page = Panel<UI_Set>(ComDef.PlayerSettingUI).m_PlayerInfo.m_DetailedInf;
        Assert.Equal(
            [
                "Player ID 100001", "Castle Level 1", "Heroes 3", "Alliance None",
                "Arena League Wood", "Cups 120", "Best Cups 130", "Rank –", "Best Rank 70",
            ],
            page.m_ListLab1.Children.Concat(page.m_ListLab2.Children).Cast<UI_InfoContent>()
                .Select(row => $"{row.m_Head.Text} {(row.m_Foot2.Visible ? row.m_Foot2.m_Foot : row.m_Foot1.m_Foot).Text}")
                .Where(figure => !figure.StartsWith("Defense Power")));
    }

    [Fact]
    public void The_card_of_a_player_comes_with_the_profile_and_an_unknown_one_closes_it()
    {
        PlayerContext.Instance.GetPlayerInfo(User.UserID, false);
        Screens.Open(ComDef.PlayerInfoUI, push: false);
        var card = Panel<PlayerInfo.UI_PlayerInfo>(ComDef.PlayerInfoUI);
        Assert.Equal((false, false), (card.Visible, ((UIWindow)card.Parent!).Modal));
        _game.Online.WaitUntil(() => card.Visible);
        Assert.Equal((User.Nickname, true), (card.m_Board.m_Player.m_Name.Text, card.m_Board.m_Tip.Visible));
        Assert.Equal("Online", card.m_Board.m_Player.m_Time.Text);
        long power = PlayerContext.Instance.formationModel.GetDefaultFormationData().power;
        Assert.Equal($"{power}", card.m_Board.m_DfendNumber.Text);
        PlayerInfo.UI_FormationListItem team = card.m_Board.m_DefendFormation;
        Assert.Equal(
            PlayerContext.Instance.formationModel.GetDefaultFormationData().heroList.Select(hero => hero > 0),
            new[] { team.m_HeroItem1, team.m_HeroItem2, team.m_HeroItem3, team.m_HeroItem4, team.m_HeroItem5 }
                .Select(place => place.m_Btn_Hero.Visible));

        card.m_Board.m_Player.Refresh(new(new Server.GetPlayerInfoReply
        {
            cup = 2000, rank = 17, offline = (int)EngineUtil.GetServerTime() - 7200,
        }));
        Assert.Equal(
            ("17", "2000", "Last seen\u00A02h ago"),
            (card.m_Board.m_Player.m_RankNumber.Text, card.m_Board.m_Player.m_Cupber.Text, card.m_Board.m_Player.m_Time.Text));

        PlayerContext.Instance.GetPlayerInfo(-5, false);
        _game.Online.WaitUntil(() => !Screens.IsUIShow(ComDef.PlayerInfoUI));
        Assert.Equal("This player could not be found.", MainScreenGame.Tip);
    }

    [Fact]
    public void Who_stands_above_a_member_can_raise_or_remove_him()
    {
        AllianceModuleData own = PlayerContext.Instance.AllianceModuleData;
        _game.Online.Server.Edit(game => AllianceRules.JoinAlliance(game, game.World.Alliances.First()));
        var card = PlayerInfo.UI_PlayerAlliance.CreateInstance();
        Button[] buttons = [card.m_Btn_DownPosition, card.m_Btn_ChangeAdmin, card.m_Btn_UpPosition, card.m_Btn_Leave];
        (int Mine, int Theirs, string Offers)[] cases =
        [
            (1, 2, "Demote Member, Hand Over Leadership"), (1, 3, "Promote Member, Remove Member"),
            (1, 4, "Promote Member, Remove Member"), (2, 1, ""), (2, 2, ""), (2, 3, "Remove Member"), (3, 4, ""),
        ];
        foreach ((int mine, int theirs, string offers) in cases)
        {
            _game.Online.Server.Edit(game => game.Save.Alliance.Position = mine);
            own.GetAllianceInfo(isMy: true, 0);
            _game.Online.WaitUntil(() => own.MyMemberdata?.powerLevel == mine);
            Refresh(own.MyAllianceInfoData.alliance!);
            Assert.Equal(offers, string.Join(", ", buttons.Where(button => button.Visible).Select(button => button.Text)));
            Refresh(new Alliance { allianceId = -1 });
            Assert.DoesNotContain(buttons, button => button.Visible);

            void Refresh(Alliance theirAlliance) => card.Refresh(
                new(new Server.GetPlayerInfoReply { alliancePowerLevel = theirs, AllianceInfo = theirAlliance }), own);
        }
    }

    [Theory]
    [InlineData(ComDef.PlayerInfoUI, false)]
    [InlineData(ComDef.PlayerInfoUI, true)]
    [InlineData(ComDef.AllianceInfoUI, false)]
    [InlineData(ComDef.AllianceInfoUI, true)]
    [InlineData(ComDef.ArenaUI, false)]
    [InlineData(ComDef.ArenaUI, true)]
    public void What_comes_with_a_late_answer_opens_only_where_it_was_asked_for(string screen, bool goesOn)
    {
        var silence = new TaskCompletionSource();
        _game.Online.Server.Faults.BeforeSending = () => silence.Task;
        if (screen == ComDef.ArenaUI) MainScreenGame.MainScreen.EventOnArenaBtnClick();
        else if (screen == ComDef.PlayerInfoUI) PlayerInfoUITask.Open(User.UserID);
        else
        {
            PlayerContext.Instance.AllianceModuleData.GetAllianceInfo(isMy: false, 1001);
            Screens.Open(screen, push: false);
        }
        _game.App.Step(1);
        if (goesOn) _game.Tap(_game.MainPanel.m_BtnMap);
        _game.Online.Server.Faults.BeforeSending = null;
        silence.SetResult();
        _game.App.Step(2);
        Assert.Equal(!goesOn, Screens.IsUIShow(screen));
    }

    [Fact]
    public void What_the_server_has_skipped_keeps_no_other_card_or_alliance_away()
    {
        NetworkFaults faults = _game.Online.Server.Faults;
        // Nobody can wait for what never comes.
        faults.BeforeSending = () => Task.CompletedTask;
        faults.EditReply = answer => (answer.getPlayerInfoReply, answer.getAllianceInfoReply) = (null, null);
        Look(User.UserID + 1, 1001);
        faults.EditReply = null;
        Look(User.UserID, 1002);
        Assert.Equal((User.UserID, 1002), (
            PlayerContext.Instance.PlayerInfo.userId,
            PlayerContext.Instance.AllianceModuleData.CheckAllianceInfoData.alliance?.allianceId));

        void Look(int player, int alliance)
        {
            PlayerContext.Instance.GetPlayerInfo(player, targetIsRobot: false);
            PlayerContext.Instance.AllianceModuleData.GetAllianceInfo(isMy: false, alliance);
            // The server answers in turn.
            _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        }
    }

    [Fact]
    public void A_card_that_was_closed_before_its_answer_came_isnt_shown_for_the_next_player()
    {
        NetworkFaults faults = _game.Online.Server.Faults;
        // Other servers don't say again who was asked for.
        faults.EditReply = answer => answer.getPlayerInfoReply?.userId = 0;
        PlayerInfoUITask.Open(User.UserID);
        Screens.CloseUI(ComDef.PlayerInfoUI);
        _game.Online.Send<Server.GetVigorPointReply>(new Client.ClientMessage { getVigorPoint = new() });
        Assert.False(PlayerContext.Instance.PlayerInfo.IsFound);
    }

    [Fact]
    public void A_gift_code_brings_its_gifts_once()
    {
        UI_Set page = Open<UI_Set>(ComDef.PlayerSettingUI);
        int diamonds = User.Diamond;
        Redeem("793");
        _game.Online.WaitUntil(() => User.Diamond == diamonds + 50);
        var gift = (UI_ItemCell2)Assert.Single(Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children, cell =>
            ((UI_ItemCell2)cell).m_Btn_ItemCell._configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND);
        Assert.Equal("50", gift.m_Btn_ItemCell.m_Count.Text);
        Screens.CloseUI(ComDef.ObtainingItems);
        Redeem("793");
        _game.Online.WaitUntil(() => MainScreenGame.Tip != null);
        Assert.Equal(diamonds + 50, User.Diamond);

        void Redeem(string code)
        {
            _game.App.Step(0.5);
            _game.Tap(page.m_PlayerInfo.m_DetailedInf.m_ExchangeCode);
            UI_GiftBag box = page.Children.OfType<UI_GiftBag>().Single();
            box.m_Enter.PlainText = code;
            _game.Tap(box.m_Sure);
            Assert.False(box.VisibleInTree);
        }
    }

    [Fact]
    public void Settings_hold_at_once_and_after_the_next_start()
    {
        UI_Set all = Open<UI_Set>(ComDef.PlayerSettingUI);
        UI_BasicSetting page = all.m_Setting.m_BasicSetting;
        page.m_FightType.m_Select.Click();
        var ways = Panel<UI_FightModify>(ComDef.FightModify);
        ways.m_Choose.m_Handle1.Click();
        ways.m_Sure.Click();
        Assert.Equal((EmOperation.Click, EmOperation.Click), (User.fightOperation, new UserBase().fightOperation));
        // Who only looks at the other way keeps his own.
        page.m_FightType.m_Select.Click();
        ways.m_Choose.m_Handle2.Click();
        ways.m_Btn_Close.Click();
        page.m_FightType.m_Select.Click();
        Assert.Equal(EmOperation.Click, ways.m_Choose.Selected);
        ways.m_Choose.m_Handle2.Click();
        ways.m_Sure.Click();
        Assert.Equal(EmOperation.Slide, User.fightOperation);
        page.m_GameEffect.m_LowEff.Click();
        page.m_Volume.m_MusicVo.m_SlideBg.Click();
        Assert.Equal((30, 0f), (_game.App.App.Host.TargetFrameRate, SoundManager.Instance.m_BgSoundVolume));
        Assert.Equal(1, SoundManager.Instance.m_ClipSoundVolume);
        page.m_Volume.m_SoundVo.m_SlideBg.Click();
        Assert.Equal(0, SoundManager.Instance.m_ClipSoundVolume);
        // Who moves a volume wants to hear it.
        all.m_c1.SelectedIndex = 1;
        _game.App.Step(1);
        _game.Tap(page.m_Volume.m_SoundVo.m_SliderNum);
        Assert.Equal((0, 0.5), (SoundManager.Instance.m_BgSoundVolume, Math.Round(SoundManager.Instance.m_ClipSoundVolume, 1)));
        page.m_Volume.m_MusicVo.m_SlideBg.Click();
        SkiaSharp.SKRect sounds = page.m_Volume.m_SoundVo.m_SliderNum.GlobalRect;
        _game.App.Drag(sounds.MidX, sounds.MidY, sounds.Left - 10, sounds.MidY).Step(0.5);
        Assert.Equal((1, 0), (SoundManager.Instance.m_BgSoundVolume, SoundManager.Instance.m_ClipSoundVolume));
        page.m_Volume.m_MusicVo.m_SlideBg.Click();

        _game.App.App.Host.TargetFrameRate = 60;
        SoundManager.Instance.m_BgSoundVolume = 1;
        QualityUtil.Apply();
        new InfoSettingData().ApplySound();
        Assert.Equal((30, 0f), (_game.App.App.Host.TargetFrameRate, SoundManager.Instance.m_BgSoundVolume));
        page.m_GameEffect.m_HighEff.Click();
        Assert.Equal(60, _game.App.App.Host.TargetFrameRate);

        var later = UI_BasicSetting.CreateInstance();
        later.Init();
        UI_Volume volumes = later.m_Volume;
        Assert.Equal((100, "off"), (volumes.m_MusicVo.m_SliderNum.Value, volumes.m_MusicVo.m_SlideBg.m_c1.SelectedPage));
        Assert.Equal((0, "off"), (volumes.m_SoundVo.m_SliderNum.Value, volumes.m_SoundVo.m_SlideBg.m_c1.SelectedPage));
    }

    private static T Open<T>(string screen) where T : Component =>
        (T)Screens.Open(screen, push: false)!.mWindow!.Content!;
}
