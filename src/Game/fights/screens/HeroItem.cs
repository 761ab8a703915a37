using System.Globalization;
using VelkGame;

namespace UIPrefab;

/// <summary>A hero below the board. A tap uses the hero's skill, and a long press opens a tooltip.</summary>
public partial class UI_HeroItem : IFighterView
{
    private const float DangerShare = 0.4f;
    private const double StrikeDelay = 0.05;

    private UI_FightView _view = null!;
    private FighterBar _lifeBar = null!, _energyBar = null!;
    private bool _isPlayingStrike;

    /// <summary>Called when the player uses the hero's skill, for the tutorial.</summary>
    public Action<Node>? ClickCall { get; set; }

    internal HeroData Hero { get; private set; } = null!;
    Role IFighterView.Fighter => Hero;
    Node IFighterView.FlutterPanel => m_FlutterPanel;
    HashSet<string> IFighterView.VisibleLabels { get; } = [];
    FighterBuffs IFighterView.Buffs => Buffs;

    private FighterBuffs Buffs => field ??= new(this);

    /// <summary>Whether the hero can't use skills, because they're silenced, frozen or stunned.</summary>
    private bool IsSkillBlocked => Hero.IsSilencing || !Hero.CanAct;

    internal void SetData(HeroData hero, UI_FightView view)
    {
        _view = view;
        Hero = hero;
        Name = $"{hero.data.RoleId}";
        _lifeBar = new(m_sliderHp, m_sliderHpTrail);
        _energyBar = new(m_sliderMp);
        m_headImg.Icon = PathUtil.GetIconURLById(hero.data.RoleId) + ".card";
        m_bg.Icon = ElementLook.GetFrame(hero.data.Element);
        // Start with this state, so that UpdateData notices a change if the hero already has full energy.
        m_energy.SelectedPage = "filling";
        TipsController.AddTips(m_head, isOn => view.SetTooltipVisible(hero, isOn), _ => UseSkillOrExplain());
        UpdateData();
        ShowBuffs();
    }

    public void UpdateData()
    {
        string oldState = m_energy.SelectedPage;
        string newState = GetEnergyState();
        m_energy.SelectedPage = newState;
        m_headImg.Grayed = Hero.isDie;
        m_bg.Grayed = Hero.isDie;
        m_buffList1.Visible = !Hero.isDie;
        m_buffList2.Visible = !Hero.isDie;

        _lifeBar.Show(Hero.currHp, Hero.maxHp);
        _energyBar.Show(Hero.isDie ? 0 : Hero.currMp, Role.maxMp);
        m_text.PlainText = Math.Max(Hero.currHp, 0).ToString("0", CultureInfo.InvariantCulture);
        SetDangerWarning(!Hero.isDie && Hero.currHp <= DangerShare * Hero.maxHp);

        // Announce a death or full energy only once.
        if (newState == oldState) return;

        if (Hero.isDie) ShowDeath();
        else if (Hero.isFullMp) ShowFullEnergy();
    }

    void IFighterView.PlayAtk(AttackEvent attack, Action onReleased)
    {
        SoundManager.Instance.Play2DSound(attack.Skill.Config.StartSound);
        ShowEffect(attack.Skill.Config.StartEffect, "");
        App.Current.After(attack.Skill.StartTime, ReleaseAttack, Scope);

        void ReleaseAttack()
        {
            // If the hero has just been hit, that animation already moves the card.
            if (!m_hurt.Playing) m_cast.Play();
            onReleased();
        }
    }

    void IFighterView.PlayStrike(HurtData hurt)
    {
        // Several hits in quick succession share one animation.
        if (_isPlayingStrike) return;

        _isPlayingStrike = true;
        App.Current.After(StrikeDelay, MoveAndFlash, Scope);

        void MoveAndFlash()
        {
            // If the hero is casting a skill, that animation already moves the card.
            if (!m_cast.Playing) m_hurt.Play();
            m_wound.Play(onComplete: () => _isPlayingStrike = false);
        }
    }

    void IFighterView.PlayVictoryAnimation() => m_cast.Play();

    public Effect? ShowEffect(string? name, string bodyPoint) =>
        Effect.Show(m_head, name, m_head.Width / 2, m_head.Height / 2, scale: 0.8f);

    internal void ShowBuffs()
    {
        FighterBuffs.ShowBuffIcons(m_buffList1, Hero.buffs.Where(buff => buff.IsDeBuff));
        FighterBuffs.ShowBuffIcons(m_buffList2, Hero.buffs.Where(buff => !buff.IsDeBuff));
    }

    private string GetEnergyState()
    {
        if (Hero.isDie) return "fallen";

        return Hero.isFullMp ? "full" : "filling";
    }

    private void SetDangerWarning(bool isOn)
    {
        m_sliderHp.FillStyle = Theme.Get(isOn ? "bar-fight-red" : "bar-fight-green");
        if (isOn && !m_HpImg.Visible) m_danger.Play(times: -1);
        else if (!isOn) m_danger.Stop();
        m_HpImg.Visible = isOn;
    }

    private void UseSkillOrExplain()
    {
        if (!Hero.isClickSkill || IsSkillBlocked)
        {
            _view.ShowHint(GetRefusalHint());
            return;
        }

        // The tutorial may be waiting for this tap.
        ClickCall?.Invoke(m_headImg);
        m_tap.Play(() => _view.HeroClick(Hero));
    }

    /// <summary>Returns the text that explains why the hero can't use a skill now.</summary>
    private string GetRefusalHint()
    {
        if (Hero.isDie) return Texts.FightTapFallen;
        if (!Hero.isFullMp) return Texts.FightTapHero;

        return IsSkillBlocked ? Texts.FightTapHeld : Texts.FightTapWait;
    }

    private void ShowDeath()
    {
        Buffs.Clear();
        _view.PlayHeroDieSound();
    }

    private void ShowFullEnergy()
    {
        ShowEffect("fx_hero_MPMAX", "");
        SoundManager.Instance.Play2DSound("sc_hero_manafull");
    }
}
