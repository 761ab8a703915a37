/*
 * Drives UIManager through sequences of opening, closing, going back and stepping, and checks the
 * screens' states, counters and window order. Nearly all screens are TestScreen objects that
 * differ only by name; Start and Open create them through StartUITask, and the base class then
 * calls the overrides that count. Pushed screens form the stack that Back walks through, while
 * screens opened with push: false act as pop-ups. A closed task is reused until it is stopped, so
 * its counters carry on over several openings. The manager and the log sink are static, so these
 * tests must stay in the "Game" collection, which keeps them from running in parallel.
 */
using VelkGame.UI;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class ScreenTests : IDisposable
{
    // Modes in which a test screen behaves in a special way.
    private const string FailingMode = "Break", ClosingMode = "Leave";

    /// <summary>
    /// Field initializers run from top to bottom before the constructor's body, so the headless app
    /// exists when the manager is created.
    /// </summary>
    private readonly HeadlessApp _app = new();
    private readonly UIManager _manager = UIManager.CreteUIMgr();

    /// <summary>
    /// The last child of the root is the front window, so tests of the window order compare against
    /// it.
    /// </summary>
    private Node TopWindow => _app.App.Root.Children[^1];

    /// <summary>
    /// xUnit creates a new instance for each test, so each one begins with a newly initialized
    /// manager. The names below still have to be registered, because StartUITask returns null for
    /// an unknown name.
    /// </summary>
    public ScreenTests()
    {
        _manager.Initlize();
        foreach (string name in (string[])[ComDef.ShopUI, ComDef.ChatUI, ComDef.GiftNoticeTipsUITask, ComDef.GetItemUI])
            _manager.RegisterUITaskWithGroup(name, group: 4);
    }

    /// <summary>
    /// Takes down in the reverse order of the setup: first the screens, then the tasks, and the app
    /// that hosts their windows last.
    /// </summary>
    public void Dispose()
    {
        _manager.Uninitlize();
        TaskManager.Instance?.Uninitlize();
        _app.Dispose();
    }

    [Fact]
    public void Opening_a_screen_pauses_the_one_below_unless_it_is_the_main_screen()
    {
        TestScreen main = Start(ComDef.MainUI, push: true);
        TestScreen shop = Start(ComDef.ShopUI, push: true);
        // The main screen keeps running under the shop, unlike the shop under the chat below.
        Assert.Equal(TaskBase.TaskState.Running, main.State);

        // The scope is read before the chat covers the shop, so that the assertion checks the
        // scope of the first showing.
        Scope shopScope = shop.Scope;
        TestScreen chat = Start(ComDef.ChatUI, push: true);
        Assert.Equal(TaskBase.TaskState.Paused, shop.State);
        Assert.True(shopScope.Ended);
        Assert.False(shop.mWindow!.IsShowing);

        _manager.CloseUI(chat);
        Assert.Equal(TaskBase.TaskState.Running, shop.State);
        Assert.True(shop.mWindow!.IsShowing);
        Assert.NotNull(shop.Intent);
        // One update comes from opening the shop and the second from returning to it; the same
        // goes for the openings.
        Assert.Equal(2, shop.Updates);
        Assert.Equal(2, shop.Openings);

        Assert.Same(main, _manager.Back());
        // The last screen can't be closed.
        Assert.Same(main, _manager.Back());
        // The main screen was never paused, so neither call of Back updates it again.
        Assert.Equal(1, main.Updates);
    }

    [Fact]
    public void Screens_are_updated_once_per_frame()
    {
        TestScreen shop = Start(ComDef.ShopUI, push: true);
        // Calls Tick directly instead of stepping the app, so that the number of frames is exactly
        // five.
        for (int frame = 0; frame < 5; frame++) TaskManager.Instance!.Tick();
        Assert.Equal(5, shop.Ticks);
    }

    [Fact]
    public void Open_screens_refresh_once_per_frame_after_events_and_countdowns()
    {
        TestScreen openScreen = Start(ComDef.ShopUI, push: true);
        TestScreen closedScreen = Start(ComDef.ChatUI, push: false);
        _manager.CloseUI(closedScreen);
        TimeEvent countdown = TimeEventManager.Instance.CreateTimeEvent(2);
        // The action does nothing, so the refresh expected below has to come from the end of the
        // countdown itself.
        countdown.AddAction(timePoint: 0, () => { });
        _app.Step(1.5);
        // Read after 1.5 of the 2 seconds, so that refreshes caused by the opening don't count.
        // Half a second remains, which the next step of 1 second exceeds.
        int oldRefreshes = openScreen.Refreshes;
        int oldClosedRefreshes = closedScreen.Refreshes;

        // The countdown ends during this step.
        _app.Step(1);
        Assert.Equal(oldRefreshes + 1, openScreen.Refreshes);

        EventManager.Brocast("one event");
        EventManager.Brocast("another event");
        _app.Step();
        // The two events share one refresh because they arrive before the same step: one for the
        // countdown plus one for both events makes two.
        Assert.Equal(oldRefreshes + 2, openScreen.Refreshes);
        Assert.Equal(oldClosedRefreshes, closedScreen.Refreshes);
    }

    /// <summary>
    /// A pop-up belongs to the screen that was on top when it opened. It is hidden when that screen
    /// is covered, returns with it, and closes with it.
    /// </summary>
    [Fact]
    public void Pop_ups_are_hidden_and_shown_together_with_their_screen()
    {
        Start(ComDef.MainUI, push: true);
        TestScreen mainPopup = Start(ComDef.GiftNoticeTipsUITask, push: false);
        Start(ComDef.ShopUI, push: true);
        TestScreen shopPopup = Start(ComDef.GetItemUI, push: false);

        TestScreen chat = Start(ComDef.ChatUI, push: true);
        Assert.False(shopPopup.mWindow!.IsShowing);
        _manager.CloseUI(chat);
        // Gives the window changes time to finish before the order of the windows is read.
        _app.Step(0.5);
        Assert.Same(shopPopup.mWindow, TopWindow);

        _manager.CloseUI(ComDef.ShopUI);
        Assert.False(shopPopup.IsShow);
        Assert.True(mainPopup.IsShow);

        // Going back from the shop closes its pop-up, too.
        Start(ComDef.ShopUI, push: true);
        // The pop-up was closed but not stopped, so its task is reused and shopPopup still refers
        // to the one that opens here.
        Start(ComDef.GetItemUI, push: false);
        _manager.Back();
        Assert.False(shopPopup.IsShow);
        Assert.True(mainPopup.IsShow);

        _manager.CloseUI(mainPopup);
        Assert.True(_manager.IsMainUITop);
    }

    /// <summary>
    /// ReConnectUI is on top when the pop-up opens, yet the pop-up must be tied to the shop below.
    /// Otherwise closing ReConnectUI would take the pop-up with it.
    /// </summary>
    [Fact]
    public void Pop_up_that_opens_with_a_late_reply_stays_open()
    {
        Start(ComDef.MainUI, push: true);
        Start(ComDef.ShopUI, push: true);
        _manager.Open(ComDef.ReConnectUI, push: true);
        TestScreen shopPopup = Start(ComDef.GetItemUI, push: false);
        _manager.CloseUI(ComDef.ReConnectUI);
        Assert.True(shopPopup.IsShow);

        _manager.CloseUI(ComDef.ShopUI);
        Assert.False(shopPopup.IsShow);
    }

    [Fact]
    public void Pop_up_that_is_opened_again_moves_to_the_front()
    {
        Start(ComDef.MainUI, push: true);
        TestScreen first = Start(ComDef.GetItemUI, push: false);
        Start(ComDef.GiftNoticeTipsUITask, push: false);
        // The second opening has to move the existing window in front of the other pop-up, as the
        // same task is used.
        Start(ComDef.GetItemUI, push: false);
        Assert.Same(first.mWindow, TopWindow);
    }

    [Fact]
    public void Opening_a_covered_screen_again_closes_its_old_pop_ups()
    {
        Start(ComDef.MainUI, push: true);
        Start(ComDef.ShopUI, push: true);
        TestScreen shopPopup = Start(ComDef.GetItemUI, push: false);
        Start(ComDef.ChatUI, push: true);
        // The shop is opened again while the chat covers it. It starts afresh, so the pop-up from
        // its first opening must not reappear when the second chat closes.
        Start(ComDef.ShopUI, push: true);
        TestScreen chat = Start(ComDef.ChatUI, push: true);
        _manager.CloseUI(chat);
        Assert.True(_manager.IsUIShow(ComDef.ShopUI));
        Assert.False(shopPopup.IsShow);
    }

    [Fact]
    public void Covered_screen_stays_visible_until_the_next_one_has_opened()
    {
        Start(ComDef.ShopUI, push: true);
        TestScreen chat = Start(ComDef.ChatUI, push: true);
        _app.Step(0.05);
        // After 0.05 seconds, exactly one window besides the chat is still visible, which keeps
        // the player from seeing an empty background. After 0.25 seconds in total, the chat's
        // window is the only one left.
        Assert.Single(_app.App.Root.Children, child => child != chat.mWindow && child.VisibleInTree);
        _app.Step(0.2);
        Assert.Same(chat.mWindow, Assert.Single(_app.App.Root.Children));
    }

    [Fact]
    public void Screen_is_only_created_again_if_it_was_stopped_after_closing()
    {
        TestScreen first = Start(ComDef.ShopUI, push: true);
        _manager.CloseUI(ComDef.ShopUI);
        // Closing only pauses the task, so the next opening returns the same object. After Stop,
        // the manager has to make a new one.
        Assert.Same(first, Start(ComDef.ShopUI, push: true));
        first.Stop();
        Assert.NotSame(first, Start(ComDef.ShopUI, push: true));
        // The old object was created once, although it was opened twice.
        Assert.Equal(1, first.Creations);
    }

    [Fact]
    public void Lists_start_at_the_top_but_keep_their_position_when_the_player_returns()
    {
        Start(ComDef.MainUI, push: true);
        TestScreen shop = Start(ComDef.ShopUI, push: true);
        var rows = new List { Width = 100, Height = 100 };
        shop.mWindow!.Content!.Add(rows);
        // A row of 300 in a list with a height of 100 leaves a scroll range of 200, which is the
        // position that ScrollToBottom reaches.
        rows.Add(new Node { Width = 100, Height = 300 });
        rows.ScrollToBottom();

        // Covering the shop and returning keeps the position, while closing and opening it again
        // resets it. The list itself survives both, because the task keeps its panel.
        _manager.CloseUI(Start(ComDef.ChatUI, push: true));
        Assert.Equal(200, rows.ScrollPosition);
        _manager.CloseUI(shop);
        Start(ComDef.ShopUI, push: true);
        Assert.Equal(0, rows.ScrollPosition);
    }

    [Fact]
    public void Screens_opened_during_the_menu_animation_are_created_when_it_ends()
    {
        // While the menu slides, opening a screen only registers the request; the view is created
        // when the slide ends.
        _manager.MenuSlide.Begin();
        TestScreen shop = Start(ComDef.ShopUI, push: true);
        Start(ComDef.ShopUI, push: true);
        TestScreen chat = Start(ComDef.ChatUI, push: true);
        _manager.CloseUI(chat);
        Assert.Equal(0, shop.Creations);

        _manager.MenuSlide.End();
        // Another animation of the menu must not create the views again.
        _manager.MenuSlide.Begin();
        _manager.MenuSlide.End();
        Assert.Equal(1, shop.Creations);
        // The shop was started twice during the slide, but the delayed creation leads to a single
        // update.
        Assert.Equal(1, shop.Updates);
        // The chat was closed before the slide ended, so its view is never created until it is
        // opened again below.
        Assert.Equal(0, chat.Creations);

        Start(ComDef.ChatUI, push: true);
        Assert.Equal(1, chat.Creations);
        Assert.Equal(1, chat.Updates);
    }

    [Fact]
    public void Queued_pop_ups_open_one_at_a_time_in_order_of_priority()
    {
        const string withoutScreen = "nothing";
        var opened = new List<string>();
        _manager.AddMainPopupAction(CreatePopup(ComDef.GetItemUI));
        _manager.AddMainPopupAction(CreatePopup(withoutScreen), priority: 5);
        // Queued last but with the highest priority, so it opens first. The expected order is 10,
        // then 5, then the entry with the default priority.
        _manager.AddMainPopupAction(CreatePopup(ComDef.GiftNoticeTipsUITask), priority: 10);

        // The pop-ups wait while clouds cover the main screen, and while the queue is paused.
        Start(ComDef.SwitchCloudUITask, push: false);
        Start(ComDef.MainUI, push: true);
        Assert.Empty(opened);
        // The pause is set before the clouds close, because closing them would otherwise let the
        // first pop-up open.
        _manager.Popups.IsPaused = () => true;
        _manager.CloseUI(ComDef.SwitchCloudUITask);
        Assert.Empty(opened);

        _manager.Popups.IsPaused = () => false;
        _manager.TryShowPopup();
        // Only one entry has run, since the queue waits until the screen that it opened is closed.
        Assert.Equal([ComDef.GiftNoticeTipsUITask], opened);

        _manager.CloseUI(ComDef.GiftNoticeTipsUITask);
        _app.Step();
        // The entry without a screen gives the queue nothing to wait for, so the next pop-up
        // follows within the same step.
        Assert.Equal([ComDef.GiftNoticeTipsUITask, withoutScreen, ComDef.GetItemUI], opened);

        // Records the name when the queue runs the action, not when it is added. A null result
        // means that no screen was opened.
        ActionShowUI CreatePopup(string name) => () =>
        {
            opened.Add(name);
            return name == withoutScreen ? null : Start(name, push: false);
        };
    }

    [Fact]
    public void Pop_up_that_is_queued_twice_opens_only_once()
    {
        TestScreen? report = null;
        // The delegates are kept in variables so that the same instances are queued twice; two
        // separate lambdas would count as different actions.
        ActionShowUI openPopup = () => Start(ComDef.GetItemUI, push: false);
        ActionShowUI openReport = () => report = Start(ComDef.ShopUI, push: true);
        _manager.AddMainPopupAction(openPopup);
        _manager.AddMainPopupAction(openReport);
        _manager.AddMainPopupAction(openPopup);
        _manager.AddMainPopupAction(openReport);

        Start(ComDef.MainUI, push: true);
        _manager.TryShowPopup();
        _manager.CloseUI(ComDef.GetItemUI);
        _app.Step(0.1);
        // Closing the pop-up lets the report open. One update shows that its second entry was
        // dropped.
        Assert.Equal(1, report!.Updates);

        // The report is already open, so it's only updated.
        _manager.AddMainPopupAction(openReport);
        Assert.Equal(2, report.Updates);

        // A single close has to lead back to the main screen, which also proves that no copy of
        // the report is left in the queue.
        _manager.CloseUI(report);
        _app.Step(0.1);
        Assert.True(_manager.IsShowMainUI(bCheckTop: true));
    }

    [Fact]
    public void Screen_can_close_itself_while_it_is_opening()
    {
        Start(ComDef.MainUI, push: true);
        // In this mode, StartUpdateView closes the screen, so it is already closed when Start
        // returns. The second start repeats this with a reused task, whose view exists already.
        TestScreen cloud = Start(ComDef.SwitchCloudUITask, push: false, ClosingMode);
        Assert.Equal(TaskBase.TaskState.Paused, cloud.State);
        Start(ComDef.SwitchCloudUITask, push: false, ClosingMode);
        Assert.Equal(TaskBase.TaskState.Paused, cloud.State);
        Assert.True(_manager.IsShowMainUI(bCheckTop: true));
    }

    [Fact]
    public void Screen_that_is_created_in_advance_stays_hidden()
    {
        Start(ComDef.MainUI, push: true);
        TestScreen shop = Start(ComDef.ShopUI, push: false, UITaskBase.PrepareMode);
        Assert.Equal(1, shop.Creations);
        Assert.Equal(0, shop.Openings);
        Assert.Equal(0, shop.Updates);
        // TestScreen calls Show while its view is created, and the window must be hidden
        // nevertheless.
        Assert.False(shop.mWindow!.IsShowing);
        Assert.True(_manager.IsShowMainUI(bCheckTop: true));

        Start(ComDef.ShopUI, push: true);
        // The real opening uses the view made in advance, so only the openings and updates
        // increase.
        Assert.Equal(1, shop.Creations);
        Assert.Equal(1, shop.Openings);
        Assert.Equal(1, shop.Updates);
        Assert.True(shop.mWindow.IsShowing);
    }

    [Fact]
    public void Screen_can_close_itself_when_the_player_returns_to_it()
    {
        TestScreen main = Start(ComDef.MainUI, push: true);
        TestScreen shop = Start(ComDef.ShopUI, push: true);
        TestScreen chat = Start(ComDef.ChatUI, push: true);
        // Set after the first opening, so that the shop closes itself only when the chat's closing
        // brings it back.
        shop.OnUpdate = () => _manager.CloseUI(shop);
        _manager.CloseUI(chat);
        Assert.Equal(TaskBase.TaskState.Paused, shop.State);
        Assert.False(shop.mWindow!.IsShowing);
        // The shop must be gone from the stack, too, or Back would find it instead of the main
        // screen.
        Assert.Same(main, _manager.Back());
    }

    [Fact]
    public void Screen_that_fails_to_open_is_closed_and_created_again_next_time()
    {
        // The assertions run inside the callback so that errors logged during later steps and
        // during the second opening are counted as well.
        int errors = CountErrors(() =>
        {
            Start(ComDef.MainUI, push: true);
            Assert.Null(Open(ComDef.ShopUI, push: true, FailingMode));
            Assert.True(_manager.IsUIShow(ComDef.TipsPanel));
            _app.Step();
            Assert.True(_manager.IsShowMainUI(bCheckTop: true));
            // Start passes no mode here, so the new view is created without the exception.
            Assert.True(Start(ComDef.ShopUI, push: true).IsShow);
        });
        Assert.Equal(1, errors);
    }

    [Fact]
    public void Screen_that_fails_to_open_again_does_not_affect_the_one_below()
    {
        int errors = CountErrors(() =>
        {
            Start(ComDef.MainUI, push: true);
            TestScreen shop = Start(ComDef.ShopUI, push: true);
            TestScreen chat = Start(ComDef.ChatUI, push: true);
            _manager.CloseUI(chat);

            // The chat exists already, so this failure happens in the update of a reused task
            // rather than during creation.
            chat.OnUpdate = Fail;
            Assert.Null(Open(ComDef.ChatUI, push: false));
            _app.Step();
            Assert.True(shop.IsShow);
            Assert.Equal(TaskBase.TaskState.Stopped, chat.State);
            // The failed task was stopped, so this start makes a new TestScreen, whose OnUpdate is
            // null.
            Assert.True(Start(ComDef.ChatUI, push: true).IsShow);
        });
        Assert.Equal(1, errors);
    }

    [Fact]
    public void Screen_that_fails_when_the_player_returns_to_it_is_closed()
    {
        int errors = CountErrors(() =>
        {
            TestScreen main = Start(ComDef.MainUI, push: true);
            TestScreen shop = Start(ComDef.ShopUI, push: true);
            TestScreen chat = Start(ComDef.ChatUI, push: true);

            // Fails on the way back, inside the call that closes the chat. That call must not
            // throw, and the shop must leave the stack so that Back finds the main screen.
            shop.OnUpdate = Fail;
            _manager.CloseUI(chat);
            _app.Step();
            Assert.Equal(TaskBase.TaskState.Stopped, shop.State);
            Assert.Same(main, _manager.Back());
        });
        Assert.Equal(1, errors);
    }

    /// <summary>
    /// The shop is first opened as a pop-up and then pushed. It must be listed only once, whether
    /// it is closed by name or with Back.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Screen_that_was_opened_twice_only_has_to_be_closed_once(bool stepsBack)
    {
        Start(ComDef.MainUI, push: true);
        Start(ComDef.ShopUI, push: false);
        Start(ComDef.ShopUI, push: true);
        if (stepsBack) _manager.Back();
        else _manager.CloseUI(ComDef.ShopUI);
        Assert.True(_manager.IsMainUITop);
    }

    [Fact]
    public void Unregistered_screen_cannot_be_opened() =>
        Assert.Null(_manager.StartUITask(new UIIntent(ComDef.VipUI_Chest, typeof(TestScreen))));

    private static void Fail() => throw new InvalidOperationException("thrown by the test");

    /// <summary>
    /// Swaps the static log sink for a counter while the action runs, and counts each message. The
    /// finally block restores the old sink even if an assertion in the action fails, so that later
    /// tests log normally.
    /// </summary>
    private static int CountErrors(Action action)
    {
        Action<string, Exception?> sink = EngineLog.Sink;
        int errors = 0;
        EngineLog.Sink = (_, _) => errors++;
        try
        {
            action();
        }
        finally
        {
            EngineLog.Sink = sink;
        }
        return errors;
    }

    /// <summary>
    /// The cast lets null through, so use Open where a screen is expected to fail.
    /// </summary>
    private TestScreen Start(string name, bool push, string? mode = null) => (TestScreen)Open(name, push, mode)!;

    /// <summary>
    /// The mode travels in the intent, where TestScreen reads it as Intent.TargetMode.
    /// </summary>
    private UITaskBase? Open(string name, bool push, string? mode = null) =>
        _manager.StartUITask(new UIIntent(name, typeof(TestScreen), mode), push);

    /// <summary>
    /// Counts the calls that it gets from the base class. The counters and OnUpdate belong to the
    /// task object, so they survive closing and are reset only when a new task replaces a stopped
    /// one.
    /// </summary>
    private sealed class TestScreen(string name) : UITaskBase(name)
    {
        public int Creations { get; private set; }
        public int Updates { get; private set; }
        public int Openings { get; private set; }
        public int Ticks { get; private set; }
        public int Refreshes { get; private set; }
        public Action? OnUpdate { get; set; }

        protected override Component PackageCreatePanel() => new();

        protected override void OnGameObjectCreate()
        {
            // Counted before the exception, so a failed creation is included.
            Creations++;
            if (Intent?.TargetMode == FailingMode) throw new InvalidOperationException("thrown by the test");
            mWindow!.Show();
        }

        protected override void OnOpened() => Openings++;

        protected override void OnTick() => Ticks++;

        public override void Refresh() => Refreshes++;

        protected override void StartUpdateView()
        {
            // Counted first, so that an update that throws or closes the screen is included.
            Updates++;
            OnUpdate?.Invoke();
            if (Intent?.TargetMode == ClosingMode) UIManager.Instance.CloseUI(this);
        }
    }
}
