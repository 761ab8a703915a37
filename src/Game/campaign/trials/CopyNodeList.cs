/*
 * Lists the nodes of the current daily trial and leads from there into a fight. CopyNodeListUITask
 * passes opening and refreshing on to the panel, which reads the trial from
 * PlayerContext.curDailyCopyData, keeps its nodes in _rows and has the list draw each one as a
 * UI_CopyNode. A click goes through OnClickCell, which checks the lock and then the vigor before
 * it replaces the list with the fight's details. Closing the screen sends the map back to its
 * gates.
 */
using Common;
using DailyCopy;
using SkiaSharp;

namespace DailyCopy
{
    /// <summary>The nodes of a daily trial, which have to be won in order.</summary>
    public partial class UI_CopyNodeListPanel : IClosablePanel
    {
        private const double FadeSeconds = 0.7;

        private List<DailyCopyData2> _rows = [];

        public void Init(Action close) => m_Middle.m_MapBack.Clicked.Set(close);

        protected override void OnBuilt()
        {
            // Both callbacks read _rows when they run, so registering them once is enough even
            // though Refresh replaces the list.
            m_Middle.m_ChallengeList.SetRowRenderer<UI_CopyNode>((index, row) =>
            {
                row.Refresh(index, _rows[index]);
                row.Clicked.Set(() => OnClickCell(_rows[index]));
            });
        }

        public void Open()
        {
            m_Middle.Alpha = 0;
            Tween.To(0, 1, FadeSeconds, value => m_Middle.Alpha = value).OwnedBy(Scope);
        }

        public void Refresh()
        {
            if (PlayerContext.Instance.curDailyCopyData is not { } trial) return;

            // Each call builds new row objects, with states derived from the trial's next node: if
            // that is node 3, nodes 1 and 2 are finished, 3 has the trial's own state and 4 is
            // locked. The list is stored before ItemCount is set, because the renderer indexes
            // into it.
            _rows = trial.GetCopyList();
            m_Middle.m_Name.Text = StringUtil.Concate(trial.m_Config.DungeonName, '|');
            m_Middle.m_ChallengeList.ItemCount = _rows.Count;
        }

        /// <summary>Opens the details of a fight, or tells the player why they can't fight at this node.</summary>
        private void OnClickCell(DailyCopyData2 node)
        {
            DailyRaidConfig row = node.m_Config;
            // Asks the trial instead of the row's State, because the row is a snapshot: the trial
            // may have closed or moved on to another dungeon since the last Refresh.
            string? lockReason = PlayerContext.Instance.curDailyCopyData?.GetLockReason(row.DungeonID, row.Node);
            if (lockReason != null)
            {
                TipsUtil.OpenTips(lockReason);
                return;
            }

            int vigorCost = CampaignRules.GetVigorCost(FightEntry.ToNode(row));
            if (UI_CopyNode.Vigor < vigorCost)
            {
                PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, fromPackage: false);
                return;
            }

            // Otherwise, the map would be visible until the details have faded in.
            Motion.KeepSnapshot(Parent!);
            UIManager.Instance.CloseUI(ComDef.CopyNodeListUITask);
            NodeDetails.Open(PveFights.ForTrial(row));
            UIManager.Instance.MainUITask?.ShowHideCityBtn(bShow: false, bossbtn: false);
        }
    }

    public partial class UI_CopyNode
    {
        public static int Vigor => PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);

        public void Refresh(int index, DailyCopyData2 node)
        {
            bool isWon = node.State == DailyCopyData2.Finished;
            bool isLocked = node.State == DailyCopyData2.Locked;
            m_CircleDot1.Visible = m_CircleDot2.Visible = index > 0;
            m_Star.Visible = m_Title.Visible = isWon;
            m_Lock.Visible = isLocked;
            m_Normal.Grayed = m_NameBg1.Grayed = isLocked;
            m_Number.Visible = !isWon && !isLocked;
            m_Number.Text = $"{index + 1}";
            m_Level.Text = StringUtil.GetDiffByIndex(index) ?? "";

            // Has to run before SetDetailsVisible, which reads the icon count that is set here.
            ShowDetails(node.m_Config);
            SetDetailsVisible(!isWon);
        }

        private void SetDetailsVisible(bool visible)
        {
            Node[] details = [m_Item1, m_Number1, m_Item2, m_Number2, m_Level, m_Drops];
            foreach (Node detail in details) detail.Visible = visible;
            m_IconList.Visible = visible && m_IconList.ItemCount > 0;
        }

        /// <summary>Shows the elements of the enemies, the drops, the vigor cost and the recommended power.</summary>
        private void ShowDetails(DailyRaidConfig row)
        {
            // An empty string would split into one empty part, on which int.Parse throws, so it
            // counts as no elements, as does "0". A value of "1|3" gives two icons.
            string[] elements = row.Elements is "" or "0" ? [] : row.Elements.Split('|');
            m_IconList.SetRowRenderer<UI_Icon>((i, icon) => icon.m_Icon.Url = ElementLook.GetIcon(int.Parse(elements[i])));
            m_IconList.ItemCount = elements.Length;

            List<IntInt> drops = CityUtil.GetIntInt(row.DropIcon);
            m_Drops.SetRowRenderer<UI_DropCell>((i, cell) => cell.Refresh(drops[i]));
            m_Drops.ItemCount = drops.Count;

            int vigorCost = CampaignRules.GetVigorCost(FightEntry.ToNode(row));
            m_Number1.Text = $"{vigorCost}";
            // Having exactly the cost is enough, as in OnClickCell.
            m_Number1.Color = Vigor < vigorCost ? Theme.Color("bad") : SKColors.White;
            m_Number2.Text = $"{row.SuggestFighting}";
        }
    }

    public partial class UI_DropCell
    {
        public void Refresh(IntInt drop)
        {
            m_Item.Url = PathUtil.GetIconURLById(drop.m_Key);
            m_Number.Text = CityUtil.GetFixedResourcesNum(drop.m_Value);
        }
    }
}

namespace VelkGame
{
    [Screen(ComDef.CopyNodeListUITask, Order = -1)]
    public sealed class CopyNodeListUITask(string name) : PanelTask<UI_CopyNodeListPanel>(name)
    {
        protected override void OnOpened() => panel.Open();

        public override void Refresh() => panel.Refresh();

        protected override void Close()
        {
            // After the list has closed, GoBack shows the gates and the main board again and
            // returns the camera.
            base.Close();
            (UIManager.Instance.GetTaskBaseByName(ComDef.DailyCopyUITask) as DailyCopyUITask)?.GoBack();
        }
    }
}
