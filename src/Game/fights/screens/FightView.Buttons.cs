using Common;
using VelkGame;

namespace UIPrefab;

// Handles the buttons above the board, the combo counter and the tooltips.
public partial class UI_FightView
{
    /// <summary>Shows the buttons above the board: 0 for none, 1 for all except "leave" and "auto-battle", 2 for all.</summary>
    internal void SetBgBtnVisivle(int type)
    {
        m_BgCanvas.Visible = type != 0;
        m_ExitBtn.Visible = type == 2;
        m_AutoBtn.Visible = type == 2;
    }

    void IFightView.ShowCombo(int count)
    {
        _combo = count;
        if (_controller.Model is FightModel tapModel) m_comboView.Show(count, tapModel);
        else if (count > 1) m_comboView2.Show(count);
    }

    /// <summary>Shows or hides a fighter's tooltip.</summary>
    internal void SetTooltipVisible(Role role, bool isVisible)
    {
        HideTooltips();
        if (!isVisible) return;

        if (role is HeroData hero) m_heroTips.Show(hero);
        else m_monsterTips.Show((MonsterData)role);
    }

    private void HideTooltips()
    {
        m_heroTips.Visible = false;
        m_monsterTips.Visible = false;
    }

    private void InitButtons()
    {
        m_ExitBtn.Clicked.Set(ConfirmLeaving);
        m_AutoBtn.Clicked.Set(ToggleAutoBattle);
        m_restrainBg.Clicked.Set(() => m_elementTips.Visible = true);
        m_BoutBg.Clicked.Set(() => ShowHint(Texts.FightTapMoves));

        m_inputField.Visible = FightConsole.IsOn;
        m_inputField.Submitted.Set(() =>
        {
            _controller.Console.Run(m_inputField.Text);
            m_inputField.PlainText = "";
        });
    }

    internal void GM_ShowText(bool isOn)
    {
        foreach (UI_ItemCell cell in _cells.Values) cell.GM_ShowText(isOn);
    }

    internal void ShowPropTips(bool isOn)
    {
        if (isOn) m_propTips.Show(_controller.Model.Roles);
        else m_propTips.Visible = false;
    }

    private void ConfirmLeaving()
    {
        _controller.IsPaused = true;
        var dialog = UI_FightPause.CreateInstance();
        bool isTitanFight = FightUtil.Session.Setup.Source == EMFightSource.WorldBoss;
        if (isTitanFight) ShowTitanMessage(dialog);
        Add(dialog);

        dialog.m_Close.Clicked.Set(Resume);
        dialog.m_Leave.Clicked.Set(() =>
        {
            Resume();
            _controller.Model.KillAllHero();
        });

        void Resume()
        {
            dialog.Dispose();
            _controller.IsPaused = false;
        }
    }

    /// <summary>
    /// Tells the player whether they can fight the Titan again. The Titan may have left or been killed by others.
    /// </summary>
    private static void ShowTitanMessage(UI_FightPause dialog)
    {
        AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
        EventManager.AddListener(EventNameConstant.EventOnRefreshAllianceBoss, _ => UpdateMessage(), dialog.Scope);
        // Request the Titan's current state. Until the reply arrives, show a message for the last known state.
        alliance.GetAllianceTitan();
        UpdateMessage();

        void UpdateMessage() =>
            dialog.m_Words.Text = alliance.CanFightTitan ? Texts.FightLeaveTitan : Texts.FightTitanGone;
    }

    private void ToggleAutoBattle()
    {
        int neededLevel = ConfigDataMgr.Instance.GetVipLvByUnLockFun(EMVipFunType.DungeonAutoCombatSwitch);
        if (PlayerContext.Instance.vipData.m_VIPLevel < neededLevel)
        {
            string message = Localize(Texts.AutoBattleOpensAtVip, neededLevel);
            PopUpUtil.OpenPopUp(fromPackage: false, title: "", message, MessageBoxStyleType.OK, Texts.Ok);
            return;
        }

        bool isOff = _controller.Model.currFightWay == EmAutoFightWay.None;
        _controller.Model.SetAutoBattleMode(isOff ? EmAutoFightWay.All : EmAutoFightWay.None);
        ShowHint(isOff ? Texts.FightTapAutoOn : Texts.FightTapAutoOff);
    }
}

/// <summary>Shows what auto-battle currently does: nothing, only skills, or everything.</summary>
public partial class UI_AutoButton
{
    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        EmAutoFightWay way = PlayerContext.Instance.fightModel.currFightWay;
        m_NoneIcon.Visible = way == EmAutoFightWay.None;
        m_SkillIcon.Visible = way == EmAutoFightWay.Skill;
        m_AllIcon.Visible = way == EmAutoFightWay.All;
    }
}
