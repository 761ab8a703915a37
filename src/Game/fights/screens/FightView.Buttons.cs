using Common;
using VelkGame;

namespace UIPrefab;

// The buttons above the board, the combo counter and the tooltips.
public partial class UI_FightView
{
    /// <summary>Shows the buttons above the board: 0 for none, 1 for all except "leave" and "auto-battle", 2 for all.</summary>
    internal void SetBgBtnVisivle(int type)
    {
        m_BgCanvas.Visible = type != 0;
        m_ExitBtn.Visible = m_AutoBtn.Visible = type == 2;
    }

    void IFightView.Combo(int count)
    {
        _combo = count;
        if (_controller.Model is FightModel tap) m_comboView.Show(count, tap);
        else if (count > 1) m_comboView2.Show(count);
    }

    /// <summary>Shows or hides a fighter's tooltip.</summary>
    internal void ShowTips(Role role, bool isOn)
    {
        HideTips();
        if (!isOn) return;
        if (role is HeroData hero) m_heroTips.Show(hero);
        else m_monsterTips.Show((MonsterData)role);
    }

    private void HideTips() => m_heroTips.Visible = m_monsterTips.Visible = false;

    private void InitButtons()
    {
        m_ExitBtn.Clicked.Set(ConfirmLeaving);
        m_AutoBtn.Clicked.Set(ToggleAutoBattle);
        m_restrainBg.Clicked.Set(() => m_elementTips.Visible = true);
        m_BoutBg.Clicked.Set(() => Explain(Texts.FightTapMoves));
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
        var question = UI_FightPause.CreateInstance();
        if (FightUtil.Session.Setup.Source == EMFightSource.WorldBoss) FollowTitan();
        Add(question);
        question.m_Close.Clicked.Set(GoOn);
        question.m_Leave.Clicked.Set(() =>
        {
            GoOn();
            _controller.Model.KillAllHero();
        });

        void GoOn()
        {
            question.Dispose();
            _controller.IsPaused = false;
        }

        // Keep the message up to date, because the Titan may have left or been killed by others.
        void FollowTitan()
        {
            AllianceModuleData alliance = PlayerContext.Instance.AllianceModuleData;
            EventManager.AddListener(EventNameConstant.EventOnRefreshAllianceBoss, _ => Tell(), question.Scope);
            alliance.GetAllianceTitan();
            Tell();

            void Tell() => question.m_Words.Text = alliance.CanFightTitan ? Texts.FightLeaveTitan : Texts.FightTitanGone;
        }
    }

    private void ToggleAutoBattle()
    {
        int level = ConfigDataMgr.Instance.GetVipLvByUnLockFun(EMVipFunType.DungeonAutoCombatSwitch);
        if (PlayerContext.Instance.vipData.m_VIPLevel < level)
        {
            PopUpUtil.OpenPopUp(
                false, "", Localize(Texts.AutoBattleOpensAtVip, level), MessageBoxStyleType.OK,
                Texts.Ok);
            return;
        }
        bool isOff = _controller.Model.currFightWay == EmAutoFightWay.None;
        _controller.Model.SetFightWay(isOff ? EmAutoFightWay.All : EmAutoFightWay.None);
        Explain(isOff ? Texts.FightTapAutoOn : Texts.FightTapAutoOff);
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
