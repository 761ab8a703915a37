using UIPrefab;

namespace VelkGame
{
    [Screen(ComDef.MailBoxUI, ResourceBar = ResourceLabShowType.City)]
    public sealed class MailBoxUITask(string name) : PanelTask<UI_Canvas_MailBox>(name)
    {
        /// <summary>Interval for updating the displayed age of all mail, in seconds.</summary>
        private const double AgeInterval = 30;

        private const double BannerInterval = 5;

        private static MailBoxData Model => PlayerContext.Instance.MailBoxData;

        /// <summary>Whether the list contains any mail. The tutorial waits until it does.</summary>
        public bool HasMailItem => GetUIByFuncEx("MailItem", "0") != null;

        protected override Node CloseButton => panel.m_BackBtn;

        protected override void OnOpened()
        {
            Model.showRedPoint = false;
            EventManager.Brocast(EventNameConstant.EventOnRefreshMailBoxRedPoint);
            panel.Banners.TurnAutomatically(BannerInterval, Scope);
            App.Current.Every(AgeInterval, Refresh, Scope);
        }

        protected override void StartUpdateView()
        {
            panel.SetManageMode(false);
            Model.GetMailList();
        }

        public override void Refresh() => panel.Refresh();

        /// <summary>Returns the button of a mail in the list, so that the tutorial can point to it.</summary>
        /// <param name="paramStr">The mail's index in the list.</param>
        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
        {
            if (funcStrEx != "MailItem" || mainFPanel == null) return null;
            if (!int.TryParse(paramStr, out int index)) return null;

            var row = panel.m_ListScro.Item(index) as UI_MailItem;
            return row?.m_MailBtn;
        }
    }
}

namespace UIPrefab
{
    /// <summary>The mail list. In manage mode, mail can be selected and deleted.</summary>
    public partial class UI_Canvas_MailBox
    {
        private const int BannerGroup = 4;

        private bool _isManaging;

        private static MailBoxData Model => PlayerContext.Instance.MailBoxData;
        private static List<MailData> Mails => Model.MailList;

        /// <summary>The banner carousel above the list.</summary>
        public Pager Banners { get; private set; } = null!;

        protected override void OnBuilt()
        {
            m_ListScro.SetRowRenderer<UI_MailItem>((index, row) =>
                row.UpdateCell(Mails[index], _isManaging, m_UICtr_MailInfo.OpenPanel));
            m_OneKeyGetBtn.Clicked.Set(() => Model.GetMailAll());
            m_SetBtn.Clicked.Set(() => SetManageMode(true));
            m_CancesBtn.Clicked.Set(() => SetManageMode(false));
            m_SelectAllBtn.Changed.Set(SelectAll);
            m_DeleteBtn.Clicked.Set(DeleteSelected);
            ShowBanners();
        }

        public void Refresh()
        {
            bool hasMail = Mails.Count > 0;
            // Without any mail, there's nothing to select and delete.
            if (!hasMail)
                _isManaging = false;
            m_NoMail.Visible = !hasMail;
            m_ListScro.ItemCount = Mails.Count;
            ShowButtons();

            if (m_UICtr_MailInfo.Visible)
                m_UICtr_MailInfo.Refresh();
        }

        private void ShowButtons()
        {
            bool showActions = Mails.Count > 0 && !_isManaging;
            m_OneKeyGetBtn.Visible = showActions;
            m_SetBtn.Visible = showActions;
            m_SelectAllBtn.Visible = _isManaging;
            m_DeleteBtn.Visible = _isManaging;
            m_CancesBtn.Visible = _isManaging;

            // Unread mail is enough to enable the button for claiming everything, because the button also marks all mail as read.
            bool canClaim = Mails.Exists(mail => mail.HasUnclaimedRewards || !mail.IsRead);
            m_OneKeyGetBtn.SetLockReason(canClaim ? null : Texts.NothingToClaim);
        }

        /// <summary>Turns manage mode on or off, and clears the selection.</summary>
        public void SetManageMode(bool isManaging)
        {
            _isManaging = isManaging;
            m_SelectAllBtn.Selected = false;
            foreach (MailData mail in Mails)
                mail.IsChoose = false;
            Refresh();
        }

        /// <summary>Asks for confirmation before deleting mail, with a warning if it has unclaimed items.</summary>
        internal static void ConfirmDelete(IReadOnlyCollection<MailData> mails, Action onConfirm)
        {
            bool hasRewards = mails.Any(mail => mail.HasUnclaimedRewards);
            PopUpUtil.Confirm(hasRewards ? Texts.DeleteMailWithItems : Texts.DeleteTheSelectedMail, Delete, Texts.DeleteMail);

            void Delete()
            {
                Model.DeleteMail(mails);
                onConfirm();
            }
        }

        private void SelectAll()
        {
            foreach (MailData mail in Mails)
                mail.IsChoose = m_SelectAllBtn.Selected;
            // Setting the number of items updates all rows.
            m_ListScro.ItemCount = Mails.Count;
        }

        private void DeleteSelected()
        {
            MailData[] selected = [.. Mails.Where(mail => mail.IsChoose)];
            if (selected.Length > 0)
                ConfirmDelete(selected, onConfirm: () => SetManageMode(false));
            else
                TipsUtil.OpenTips(Texts.ChooseFirst);
        }

        private void ShowBanners()
        {
            BannerManageListConfig[] banners =
                ConfigDataMgr.Instance.BannerManageListConfigs.Value?[BannerGroup]?.Values.ToArray() ?? [];
            m_LoopActive.SetRowRenderer<UI_Active>((index, row) =>
            {
                row.m_ActiveImg.Url = "ui://BackPack/" + banners[index].Banner;
                row.m_ActiveBtn.Clicked.Set(() => VelkUtil.Goto(banners[index].ClickFeedback));
            });
            m_LoopActive.ItemCount = banners.Length;
            Banners = new Pager(m_LoopActive);
        }
    }

    public partial class UI_MailItem
    {
        public void UpdateCell(MailData mail, bool isManaging, Action<MailData> open)
        {
            m_ReadBg.Visible = mail.IsRead;
            m_ReadIcon.Visible = mail.IsRead;
            m_UnReadBg.Visible = !mail.IsRead;
            m_UnReadIcon.Visible = !mail.IsRead;
            m_ReceiveIcon.Visible = mail.HasUnclaimedRewards;

            // Each row has the heading "Mail". The mail's own title is below.
            m_Title.Text = Texts.Mail;
            m_Content.Text = mail.Title;
            // Show an age of at least one second, because the text would be empty for anything less.
            long time = Math.Min(mail.Mail.dateline, EngineUtil.GetServerTime() - 1);
            m_Time.Text = VelkUtil.GetTimeString(time);

            m_manage.SelectedPage = isManaging ? "on" : "off";
            m_Choose.Visible = isManaging;
            m_Choose.Selected = mail.IsChoose;
            m_Choose.Changed.Set(() => mail.IsChoose = m_Choose.Selected);
            m_MailBtn.Clicked.Set(() => open(mail));
        }
    }

    /// <summary>Shows a single mail and its items.</summary>
    public partial class UI_UIControllerMailInfoUI
    {
        private MailData data = null!;

        private static MailBoxData Model => PlayerContext.Instance.MailBoxData;

        private int Index => Model.MailList.FindIndex(mail => mail.Mail.mailId == data.Mail.mailId);

        protected override void OnBuilt()
        {
            m_BackBtn.Clicked.Set(Close);
            // The previous and next mail always exist here, because the arrows are hidden otherwise.
            m_LeftBtn.Clicked.Set(() => RefreshMail(Model.MailList[Index - 1]));
            m_RightBtn.Clicked.Set(() => RefreshMail(Model.MailList[Index + 1]));
            m_CancButton.Clicked.Set(() => UI_Canvas_MailBox.ConfirmDelete([data], onConfirm: Close));
            m_ConfirmButton.Clicked.Set(() => Model.GetMailReward(data));
            m_BtnText.Text = Texts.Delete;
            m_Items.SetRowRenderer<Common.UI_ItemCell>((index, cell) => ShowItem(cell, data.itemList[index]));

            void Close() => Visible = false;
        }

        private static void ShowItem(Common.UI_ItemCell cell, Common.Item item)
        {
            cell.m_IsShowTips = true;
            cell.Refresh(item.configId, item.count, showCount: true, showName: false);
        }

        public void OpenPanel(MailData mail)
        {
            Visible = true;
            m_unfold.Play();
            SoundManager.Instance.Play2DSound("ui_letter");
            RefreshMail(mail);
        }

        /// <summary>Updates the open mail, which stays visible even if it's no longer in the list.</summary>
        public void Refresh()
        {
            int index = Index;
            bool isInList = index >= 0;
            // The list may have been reloaded since the mail was opened.
            if (isInList)
                data = Model.MailList[index];
            m_LeftBtn.Visible = index > 0;
            m_RightBtn.Visible = isInList && index + 1 < Model.MailList.Count;

            m_MailTitle.Text = data.Title;
            m_MailContenText.Text = data.ContentDes;
            m_Time.Text = TimeUtils.GetDate(data.Mail.dateline, Texts.DateAndSeconds);
            m_ExpiryIcon.Visible = m_Expiry.Visible = data.CanExpire;
            m_Expiry.Text = Localize(Texts.ExpiresIn, Duration.Short(data.SecondsLeft));
            ShowItems();
        }

        private void ShowItems()
        {
            bool hasItems = data.IsEnclosure;
            m_Line.Visible = hasItems;
            m_BottomText.Visible = hasItems;
            m_ScrollItem.Visible = hasItems;
            m_Items.ItemCount = data.itemList.Count;

            m_ConfirmButton.Visible = hasItems;
            m_ConfirmButton.SetLockReason(data.HasUnclaimedRewards ? null : Texts.NothingToClaim);
            m_BtnText2.Text = data.HasUnclaimedRewards ? Texts.ClaimMail : Texts.Claimed;
        }

        private void RefreshMail(MailData mail)
        {
            data = mail;
            m_Scroll.ScrollToTop();
            m_Items.ScrollToTop();
            // Marking mail as read also refreshes the panel.
            if (mail.IsRead)
                Refresh();
            else
                Model.SetMailRead(mail);
        }
    }
}
