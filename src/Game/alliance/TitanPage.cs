using Common;

namespace UIPrefab;

/// <summary>The alliance's Titan, or the time until the next one appears.</summary>
public partial class UI_UIControllerAllianceBossUI : ITitanControls
{
    private const float FigureScale = 2.4f;
    private const string OwnColor = "42CFEB";

    private readonly ThrottledRequest _titanRequest = new(() => Model.GetAllianceTitan());
    private Figure? _figure;
    private int _modelId;

    private static AllianceModuleData Model => PlayerContext.Instance.AllianceModuleData;

    protected override void OnBuilt()
    {
        m_ChallengeBtn.Clicked.Set(Model.ChallengeTitan);
        m_TeamEditor.Clicked.Set(FormationController.Open);
    }

    public void Refresh()
    {
        bool canFight = Model.CanFightTitan;
        m_TitanRemainingTimeTitle.Visible = canFight;
        m_ChallengeBtn.Visible = canFight;
        m_RefreshText.Visible = !canFight;
        ShowOutcome(isOver: !canFight);
        ShowTimeLeft();

        SceneDungeonMonsterConfig? titan = AllianceModuleData.GetTitan(Model.dungeonId);
        if (titan == null) return;

        TitanControls.Show(this, titan, Model.star, Model.tiTanHp, Model.tiTanMaxHp);
        m_Degree.Text = Texts.Difficulty;
        ShowTitanFigure(titan);
        ShowRanks();
    }

    /// <summary>Once the fight is over, shows whether the Titan was defeated or has escaped.</summary>
    private void ShowOutcome(bool isOver)
    {
        bool isDead = Model.titanState == ALLIANCE_TITAN_STATE.TITAN_DIED;
        Group defeatedNote = m_BossStatusObj0;
        Group escapedNote = m_BossStatusObj1;
        m_BossStatusBg.Visible = isOver;
        defeatedNote.Visible = isOver && isDead;
        escapedNote.Visible = isOver && !isDead;
        m_RewardWaits.Visible = isOver && Model.IsResultPending;
    }

    /// <summary>Updates the countdown, and reloads the Titan when the time is up.</summary>
    public void Tick()
    {
        // If the challenge button is still visible, the time to fight has only just run out.
        bool hasFightJustEnded = m_ChallengeBtn.Visible && !Model.CanFightTitan;
        if (hasFightJustEnded)
            Refresh();
        else
            ShowTimeLeft();

        // Reload the Titan when the fight has ended, and again when the next Titan should appear.
        bool isTimeUp = hasFightJustEnded || SecondsLeft <= 0;
        _titanRequest.SendIf(Model.haveAlliance && isTimeUp);
    }

    private static int SecondsLeft => Model.CanFightTitan ? Model.lastTime : Model.newTitan;

    private void ShowTimeLeft() => m_RemainingTimeText.Text = Duration.Clock(SecondsLeft);

    private void ShowTitanFigure(SceneDungeonMonsterConfig titan)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        RoleListConfig? role = config.GetRoleListConfig4ID(titan.MonsterID);
        bool isAlreadyShown = role?.ModelID == _modelId;
        if (role == null || isAlreadyShown) return;

        ModelListConfig? model = config.GetModelListConfig4ID(role.ModelID);
        if (model == null) return;

        _modelId = role.ModelID;
        _figure?.Dispose();
        _figure = new Figure(model.Resource);
        _figure.SetScale(FigureScale, FigureScale);
        _figure.SetPosition(m_BossModelImage.Width / 2, m_BossModelImage.Height);
        m_BossModelImage.Add(_figure);
    }

    /// <summary>Shows the player's rank, followed by the top ranks of the other members.</summary>
    private void ShowRanks()
    {
        List<AllianceTitanRank> ranks = Model.AllianceTitanRanks;
        m_NoInjuryRankingTitle.Visible = ranks.Count == 0;

        // Move the player's entry to the top. It isn't in the ranking if the server has only sent the top ranks.
        AllianceTitanRank? ownRank = Model.MyTitanRank;
        List<AllianceTitanRank> shown = [.. ranks.Where(rank => rank.rankNumber != ownRank?.rankNumber)];
        if (ownRank != null && ranks.Count > 0)
            shown.Insert(0, ownRank);

        // There's room for four entries. Controls without an entry are hidden.
        ShowRank(shown.ElementAtOrDefault(0), m_Rank0, m_RankName0, m_AttackDamage0);
        ShowRank(shown.ElementAtOrDefault(1), m_Rank1, m_RankName1, m_AttackDamage1);
        ShowRank(shown.ElementAtOrDefault(2), m_Rank2, m_RankName2, m_AttackDamage2);
        ShowRank(shown.ElementAtOrDefault(3), m_Rank3, m_RankName3, m_AttackDamage3);
    }

    private static void ShowRank(AllianceTitanRank? rank, Text number, Text name, Text damage)
    {
        number.Visible = rank != null;
        name.Visible = rank != null;
        damage.Visible = rank != null;
        if (rank == null) return;

        bool isOwn = rank == Model.MyTitanRank;
        string memberName = rank.allianceMember?.userName ?? "";
        number.Text = HighlightIfOwn($"{rank.rankNumber}");
        name.Text = HighlightIfOwn(Markup.Escape(memberName));
        damage.Text = HighlightIfOwn($"{rank.attackDamage}");

        string HighlightIfOwn(string text) => isOwn ? $"[color=#{OwnColor}]{text}[/color]" : text;
    }
}

/// <summary>Controls that show a Titan's name, element, level and health.</summary>
internal interface ITitanControls
{
    Image m_BossColor { get; }
    Text m_BossName { get; }
    Group m_StarList { get; }
    ProgressBar m_BooldBar { get; }
    Text m_BooldText { get; }
}

internal static class TitanControls
{
    public static void Show(ITitanControls controls, SceneDungeonMonsterConfig titan, int level, int hp, int maxHp)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        int element = config.GetRoleListConfig4ID(titan.MonsterID)?.Element ?? 0;
        controls.m_BossName.Text = config.GetItemNameByID(titan.MonsterID) ?? "";
        controls.m_BossColor.Icon = ElementLook.GetIcon(element);
        for (int i = 0; i < controls.m_StarList.ChildCount; i++)
            controls.m_StarList.ChildAt(i).Visible = i < level;

        int shownHp = Math.Max(hp, 0);
        controls.m_BooldBar.Max = maxHp;
        controls.m_BooldBar.Value = shownHp;
        controls.m_BooldText.Text = $"{shownHp}/{maxHp}";
    }
}
