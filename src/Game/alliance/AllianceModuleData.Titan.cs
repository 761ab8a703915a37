using Client;
using Common;
using Server;

namespace VelkGame;

// The Titan that all members of the alliance fight together.
public sealed partial class AllianceModuleData
{
    /// <summary>The Titan's level, as a number of stars, until the actual level has been loaded.</summary>
    private const int DefaultStars = 3;

    private long _titanEndTime, _nextTitanTime;

    /// <summary>ID of the Titan's dungeon. The Titan is in the dungeon's first node.</summary>
    public int dungeonId { get; private set; }

    /// <summary>The Titan's level, as a number of stars.</summary>
    public int star { get; set; } = DefaultStars;

    public int tiTanHp { get; set; }
    public int tiTanMaxHp { get; set; }
    public ALLIANCE_TITAN_STATE titanState { get; private set; }

    /// <summary>Seconds left to fight the Titan.</summary>
    public int lastTime
    {
        get => GetSecondsLeft(_titanEndTime);
        set => _titanEndTime = EngineUtil.GetServerTime() + value;
    }

    /// <summary>Seconds until the next Titan appears.</summary>
    public int newTitan
    {
        get => GetSecondsLeft(_nextTitanTime);
        private set => _nextTitanTime = EngineUtil.GetServerTime() + value;
    }

    public bool CanFightTitan => titanState == ALLIANCE_TITAN_STATE.TITAN_ALIVE && lastTime > 0;

    /// <summary>Damage of the player's last fight against the Titan.</summary>
    public int onceDamage { get; set; }

    /// <summary>The members' total damage to the Titan, highest first.</summary>
    public List<AllianceTitanRank> AllianceTitanRanks { get; set; } = [];

    /// <summary>The player's entry in the damage ranking; null if the player hasn't fought this Titan.</summary>
    public AllianceTitanRank? MyTitanRank { get; set; }

    /// <summary>Result of the fight against the last Titan, with the player's rewards; null until loaded.</summary>
    public GetAllianceTitanRewardReply? LastTitanResult { get; set; }

    /// <summary>Whether the result of the fight against the last Titan is still waiting to be shown on the main screen.</summary>
    public bool IsResultPending { get; private set; }

    /// <summary>The Titan that appears on the main screen; null if there's none to fight.</summary>
    public TitanVisit? Titan
    {
        get
        {
            SceneDungeonMonsterConfig? titan = CanFightTitan ? GetTitan(dungeonId) : null;
            return titan == null ? null : new TitanVisit(titan.MonsterID, _titanEndTime);
        }
    }

    /// <summary>Returns the map node of a Titan's dungeon.</summary>
    public static NewSceneNodeListConfig? GetTitanNode(int dungeonId) =>
        CampaignRules.GetNodes(ConfigDataMgr.Instance, dungeonId).GetValueOrDefault(1);

    /// <summary>Returns the Titan of a dungeon.</summary>
    public static SceneDungeonMonsterConfig? GetTitan(int dungeonId)
    {
        NewSceneNodeListConfig? node = GetTitanNode(dungeonId);
        if (node == null) return null;

        return ConfigDataMgr.Instance.GetSceneDungeonMonstersConfig4GroupId(node.MonsterGroupID).FirstOrDefault();
    }

    public void GetAllianceTitan()
    {
        var request = new ClientMessage { getAllianceTitan = new() { allianceId = AllianceId } };
        NetworkManager.Instance.Send<GetAllianceTitanReply>(request, OnLoaded, ServerMessages.LogError);

        void OnLoaded(GetAllianceTitanReply reply)
        {
            // A different maximum health or an increase in health means that this is a new Titan, which the player hasn't fought
            // yet.
            bool isNew = reply.titanMaxHp != tiTanMaxHp || reply.titanHp > tiTanHp;
            if (isNew)
                MyTitanRank = null;

            dungeonId = reply.dungeonId;
            star = reply.titanLevel;
            titanState = reply.titanState;
            tiTanHp = reply.titanHp;
            tiTanMaxHp = reply.titanMaxHp;
            lastTime = reply.lastTime;
            newTitan = reply.newTitan;

            UpdateDamageRanking(reply.titanRank);
            EventManager.Brocast(EventNameConstant.EventOnRefreshAllianceBoss);
        }
    }

    public void GetAllianceTitanRank()
    {
        var request = new ClientMessage { getAllianceTitanRank = new() { allianceId = AllianceId } };
        NetworkManager.Instance.Send<GetAllianceTitanRankReply>(request, OnLoaded, ServerMessages.LogError);

        void OnLoaded(GetAllianceTitanRankReply reply)
        {
            UpdateDamageRanking(reply.titanRank);
            EventManager.Brocast(EventNameConstant.EventOnUpdateAllianceTitanRank);
        }
    }

    /// <summary>
    /// Loads the result of the fight against the last Titan. If there's a result, it's shown as soon as the main screen is free.
    /// </summary>
    public void GetAllianceTitanReward()
    {
        var request = new ClientMessage { getAllianceTitanReward = new() { allianceId = AllianceId } };
        // The request fails if there's no result, so there's no need to report an error.
        NetworkManager.Instance.Send<GetAllianceTitanRewardReply>(request, OnLoaded, onFailure: _ => { });

        void OnLoaded(GetAllianceTitanRewardReply reply)
        {
            // Some servers send the same result again each time.
            bool isKnown = LastTitanResult != null
                && ProtocolSerializer.Write(reply).SequenceEqual(ProtocolSerializer.Write(LastTitanResult));
            if (isKnown) return;

            LastTitanResult = reply;
            IsResultPending = true;
            UIManager.Instance.AddMainPopupAction(OpenResult);
        }

        UITaskBase? OpenResult()
        {
            IsResultPending = false;
            return UIManager.Instance.Open(ComDef.AllianceBossResultUI, push: false);
        }
    }

    /// <summary>Starts a fight against the Titan with the default team, or tells the player why it isn't possible.</summary>
    public void ChallengeTitan()
    {
        if (!CanFightTitan)
            ServerMessages.ShowError(RESULT.ALLIANCE_FAIL_TITAN);
        else if (PlayerContext.UserBase.TaiTanStrength < 1)
            PopUpUtil.OpenPopUp_BuyVigor((int)CURRENCY_TYPE.CURRENCY_TYPE_TITANS_VIGOR, fromPackage: false);
        else if (PlayerContext.Instance.formationModel.GetDefaultFormationData().HeroIsNull)
            PopUpUtil.OpenPopUp(fromPackage: false, title: "", Texts.TeamNeedsHero, MessageBoxStyleType.OK, Texts.Ok);
        else
            StartTitanFight();
    }

    /// <summary>
    /// Reports the damage from a fight against the Titan to the server. The result screen opens once the server has confirmed the
    /// damage.
    /// </summary>
    /// <param name="attackDamage">Damage dealt by the player's team.</param>
    /// <param name="titanList">The parts of the Titan. Their <c>titanHp</c> is the damage they took, not their health.</param>
    public void GetAllianceTitanBattle(int attackDamage, List<AllianceTitan> titanList)
    {
        // The result screen shows the damage that the Titan took in this fight.
        onceDamage = titanList.Sum(part => part.titanHp);

        var report = new GetAllianceTitanBattle { allianceId = AllianceId, attackDamage = attackDamage };
        report.titanList.AddRange(titanList);
        var request = new ClientMessage { getAllianceTitanBattle = report };
        NetworkManager.Instance.Send<GetAllianceTitanBattleReply>(request, OnBattleAccepted, OnBattleRefused);
    }

    private void StartTitanFight()
    {
        NewSceneNodeListConfig? node = GetTitanNode(dungeonId);
        if (node == null || GetTitan(dungeonId) == null) return;

        PveFights.Enter(new FightSetup(EMFightSource.WorldBoss)
        {
            DungeonId = dungeonId,
            NodeId = node.Node,
            Node = node,
            Enemies = FightEntry.CreateMonsters(
                ConfigDataMgr.Instance, node.MonsterGroupID, hitPoints: (tiTanHp, tiTanMaxHp)),
            Report = _ => ReportDamage(),
        });

        void ReportDamage() =>
            GetAllianceTitanBattle((int)FightUtil.GetMyAllHurtValue, FightUtil.GetAllTiTanHurtList());
    }

    private void OnBattleAccepted(GetAllianceTitanBattleReply reply)
    {
        int? oldTotalDamage = MyTitanRank?.attackDamage;
        MyTitanRank = reply.mytitanRank.FirstOrDefault() ?? FindOwnRank(reply.titanRank);
        int? newTotalDamage = MyTitanRank?.attackDamage;

        // If other members kill the Titan during the fight, the player's damage doesn't count.
        bool isDead = reply.titanState == ALLIANCE_TITAN_STATE.TITAN_DIED;
        bool hasDamageCounted = newTotalDamage != oldTotalDamage;
        bool isTooLate = isDead && !hasDamageCounted;
        // The final blow can't cause more damage than the health that the Titan had left.
        onceDamage = isTooLate ? 0 : Math.Min(onceDamage, tiTanHp);

        tiTanHp = reply.titanHp;
        tiTanMaxHp = reply.titanMaxHp;
        star = reply.titanLevel;
        lastTime = reply.lastTime;
        AllianceTitanRanks = reply.titanRank;

        ShowBattleResult(isDead, isTooLate);
        GetAllianceTitan();
    }

    private static void ShowBattleResult(bool isDead, bool isTooLate)
    {
        bool canShowResult = FightUtil.FightCopyOver(isDead);
        if (!canShowResult) return;

        UIManager.Instance.Open(isDead ? ComDef.TitanWinUITask : ComDef.TitanLoseUITask, push: false);
        if (isTooLate)
            ShowTitanGoneMessage();
    }

    /// <summary>
    /// Called if the server refuses the damage from a fight. Leaves the fight without a result, and tells the player why.
    /// </summary>
    private static void OnBattleRefused(RESULT result)
    {
        bool isGone = result == RESULT.ALLIANCE_FAIL_TITAN;
        if (!isGone)
            ServerMessages.ShowError(result);

        // Stop waiting for the server's reply. If the player is already in a different fight, leave that one open.
        bool isStillInFight = FightUtil.FightCopyOver(isSuccess: false);
        if (!isStillInFight) return;

        FightUtil.FightContr.ExitFight(bStayFight: false);
        if (isGone)
            ShowTitanGoneMessage();
    }

    private static void ShowTitanGoneMessage() =>
        PopUpUtil.OpenPopUp(fromPackage: false, title: "", Texts.FightTitanGone, MessageBoxStyleType.OK);

    private static int GetSecondsLeft(long endTime) => (int)Math.Max(endTime - EngineUtil.GetServerTime(), 0);

    /// <summary>
    /// Updates the damage ranking. The server may only send the top ranks. If the player isn't among them, the player's previous
    /// entry is kept.
    /// </summary>
    private void UpdateDamageRanking(List<AllianceTitanRank> ranks)
    {
        AllianceTitanRanks = ranks;
        MyTitanRank = FindOwnRank(ranks) ?? MyTitanRank;
    }

    private static AllianceTitanRank? FindOwnRank(List<AllianceTitanRank> ranks) =>
        ranks.Find(rank => rank.allianceMember?.userId == PlayerContext.UserBase.UserID);

    /// <summary>Removes the Titan of the player's former alliance.</summary>
    private void RemoveTitan()
    {
        dungeonId = 0;
        star = DefaultStars;
        AllianceTitanRanks = [];
        MyTitanRank = null;

        // There's nothing to fight, and no countdown to show.
        titanState = ALLIANCE_TITAN_STATE.TITAN_DIED;
        lastTime = 0;
        newTitan = 0;
        // Titans are told apart by their maximum health. Reset it, so that the next Titan counts as a new one.
        tiTanMaxHp = 0;

        EventManager.Brocast(EventNameConstant.EventOnRefreshAllianceBoss);
    }
}
