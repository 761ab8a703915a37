/*
 * Shows the Five Days event and turns taps into claims, purchases and links to other screens. The
 * screen task requests the data when it opens and runs two checks each second: one updates
 * countdowns, the other closes the screen once the event is over. The selected day and tab, the
 * score and the entries live in the shared model, and Refresh redraws from it, while the panel
 * itself keeps only the row order, the last score drawn and the rules window. Rows and offers send
 * their requests through the model, which updates itself from the reply and then raises the
 * refresh events.
 */
using Common;
using NoviceActivities;

namespace NoviceActivities
{
    /// <summary>
    /// The screen of the Five Days event, with a camp for each day, the tasks and offers of the selected day, and the final
    /// reward.
    /// </summary>
    public partial class UI_RookieActivityMinPanel
    {
        private const int GiftsTab = 1, OffersTab = 3;

        /// <summary>
        /// HasNewDay stays true until a reply marks the day as open, so Tick can ask for this
        /// request every second. The throttle stands between those calls and the server.
        /// </summary>
        private readonly ThrottledRequest _dataRequest = new(PlayerContext.Instance.GetNewbieActivityData);
        /// <summary>
        /// The tasks in the order of the rows. The row renderer looks them up by index, so
        /// ItemCount has to be set again whenever this list is replaced.
        /// </summary>
        private List<RookieActivityListData> _tasks = [];
        /// <summary>
        /// Starts at -1 so that the first refresh draws the reward and the bar even when the score
        /// is 0.
        /// </summary>
        private int _shownScore = -1;
        private UIWindow? _rules;

        private static RookieActivityModel Model => PlayerContext.Instance.rookieActivityModel;

        /// <summary>ID of the hero in the final reward. The reward is either this hero or fragments of the hero.</summary>
        private static int FinalRewardHeroId
        {
            // An item that is a fragment maps to its hero's ID. For any other item the lookup
            // gives no positive ID, and the item ID is then used as the hero ID itself.
            get
            {
                int itemId = Model.GetItem4Score().m_Key;
                int heroOfFragment = ConfigDataMgr.Instance.GetRoleId4DebrisId(itemId);
                return heroOfFragment > 0 ? heroOfFragment : itemId;
            }
        }

        /// <summary>
        /// The position gives the day: index 0 is day 1. The same rule links Tabs to
        /// currSelectActivity, so reordering either array changes what its buttons select.
        /// </summary>
        private UI_DAY[] Days => [m_Day1, m_Day2, m_Day3, m_Day4, m_Day5];
        private UI_Btn_Toggle[] Tabs => [m_DailyActivities1, m_DailyActivities2, m_DailyActivities3];

        protected override void OnBuilt()
        {
            SetUpDays();
            SetUpTabs();
            m_TipsBtn.Clicked.Set(ShowRules);
            m_RookieProgressBar.Max = Model.scoreMax;
            m_Receive.m_Receive.Text = Texts.ClaimFinalReward;
            m_Receive.Clicked.Set(ClaimFinalReward);
            m_HeroicFragments.Clicked.Set(OpenFinalRewardDetails);
            // The lambda reads the _tasks field each time a row is drawn, so RefreshTasks can
            // assign a new list without setting the renderer again.
            m_RookieList2.SetRowRenderer<UI_Lab>((index, row) => row.Show(_tasks[index]));
        }

        public void Refresh()
        {
            string start = TimeUtils.GetDate(Model.starttime, Texts.DateAndTime);
            string end = TimeUtils.GetDate(Model.endTime, Texts.DateAndTime);
            m_TimeEnd.Text = $"{start} -- {end}";

            for (int i = 0; i < Days.Length; i++)
            {
                // Gives null before the first reply or when the server sent fewer days, and the
                // button then appears locked.
                RookieActivityData? day = Model.activitylist.ElementAtOrDefault(i);
                Days[i].Show(day, isSelected: i + 1 == Model.currSelectDay);
            }

            bool showsOffers = Model.currSelectActivity == OffersTab;
            // The offers lose their notification badge once the player has seen them.
            if (showsOffers) Model.SetClickShop(Model.currSelectDay);
            // Has to follow SetClickShop, because the tab badges are worked out here. In the other
            // order, the offers badge would stay on until the next refresh.
            RefreshTab();
            RefreshScore();
            RefreshTimes();
        }

        /// <summary>Updates the countdowns, and reloads the event when it's time to unlock a day. Called every second.</summary>
        public void Tick()
        {
            RefreshTimes();
            _dataRequest.SendIf(Model.HasNewDay);
        }

        private void SetUpDays()
        {
            string[] names = [Texts.DayOne, Texts.DayTwo, Texts.DayThree, Texts.DayFour, Texts.DayFive];
            for (int i = 0; i < Days.Length; i++)
            {
                UI_DAY button = Days[i];
                // A separate copy for each handler. If the lambda captured i, all the buttons
                // would use its value after the loop, which is 5.
                int day = i + 1;
                button.m_titleNormTxt.Text = button.m_titleLightTxt.Text = $"{day}";
                button.m_DayNormTxt.Text = button.m_DayLightTxt.Text = names[i];
                button.Clicked.Set(() => SelectDay(day));
            }
        }

        private void SelectDay(int day)
        {
            // A day missing from the list counts as locked, just like one that the server reports
            // as locked.
            bool isUnlocked = Model.activitylist.ElementAtOrDefault(day - 1) is { IsOpen: true };
            if (!isUnlocked)
            {
                TipsUtil.OpenTips(Model.GetLockReason(day));
                return;
            }

            // The selection is stored in the model, not in the panel, so it outlives this panel.
            Model.currSelectDay = day;
            Refresh();
        }

        private void SetUpTabs()
        {
            for (int i = 0; i < Tabs.Length; i++)
            {
                int tab = i + 1;
                // Don't let taps mark the tab, because Refresh does that.
                Tabs[i].TogglesOnClick = false;
                Tabs[i].Clicked.Set(() =>
                {
                    Model.currSelectActivity = tab;
                    // Sort the tasks again.
                    _tasks = [];
                    // Since _tasks is now empty, RefreshTasks treats any tasks as new and sorts
                    // them, even if the player tapped the tab that was already selected.
                    Refresh();
                });
            }
        }

        /// <summary>Updates the countdown to the final reward, and the tasks that count playing time.</summary>
        private void RefreshTimes()
        {
            long secondsToFinalReward = Model.canGetTime - EngineUtil.GetServerTime();
            // With a claim time of 1000, the button is still locked at server time 999, when 1
            // second is left, and unlocked at 1000.
            bool isWaiting = secondsToFinalReward >= 1;
            m_Time.Text = isWaiting ? Duration.Full(secondsToFinalReward) : "";
            m_Time2.Visible = isWaiting;

            RefreshClaimButton(isWaiting);
            // The cast throws if the list contains anything but UI_Lab rows. On the offers tab,
            // RefreshTab sets the row count to 0.
            foreach (UI_Lab row in m_RookieList2.Children.Cast<UI_Lab>()) row.Tick();
        }

        /// <param name="isWaiting">Whether it's too early to claim the final reward.</param>
        private void RefreshClaimButton(bool isWaiting)
        {
            // The text that explains a server result has the same name as the result.
            string? lockReason = null;
            // Checked before the waiting time, so a claimed reward is reported as claimed whatever
            // the countdown says.
            if (Model.IsRewardClaimed)
                lockReason = nameof(RESULT.NEWBIE_ACTIVITY_FAIL_GET_REWARD);
            else if (isWaiting)
                lockReason = nameof(RESULT.NEWBIE_ACTIVITY_FAIL_NO_GETTIME);

            m_Receive.SetLockReason(lockReason);
            if (lockReason == null)
                FXManager.ShowEffectAtPackage("fx_UI_xinshou_anniu", m_Receive.m_EffectBg);
            else
                FXManager.HideEffectAtPackage(m_Receive.m_EffectBg);
        }

        private void RefreshTab()
        {
            // Null when there is no data for the selected day. Badges are then hidden and both
            // lists are empty.
            RookieActivityData? day = Model.GetCurrData();
            for (int i = 0; i < Tabs.Length; i++) Tabs[i].Selected = i + 1 == Model.currSelectActivity;
            RefreshTabBadges(day);

            bool showsOffers = Model.currSelectActivity == OffersTab;
            m_RookieList2.Visible = !showsOffers;
            m_DailyBenefits.Visible = showsOffers;
            if (showsOffers) m_DailyBenefits.Show(day?.shopList ?? []);

            RefreshTasks(showsOffers || day == null ? [] : GetTasks(day));
        }

        /// <summary>
        /// Entries are compared by reference. A claim changes isGet on the existing objects, so the
        /// order is kept, while a full reply from the server creates new objects, so the tasks are
        /// sorted again.
        /// </summary>
        private void RefreshTasks(List<RookieActivityListData> tasks)
        {
            // If the same tasks are already shown, keep their order. Otherwise, the rows would move when a reward is claimed.
            bool areAlreadyShown = tasks.Count == _tasks.Count && tasks.TrueForAll(_tasks.Contains);
            if (!areAlreadyShown) _tasks = SortByStatus(tasks);
            m_RookieList2.ItemCount = _tasks.Count;
        }

        private void RefreshTabBadges(RookieActivityData? day)
        {
            // isRedByShop stays true as long as an offer is left to buy, so the badge also needs
            // the record of days whose offers were seen. Otherwise only buying everything would
            // clear it.
            bool hasUnseenOffers = day is { isRedByShop: true } && !Model.GetIsClickShop(Model.currSelectDay);
            m_DailyActivities1.m_Read.Visible = day is { isRedByWelfare: true };
            m_DailyActivities2.m_Read.Visible = day is { isRedByActivity: true };
            m_DailyActivities3.m_Read.Visible = hasUnseenOffers;
        }

        /// <summary>Returns the tasks of the selected tab.</summary>
        private static List<RookieActivityListData> GetTasks(RookieActivityData day) =>
            Model.currSelectActivity == GiftsTab ? day.welfareList : day.activityList;

        /// <summary>Sorts tasks: claimable ones first, claimed ones last.</summary>
        private static List<RookieActivityListData> SortByStatus(List<RookieActivityListData> tasks) =>
            [.. tasks.OrderByDescending(task => task.isCanGet).ThenBy(task => task.isGet)];

        private void RefreshScore()
        {
            // The final reward depends on the score, so nothing here changes without it. Returning
            // early also keeps other refreshes from starting the bar's animation and the
            // full-score effect again.
            if (_shownScore == Model.score) return;

            _shownScore = Model.score;
            ShowFinalReward(Model.GetItem4Score());
            m_RookieProgressBar.TweenValue(Model.score, seconds: 0.3);
            if (Model.score >= Model.scoreMax) FXManager.ShowEffectAtPackage("fx_UI_7day_max", m_ProgressEffect, x: 190);
        }

        private void ShowFinalReward(IntInt reward)
        {
            int itemId = reward.m_Key;
            int count = reward.m_Value;
            ConfigDataMgr config = ConfigDataMgr.Instance;
            // For fragments, this is the hero they belong to, so the background shows that hero's
            // element. The icon and the count still come from the item itself.
            RoleListConfig? hero = config.GetRoleListConfig4ID(FinalRewardHeroId);
            bool isFragment = config.GetItemListConfig(itemId) is { IsFragment: 1 };
            m_Icon0.Url = PathUtil.GetIconURLById(itemId);
            // Part1 is the background, and Part2 is an icon that marks fragments.
            m_Part1.Icon = PathUtil.GetCommonIconURL($"ElementBG{hero?.Element}");
            m_Part2.Visible = isFragment;
            m_Text3.Text = $"{count}";
        }

        /// <summary>
        /// The window is null until the player first opens the rules, and this can run without that
        /// having happened.
        /// </summary>
        public void HideRules() => _rules?.Hide();

        private void ClaimFinalReward()
        {
            // A tier applies up to its Integral value. With tiers at 40 and 100, a score of 30
            // gets the first tier and the player is asked, while 45 already gets the same tier as
            // 100 and the claim is sent at once.
            if (Model.CanImproveFinalReward)
                PopUpUtil.Confirm(Texts.AskTakeFinalReward, Model.ClaimFinalReward, dependsOn: () => Model.IsOver);
            else
                Model.ClaimFinalReward();
        }

        private void ShowRules()
        {
            if (_rules == null)
            {
                var rules = UI_ActivitiesTip.CreateInstance();
                _rules = new UIWindow(rules) { SortingOrder = 2 };
                // Needs _rules to be assigned first, because creating a delegate from a null
                // window would throw. The window is built once and then reused.
                rules.Init(_rules.Hide);
            }
            _rules.Show();
        }

        private static void OpenFinalRewardDetails()
        {
            // A hero the player owns is opened with the player's own data. Otherwise, the details
            // are opened from the hero's ID alone.
            if (PlayerContext.Instance.m_DevelopData.GetHero4RoleId(FinalRewardHeroId, out HeroDevelopData? ownedHero))
                CardTips.UI_CardTipsPanel.Open(ownedHero, ad: "", callBack: null);
            else
                CardTips.UI_CardTipsPanel.Open(FinalRewardHeroId, EMCardType.hero, ad: "");
        }
    }

    public partial class UI_DAY
    {
        public void Show(RookieActivityData? day, bool isSelected)
        {
            bool isUnlocked = day is { IsOpen: true };
            m_DayNormal.Visible = !isSelected;
            m_DayLight.Visible = isSelected;
            m_lockGroup.Visible = !isUnlocked;
            // Locked days stay touchable on purpose, because SelectDay answers a tap on them with
            // the reason for the lock.
            Touchable = !isSelected;
            // isUnlocked is true only if day isn't null, which makes the "!" valid. Offers don't
            // count here, just as in the model's IsShowRed.
            m_Read.Visible = isUnlocked && (day!.isRedByWelfare || day.isRedByActivity);
        }
    }

    /// <summary>
    /// A task with its progress and rewards, and a button that claims the rewards or opens the screen where the task can be done.
    /// </summary>
    public partial class UI_Lab
    {
        /// <summary>
        /// Null until Show is called, and Tick does nothing until then.
        /// </summary>
        private RookieActivityListData? _task;

        /// <summary>Whether the button opens a screen instead of claiming the rewards.</summary>
        private bool _hasLink;

        public void Show(RookieActivityListData task)
        {
            _task = task;
            m_Title.Text = task.config?.Describe ?? "";
            ShowRewards(task.items);

            // The button of an unfinished task opens the screen where the player can do it. "0" means that there's none.
            bool isUnfinished = !task.isGet && !task.isCanGet;
            // A task without a config gets no link. A claimable task doesn't either, so its button
            // claims the rewards.
            _hasLink = isUnfinished && task.config is { Trace: not "0" };
            m_isGet.Visible = task.isGet;
            m_Receive.Visible = !task.isGet;
            m_BtnYello.Visible = !_hasLink;
            m_BtnBlue.Visible = _hasLink;
            // An unfinished task without a link already gets the claim handler, and Tick keeps the
            // button locked until the goal is reached. A playing-time task can thus become
            // claimable without another call to Show.
            if (_hasLink)
                m_Receive.Clicked.Set(() => VelkUtil.Goto(task.config!.Trace, ComDef.RookieActivityUI));
            else
                m_Receive.Clicked.Set(() => PlayerContext.Instance.rookieActivityModel.ClaimTask(task));
            // Sets the lock and the progress text, and depends on _task and _hasLink from above.
            Tick();
        }

        private void ShowRewards(List<Item> rewards)
        {
            List cells = m_RewardsList.m_RewardsList;
            cells.SetRowRenderer<UI_ItemCell>((index, cell) =>
                cell.Refresh(index, rewards[index], showCount: true, showName: false));
            cells.ItemCount = rewards.Count;
        }

        public void Tick()
        {
            if (_task == null) return;

            // For tasks that count playing time, Progress grows with the local clock, so this can
            // become true between two server replies.
            bool isCompleted = _task.Progress >= _task.configValue;
            // A button with a link must stay usable while the task is unfinished, since it leads
            // to where the task can be done.
            bool isLocked = !isCompleted && !_hasLink;
            m_Receive.SetLockReason(isLocked ? nameof(RESULT.NEWBIE_ACTIVITY_FAIL_NO_FINISH) : null);
            m_SpeedOfProgress.Text = GetProgressText(_task, isCompleted);
        }

        /// <summary>
        /// Returns a task's progress, such as "2/5". If the task counts playing time, returns the time left instead, or an empty
        /// string once the task is completed.
        /// </summary>
        private static string GetProgressText(RookieActivityListData task, bool isCompleted)
        {
            int goal = task.configValue;
            string color = isCompleted ? DevelopTexts.GainColor : DevelopTexts.NotEnoughColor;
            if (task.currType == EmActivityType.Progress)
            {
                // Progress can exceed the goal, so 7 out of 5 is shown as "5/5".
                int progress = Math.Min(task.Progress, goal);
                return $"{ColorUtil.AddColorF(progress, color)}/{goal}";
            }

            // A claimed task shows no countdown, even if its progress is below the goal.
            if (isCompleted || task.isGet) return "";

            // With a goal of 600 and a progress of 480, the countdown shows 120 seconds.
            int secondsLeft = goal - task.Progress;
            return ColorUtil.AddColorF(Duration.Full(secondsLeft), color);
        }
    }

    public partial class UI_DailyBenefits
    {
        public void Show(List<RookieActivityListData> offers)
        {
            // The first offer goes to m_low and the second to m_super, so the order of the
            // server's list decides the place. Further offers aren't shown, and an empty list
            // hides both.
            m_low.Visible = offers.Count > 0;
            m_super.Visible = offers.Count > 1;
            if (offers.Count > 0) ShowOffer(offers[0], m_low.m_ShopList, m_low.m_Price, m_low.m_btnyellow);
            if (offers.Count > 1) ShowOffer(offers[1], m_super.m_ShopList, m_super.m_Price, m_super.m_btnyellow);
        }

        private static void ShowOffer(RookieActivityListData offer, List items, Text oldPriceText, UI_btnyellow buyButton)
        {
            items.SetRowRenderer<UI_ShopListItem>((index, row) => row.SetData(offer.items[index]));
            items.ItemCount = offer.items.Count;

            int oldPrice = CityUtil.GetFirstIntInt(offer.shopConfig?.OldCost).m_Value;
            int price = CityUtil.GetFirstIntInt(offer.shopConfig?.NewCost).m_Value;
            oldPriceText.Text = $"{oldPrice}";
            buyButton.m_BuyPrice.Text = $"{price}";
            buyButton.m_Buy.Text = offer.isGet ? Texts.Bought : Texts.BuyBargain;
            buyButton.Enabled = !offer.isGet;
            // Set on each call, so that the button uses the offer and price now on display. The
            // balance is checked before the player is asked to confirm, and the request is sent
            // only after that.
            buyButton.Clicked.Set(() =>
            {
                if (PlayerContext.CheckDiamonds(price)) PlayerContext.Instance.rookieActivityModel.ConfirmPurchase(offer);
            });
        }
    }

    /// <summary>An item in an offer.</summary>
    public partial class UI_ShopListItem
    {
        public void SetData(Item item)
        {
            // The cell's own count is turned off because m_Num shows it.
            m_ItemCell.Refresh(item.configId, item.count, showCount: false, showName: false);
            m_Num.Text = $"{item.count}";
            m_Name.Text = ConfigDataMgr.Instance.GetItemNameByID(item.configId) ?? "";
        }
    }

    /// <summary>A pop-up with the rules of the Five Days event.</summary>
    public partial class UI_ActivitiesTip
    {
        protected override void OnBuilt()
        {
            m_BoxName.Text = Texts.Rules;
            m_Title.Text = Texts.FiveDayChallenge;
            m_Rule.Text = Texts.HowItWorks;
            m_Content1.Text = Texts.FiveDayChallengeHelp;
            m_Content2.Text = Texts.WhatYouCanDo;
            m_Content3.Text = Texts.WhatItBrings;

            // The text has the form "name;description|name;description".
            string[] lines = Localize(Texts.FiveDayChallengeSummary).Split('|');
            m_ContentList.SetRowRenderer<UI_ContentLabItem>((index, row) =>
            {
                // "A;x|B" gives two rows, the second with an empty description. Split returns at
                // least one part, so only the second part needs a fallback.
                string[] parts = lines[index].Split(';');
                row.m_Content1.Text = parts[0];
                row.m_Content2.Text = parts.ElementAtOrDefault(1) ?? "";
            });
            m_ContentList.ItemCount = lines.Length;
        }

        /// <summary>
        /// The content doesn't know the window around it, so ShowRules passes in that window's
        /// Hide.
        /// </summary>
        public void Init(Action close) => m_Back.Clicked.Set(close);
    }
}

namespace VelkGame
{
    [Screen(ComDef.RookieActivityUI, ResourceBar = ResourceLabShowType.Lucky)]
    public sealed class RookieActivityUITask(string name) : PanelTask<UI_RookieActivityMinPanel>(name)
    {
        protected override Node CloseButton => panel.m_Back;

        protected override void OnOpened()
        {
            PlayerContext.Instance.GetNewbieActivityData();
            // Both timers are bound to Scope, as is hiding the rules, which sit in a window of
            // their own and not inside this panel.
            App.Current.Every(1, panel.Tick, Scope);
            App.Current.Every(1, CloseIfOver, Scope);
            Scope.OnEnd(panel.HideRules);
        }

        public override void Refresh() => panel.Refresh();

        private void CloseIfOver()
        {
            // IsOver is false while the end time is 0, so the screen doesn't close before the
            // first reply has arrived.
            if (!PlayerContext.Instance.rookieActivityModel.IsOver) return;

            ServerMessages.ShowError(RESULT.NEWBIE_ACTIVITY_FAIL_TIMEOUT);
            Close();
        }
    }
}
