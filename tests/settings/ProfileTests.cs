/*
 * Drives the player's profile screen with simulated taps and checks the outcome both on the screen
 * and in the player data. The constructor starts a game and opens the screen; each test then opens
 * a picker or dialog through one of the helpers at the end, makes a choice and waits for the data
 * to change before it reads the labels. The tests reach the game through static members such as
 * PlayerContext.UserBase and UIManager.Instance, so the class joins the "Game" collection, within
 * which xUnit runs no tests in parallel.
 */
using Common;
using Set;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the player's own profile: portrait, flag, language, statistics and gift codes.</summary>
[Collection("Game")]
public sealed class ProfileTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so no test sees another one's game.
    /// The initializer runs before the constructor's body, which needs the running game to open the
    /// screen.
    /// </summary>
    private readonly MainScreenGame _game = new();
    private readonly UI_Set _screen;

    public ProfileTests()
    {
        Screens.Open(ComDef.PlayerSettingUI, push: false);
        _screen = Panel<UI_Set>(ComDef.PlayerSettingUI);
    }

    private static UserBase User => PlayerContext.UserBase;
    private static UIManager Screens => UIManager.Instance;

    private UI_PlayerInfo Profile => _screen.m_PlayerInfo;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Name_button_opens_the_dialog_for_changing_the_name()
    {
        _game.Tap(Profile.m_Player.m_Btn_ModifyName);
        Assert.True(Screens.IsUIShow(ComDef.ChangeNameUITask));
    }

    [Fact]
    public void New_portrait_appears_on_the_profile_and_on_the_main_screen()
    {
        UI_HeadPicModify picker = OpenPortraits();
        // Read before the tap, because the wait below can only recognize the change by comparing
        // with the old value.
        int oldPortrait = User.Avatar;
        SelectPicture(picker.m_HeadList, row: 1, portrait => !portrait.m_Gou.Visible);
        // The details open as an extra row right below the tapped one, so a portrait in row 1 has
        // its details at index 2.
        var details = (UI_ItemOperation)picker.m_HeadList.Item(2)!;
        Assert.True(details.m_Select_2.Visible);

        _game.Tap(details.m_Select_2);
        _game.Online.WaitUntil(() => User.Avatar != oldPortrait);
        string picture = PathUtil.GetHeadIconById(User.Avatar);
        Assert.Equal(picture, Profile.m_Player.m_Head.m_Head.Url);
        Assert.Equal(picture, _game.MainPanel.m_Player.m_SimpleHead.m_Head.Url);
        // The details row must be gone after the choice, so index 2 holds an ordinary row again or
        // nothing.
        Assert.Null(picker.m_HeadList.Item(2) as UI_ItemOperation);
    }

    [Fact]
    public void Locked_portrait_shows_how_to_get_the_hero()
    {
        UI_HeadPicModify picker = OpenPortraits();
        _game.App.Step(0.5);
        // Flattens the rows into single portraits and takes the first with a visible lock. First
        // throws if there is none, so the test relies on a new player having at least one locked
        // portrait.
        UI_Select locked = picker.m_HeadList.Children.OfType<UI_HeadGroup>()
            .SelectMany(row => row.Children.OfType<UI_Select>())
            .First(portrait => portrait.m_Head.m_HeadPicLock.VisibleInTree);
        locked.Press();
        _game.App.Step(0.5);

        // The row of the locked portrait isn't known here, so the details are found by type.
        // Single also checks that exactly one details row is open.
        picker.m_HeadList.Children.OfType<UI_ItemOperation>().Single().m_Select.Press();
        Assert.True(Screens.IsUIShow(ComDef.GetItemUITask));
    }

    [Fact]
    public void Portrait_picker_stays_open_only_until_the_player_leaves_the_profile()
    {
        Screens.Open(ComDef.PlayerSettingUI, push: true);
        UI_HeadPicModify picker = OpenPortraits();
        // A visit to another screen and back must leave the picker open. Only closing the profile
        // itself, below, may dismiss it.
        Screens.Open(ComDef.LuckyUITask, push: true);
        Screens.CloseUI(ComDef.LuckyUITask);
        Assert.True(picker.Visible);

        // Links to the city or a map close the profile without closing the picker first.
        Screens.CloseUI(ComDef.PlayerSettingUI);
        Screens.Open(ComDef.PlayerSettingUI, push: true);
        Assert.False(picker.Visible);
    }

    [Fact]
    public void Portrait_frame_can_be_changed()
    {
        UI_HeadPicModify picker = OpenPortraits();
        picker.m_c1.SelectedPage = "frames";
        int oldFrame = User.AvatarFrame;
        SelectPicture(picker.m_HeadBoxList, row: 1, frame => !frame.m_Gou.Visible);
        _game.Tap(((UI_ItemOperation)picker.m_HeadBoxList.Item(2)!).m_Select_2);
        _game.Online.WaitUntil(() => User.AvatarFrame != oldFrame);
    }

    [Theory]
    [InlineData(3, "Reach the Bronze League")]
    [InlineData(5, "Reach VIP level 3.")]
    public void Locked_frame_shows_how_to_unlock_it(int row, string condition)
    {
        UI_HeadPicModify picker = OpenPortraits();
        picker.m_c1.SelectedPage = "frames";
        // The predicate accepts the first frame in the row. For row 3, the details are then at
        // index 4.
        SelectPicture(picker.m_HeadBoxList, row, _ => true);
        var details = (UI_ItemOperation)picker.m_HeadBoxList.Item(row + 1)!;
        Assert.Contains(condition, details.m_Text.Text);
        // A locked frame offers m_Select, which leads to the way to get it, in place of
        // m_Select_2, which would apply it.
        Assert.True(details.m_Select.Visible);
        Assert.False(details.m_Select_2.Visible);
    }

    [Fact]
    public void New_flag_appears_immediately()
    {
        UI_LanguageNtionality picker = OpenLanguages();
        _game.Tap(picker.m_Nationality);
        SelectRow(picker, "Clan of the Owl");
        // The row is found by its visible name, but the choice is stored as a number, which is 4
        // for this clan.
        _game.Online.WaitUntil(() => User.NationalFlag == 4);
        Assert.EndsWith("flag-owl", Profile.m_Player.m_Flag.Url);
    }

    [Fact]
    public void New_language_restarts_the_game()
    {
        UI_LanguageNtionality picker = OpenLanguages();
        _game.Tap(picker.m_Language);
        SelectRow(picker, "Deutsch");
        _game.Online.WaitUntil(() => _game.App.App.Host.IsRestartRequested);
        // The process keeps running, so the test calls Init itself to load the saved language as a
        // new start would.
        LocalizationManager.Instance.Init();
        Assert.Equal("de-DE", LocalizationManager.Instance.CurrentLanguage);
    }

    [Fact]
    public void Profile_shows_the_name_with_VIP_level_and_experience()
    {
        // Changes only the client's data, so the screen has to be refreshed by hand. The number
        // after the slash isn't checked.
        PlayerContext.Instance.UpdateCurrency4Server(new Currency { type = CURRENCY_TYPE.CURRENCY_TYPE_EXP, num = 33 });
        _screen.Refresh();
        Assert.Equal("Jarl", Profile.m_Player.m_Name.Text);
        Assert.Equal("0", Profile.m_Player.m_Vip.m_Vip_2.Text);
        Assert.StartsWith("33/", Profile.m_Player.m_ExpSlider.m_Experience.Text);
    }

    [Fact]
    public void Profile_lists_the_player_statistics()
    {
        // The three numbers differ, so a line that reads the wrong field fails the test.
        User.Cup = 120;
        User.Cup_history = 130;
        User.Rank_best = 70;
        _screen.Refresh();

        UI_DetailedInf lists = Profile.m_DetailedInf;
        IEnumerable<Node> rows = lists.m_ListLab1.Children.Concat(lists.m_ListLab2.Children);
        IEnumerable<string> lines = rows.Cast<UI_InfoContent>().Select(ReadLine);
        string[] expected =
        [
            "Player ID 100001", "Castle Level 1", "Heroes 3", "Alliance None",
            "Arena League Wood", "Cups 120", "Best Cups 130", "Rank –", "Best Rank 70",
        ];
        // The order matters: all lines of the first list come before those of the second. The
        // defense power is left out and thus not checked.
        Assert.Equal(expected, lines.Where(line => !line.StartsWith("Defense Power")));

        static string ReadLine(UI_InfoContent line)
        {
            // A line has two places for its value, and the second one counts if it is visible. The
            // title "Cups" and the value "120" give "Cups 120".
            string value = line.m_Foot2.Visible ? line.m_Foot2.m_Foot.Text : line.m_Foot1.m_Foot.Text;
            return $"{line.m_Head.Text} {value}";
        }
    }

    [Fact]
    public void Gift_code_can_be_redeemed_once()
    {
        int diamonds = User.Diamond;
        RedeemGiftCode("793");
        _game.Online.WaitUntil(() => User.Diamond == diamonds + 50);
        // The code may give other rewards too, but exactly one cell must contain diamonds.
        var reward = (UI_ItemCell2)Assert.Single(Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList.Children, IsDiamonds);
        Assert.Equal("50", reward.m_Btn_ItemCell.m_Count.Text);
        Screens.CloseUI(ComDef.ObtainingItems);

        RedeemGiftCode("793");
        // The second attempt changes no balance that could be waited for, so its end is recognized
        // by the tip.
        _game.Online.WaitUntil(() => MainScreenGame.Tip != null);
        Assert.Equal(diamonds + 50, User.Diamond);

        static bool IsDiamonds(Node cell) =>
            ((UI_ItemCell2)cell).m_Btn_ItemCell._configId == (int)CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND;
    }

    private UI_HeadPicModify OpenPortraits()
    {
        _game.Tap(Profile.m_Player.m_Select);
        return _screen.Children.OfType<UI_HeadPicModify>().Single();
    }

    private UI_LanguageNtionality OpenLanguages()
    {
        _game.Tap(Profile.m_DetailedInf.m_Language);
        return _screen.Children.OfType<UI_LanguageNtionality>().Single();
    }

    /// <summary>
    /// The row is an index in the list while no details are open, since those would shift the rows
    /// below them. The steps give the list time to appear before the tap and the details time to
    /// open after it. First throws if no picture in the row matches.
    /// </summary>
    private void SelectPicture(List list, int row, Func<UI_Select, bool> predicate)
    {
        _game.App.Step(0.5);
        _game.Tap(((UI_HeadGroup)list.Item(row)!).Children.OfType<UI_Select>().First(predicate));
        _game.App.Step(0.5);
    }

    /// <summary>
    /// Tapping a row isn't enough: the choice takes effect only after OK in the message box.
    /// </summary>
    private void SelectRow(UI_LanguageNtionality picker, string name)
    {
        _game.App.Step(0.5);
        _game.Tap(picker.m_LanguageList.Children.Cast<UI_SelectFlag>().First(row => row.m_Language.Text == name));
        _game.App.Step(0.5);
        _game.TapOk();
    }

    private void RedeemGiftCode(string code)
    {
        _game.App.Step(0.5);
        _game.Tap(Profile.m_DetailedInf.m_ExchangeCode);
        UI_GiftBag dialog = _screen.Children.OfType<UI_GiftBag>().Single();
        dialog.m_Enter.PlainText = code;
        _game.Tap(dialog.m_Sure);
        // Checks only that the dialog has closed. The callers wait for the result of the code
        // themselves.
        Assert.False(dialog.VisibleInTree);
    }
}
