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
        bool canFight = Model.CanFightTitan, isDead = Model.titanState == ALLIANCE_TITAN_STATE.TITAN_DIED;
        m_TitanRemainingTimeTitle.Visible = m_ChallengeBtn.Visible = canFight;
        m_RefreshText.Visible = m_BossStatusBg.Visible = !canFight;
        m_BossStatusObj0.Visible = !canFight && isDead;
        m_BossStatusObj1.Visible = !canFight && !isDead;
        m_RewardWaits.Visible = !canFight && Model.IsResultPending;
        ShowTime();
        if (AllianceModuleData.GetTitan(Model.dungeonId) is not { } titan) return;
        TitanControls.Show(this, titan, Model.star, Model.tiTanHp, Model.tiTanMaxHp);
        m_Degree.Text = Texts.Difficulty;
        ShowFigure(titan);
        ShowRanks();
    }

    /// <summary>Updates the countdown, and reloads the Titan when the time is up.</summary>
    public void Tick()
    {
        bool hasLeft = m_ChallengeBtn.Visible && !Model.CanFightTitan;
        if (hasLeft) Refresh();
        else ShowTime();
        _titanRequest.SendIf(Model.haveAlliance && (SecondsLeft <= 0 || hasLeft));
    }

    private static int SecondsLeft => Model.CanFightTitan ? Model.lastTime : Model.newTitan;

    private void ShowTime() => m_RemainingTimeText.Text = Duration.Clock(SecondsLeft);

    private void ShowFigure(SceneDungeonMonsterConfig titan)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        if (config.GetRoleListConfig4ID(titan.MonsterID) is not { } role || role.ModelID == _modelId) return;
        if (config.GetModelListConfig4ID(role.ModelID) is not { } model) return;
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
        Text[] places = [m_Rank0, m_Rank1, m_Rank2, m_Rank3];
        Text[] names = [m_RankName0, m_RankName1, m_RankName2, m_RankName3];
        Text[] damages = [m_AttackDamage0, m_AttackDamage1, m_AttackDamage2, m_AttackDamage3];
        AllianceTitanRank? own = Model.MyTitanRank;
        IEnumerable<AllianceTitanRank> others = Model.AllianceTitanRanks.Where(rank => rank.rankNumber != own?.rankNumber);
        AllianceTitanRank[] shown = [.. own == null || Model.AllianceTitanRanks.Count == 0 ? others : others.Prepend(own)];
        m_NoInjuryRankingTitle.Visible = Model.AllianceTitanRanks.Count == 0;
        for (int i = 0; i < places.Length; i++)
        {
            AllianceTitanRank? rank = shown.ElementAtOrDefault(i);
            places[i].Visible = names[i].Visible = damages[i].Visible = rank != null;
            if (rank == null) continue;
            places[i].Text = Highlight($"{rank.rankNumber}");
            names[i].Text = Highlight(Markup.Escape(rank.allianceMember?.userName ?? ""));
            damages[i].Text = Highlight($"{rank.attackDamage}");

            string Highlight(string text) => rank == own ? $"[color=#{OwnColor}]{text}[/color]" : text;
        }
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
        controls.m_BossName.Text = config.GetItemNameByID(titan.MonsterID) ?? "";
        controls.m_BossColor.Icon = ElementLook.GetIcon(config.GetRoleListConfig4ID(titan.MonsterID)?.Element ?? 0);
        for (int i = 0; i < controls.m_StarList.ChildCount; i++) controls.m_StarList.ChildAt(i).Visible = i < level;
        hp = Math.Max(hp, 0);
        controls.m_BooldBar.Max = maxHp;
        controls.m_BooldBar.Value = hp;
        controls.m_BooldText.Text = $"{hp}/{maxHp}";
    }
}
