/*
 * Fills one row of a dungeon's node list with the state of a campaign node. Refresh stores the
 * node first, and its helpers then derive the monster, reward, attempts and vigor price from it.
 * The click handlers are attached once in OnBuilt and read the stored node at the moment of the
 * tap, so they act on the node shown last. Fights and resets go through NodeDetails, claims
 * through PVEMessage; the handlers themselves don't redraw the cell.
 */
using Common;
using SkiaSharp;

namespace PVE;

/// <summary>A node in a dungeon's node list.</summary>
public partial class UI_Node
{
    /// <summary>
    /// Number of seconds for which further taps on "Go" are ignored, so that the details of the fight aren't opened twice.
    /// </summary>
    private const float GoButtonCooldown = 1;

    /// <summary>
    /// Null until the first Refresh, so the handlers and helpers that use it with "!" rely on
    /// Refresh having run.
    /// </summary>
    private WorldMap.Node? _node;

    protected override void OnBuilt()
    {
        m_GoBtn.ClickInterval = GoButtonCooldown;
        m_GoBtn.Clicked.Set(() =>
        {
            // CheckFight tells the player what is missing, so nothing more is needed here when it
            // returns false.
            if (NodeDetails.CheckFight(_node!)) NodeDetails.Open(PveFights.ForNode(_node!.config));
        });
        m_Black.Clicked.Set(() => TipsUtil.OpenTips(Texts.NodeLocked));
        m_ResetBtn.Clicked.Set(() => NodeDetails.ConfirmReset(_node!));
        m_OneItem.Clicked.Set(ClaimOrShowReward);
    }

    public void Refresh(int index, WorldMap.Node node)
    {
        // Has to come before SetReward and SetTimes, which read the field instead of taking a
        // parameter.
        _node = node;
        NewSceneNodeListConfig row = node.config;
        m_Number.Text = $"{index + 1}";
        m_Black.Visible = !node.unlocked;
        m_CurrentCheckpoint.Visible = node is { unlocked: true, IsPassed: false };
        m_Star1.Visible = node.star >= 1;
        m_Star2.Visible = node.star >= 2;
        m_Star3.Visible = node.star >= 3;

        // Nodes with a boss and the last node of a dungeon are marked with an icon.
        bool hasIcon = row.NodeType != 0;
        m_Grade.Visible = hasIcon;
        m_Grade.Icon = hasIcon ? $"Grade{row.NodeType}" : "";

        ShowStrongestMonster(WorldMap.GetNodeyMonsterConfigsByConfig(row));
        SetReward();
        SetTimes();
        ShowVigorCost(CampaignRules.GetVigorCost(row));
    }

    private void ClaimOrShowReward()
    {
        if (_node!.isReward == RECEIVE_STATUS.STATUS_RECEIVABLE)
            PVEMessage.Instance.SendGetPveNodeReward(_node);
        else
            TipsUtil.OpenItemTips(m_OneItem._configId, fromPackage: true, m_OneItem);
    }

    private void ShowVigorCost(int vigor)
    {
        // Affects only the color: with too little vigor the button still reacts, and CheckFight
        // then offers to buy more.
        bool canPay = PlayerContext.Instance.GetCurrencyNumById(CURRENCY_TYPE.CURRENCY_TYPE_VIGOR) >= vigor;
        m_GoBtn.m_Count.Text = $"{vigor}";
        m_GoBtn.m_Count.Color = canPay ? SKColors.White : Theme.Color("bad");
    }

    private void ShowStrongestMonster(List<SceneDungeonMonsterConfig> monsters)
    {
        m_Boss.Visible = monsters.Count > 0;
        m_MonsterName.Text = "";
        // The name is already cleared above, so a reused cell doesn't keep the previous node's
        // monster.
        if (monsters.Count == 0) return;

        m_Boss.Refresh(index: 0, monsters);
        // m_Grade already marks nodes with a boss.
        m_Boss.m_BossIcon.Visible = false;
        m_MonsterName.Text = ConfigDataMgr.Instance.GetConfigName4ItemId(monsters[0].MonsterID);
    }

    /// <summary>
    /// Shows the reward for the first victory. Once the reward has been claimed, shows the most valuable drop instead.
    /// </summary>
    private void SetReward()
    {
        RECEIVE_STATUS status = _node!.isReward;
        bool isClaimable = status == RECEIVE_STATUS.STATUS_RECEIVABLE;
        bool isClaimed = status == RECEIVE_STATUS.STATUS_RECEIVE;
        Item? item = WorldMap.GetNodeyRewardListByConfig(_node.config).FirstOrDefault();
        // Without a first-victory reward the item stays null even after claiming, and the reward
        // controls are hidden.
        if (item != null && isClaimed) item = WorldMap.GetNodeyHightOutputByConfig(_node.config);

        m_OneItem.Visible = m_Get.Visible = item != null;
        m_OneItem.Refresh(index: 0, item, showCount: !isClaimed, showName: false);
        m_Get.Color = isClaimable ? Theme.Color("good") : SKColors.White;
        m_Get.Text = GetRewardLabel(status);
        SetRewardAnimated(isClaimable);
    }

    private static string GetRewardLabel(RECEIVE_STATUS status) => status switch
    {
        RECEIVE_STATUS.STATUS_RECEIVABLE => Texts.ClaimNode,
        RECEIVE_STATUS.STATUS_RECEIVE => Texts.RareDrop,
        _ => Texts.FirstWin,
    };

    private void SetRewardAnimated(bool isAnimated)
    {
        if (!isAnimated)
            m_t0.Stop();
        else if (!m_t0.Playing)
            m_t0.Play(times: -1);
    }

    private void SetTimes()
    {
        WorldMap.Node node = _node!;
        int limit = node.config.Time;
        // A locked node shows its full limit: with a limit of 3 it reads "3/3", whatever node.time
        // holds. A limit of 0 hides the counter.
        int attemptsLeft = node.unlocked ? node.time : limit;
        m_NumberOfTimes.Visible = m_NumberOfTimes1.Visible = m_NumberOfTimes2.Visible = limit != 0;
        m_NumberOfTimes1.Text = $"{attemptsLeft}";
        m_NumberOfTimes1.Color = Theme.Color(node.IsUsedUp ? "bad" : "good");
        m_NumberOfTimes2.Text = $"/{limit}";

        // A locked node keeps its "Go" button; only an unlocked one swaps it for the reset button
        // and the countdown, whose text UI_NodeListPanel.UpdateCountdowns sets.
        bool isWaitingForReset = node.unlocked && node.IsUsedUp;
        m_TimeTitock.Visible = m_ResetBtn.Visible = isWaitingForReset;
        m_GoBtn.Visible = !isWaitingForReset;
    }
}
