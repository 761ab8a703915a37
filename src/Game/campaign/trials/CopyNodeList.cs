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
            if (PlayerContext.Instance.curDailyCopyData is not { } copy) return;
            _rows = copy.GetCopyList();
            m_Middle.m_Name.Text = StringUtil.Concate(copy.m_Config.DungeonName, '|');
            m_Middle.m_ChallengeList.ItemCount = _rows.Count;
        }

        private static void OnClickCell(DailyCopyData2 node)
        {
            DailyRaidConfig row = node.m_Config;
            if (PlayerContext.Instance.curDailyCopyData?.GetLockReason(row.DungeonID, row.Node) is { } obstacle)
            {
                TipsUtil.OpenTips(obstacle, true);
                return;
            }
            if (UI_CopyNode.Vigor < CampaignRules.GetVigorCost(FightEntry.ToNode(row)))
            {
                PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_VIGOR, false);
                return;
            }
            UIManager.Instance.CloseUI(ComDef.CopyNodeListUITask);
            NodeDetails.Open(PveFights.ForTrial(row));
            UIManager.Instance.MainUITask?.ShowHideCityBtn(false, false);
        }
    }

    public partial class UI_CopyNode
    {
        public static int Vigor => PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR);

        public void Refresh(int index, DailyCopyData2 data)
        {
            DailyRaidConfig row = data.m_Config;
            bool isDone = data.State == DailyCopyData2.Finished, isLocked = data.State == DailyCopyData2.Locked;
            string[] elements = row.Elements is "" or "0" ? [] : row.Elements.Split('|');
            m_CircleDot1.Visible = m_CircleDot2.Visible = index > 0;
            m_Star.Visible = m_Title.Visible = isDone;
            m_Lock.Visible = isLocked;
            m_Number.Visible = !isDone && !isLocked;
            foreach (Node part in (Node[])[m_Item1, m_Number1, m_Item2, m_Number2, m_Level, m_Drops]) part.Visible = !isDone;
            m_IconList.Visible = !isDone && elements.Length > 0;
            m_Normal.Grayed = m_NameBg1.Grayed = isLocked;

            m_Number.Text = $"{index + 1}";
            m_Level.Text = StringUtil.GetDiffByIndex(index) ?? "";
            m_IconList.SetRowRenderer<UI_Icon>((i, icon) => icon.m_Icon.Url = ElementLook.GetIcon(int.Parse(elements[i])));
            m_IconList.ItemCount = elements.Length;
            List<IntInt> drops = CityUtil.GetIntInt(row.DropIcon);
            m_Drops.SetRowRenderer<UI_DropCell>((i, cell) => cell.Refresh(drops[i]));
            m_Drops.ItemCount = drops.Count;
            int vigor = CampaignRules.GetVigorCost(FightEntry.ToNode(row));
            m_Number1.Text = $"{vigor}";
            m_Number1.Color = Vigor < vigor ? Theme.Color("bad") : SKColors.White;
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
            base.Close();
            (UIManager.Instance.GetTaskBaseByName(ComDef.DailyCopyUITask) as DailyCopyUITask)?.GoBack();
        }
    }
}
