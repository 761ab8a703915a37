using System.Numerics;
using VelkGame;

namespace UIPrefab;

/// <summary>
/// A monster or an arena opponent's hero. This control contains the bars, the countdown and the target mark, which are drawn
/// above all figures. The figure and the glow below it are separate nodes in the scene.
/// </summary>
public partial class UI_MonsterItem : IFighterView
{
    private const float BaseScale = 0.72f, FeetX = 84, FeetY = 190, ColumnWidth = 40, BarMargin = 14;
    private const int MinColumns = 3, BossGrade = 2, NormalScale = 10000;
    private const float BossDropHeight = 420;
    private const float LungeDistance = 46, LungeSeconds = 0.55f, HaloPulse = 0.3f;
    private const float HaloWidth = 200, HaloHeight = 60;
    private const double HaloFadeSeconds = 0.4;
    private const double SoulDelay = 0.35, HideDelay = 0.5;

    private UI_FightView _view = null!;
    private Figure _figure = null!;
    private Image _halo = null!;
    private FighterBar _lifeBar = null!, _energyBar = null!;
    private Effect? _hitEffect;
    private bool _isDead, _isShaking;

    internal MonsterData Monster { get; private set; } = null!;
    Role IFighterView.Fighter => Monster;
    Node IFighterView.FlutterPanel => m_FlutterPanel;
    HashSet<string> IFighterView.VisibleLabels { get; } = [];
    FighterBuffs IFighterView.Buffs => Buffs;

    /// <summary>
    /// Whether the monster is a boss of more than normal size. Opponents' heroes also have the grade of a boss, but normal size.
    /// </summary>
    internal bool IsHuge => Monster.Grade == BossGrade && Monster.data.AvatarScale > NormalScale;

    private FighterBuffs Buffs => field ??= new(this);

    private bool WillUseSkill => Monster.Grade > 0 && Monster.isFullMp;

    private float Scale => BaseScale * Monster.data.AvatarScale / NormalScale;

    internal void SetData(MonsterData monster, UI_FightView view)
    {
        Monster = monster;
        _view = view;
        Name = monster.key;
        Vector2 feet = UI_FightView.GetSquareCenter(monster.localPos);
        SetPosition(feet.X - FeetX, feet.Y - FeetY);
        CreateFigure();

        LayOutBars();
        // Monsters of grade 0 don't use skills, so they need no energy.
        m_sliderMp.Visible = monster.Grade > 0;
        m_Element.Icon = ElementLook.GetIcon(monster.data.Element);
        _lifeBar = new(m_sliderHp, m_sliderHpTrail);
        _energyBar = new(m_sliderMp);

        TipsController.AddTips(m_bgClick, isOn => view.SetTooltipVisible(monster, isOn), _ => SelectAsTarget());
        m_Countdown.Clicked.Set(ExplainCountdown);
        m_buffList.Clicked.Set(() => view.ShowHint(FightTips.DescribeBuffs(monster)));

        UpdateData();
        ShowBuffs();
    }

    public void UpdateData()
    {
        if (_isDead) return;

        _lifeBar.Show(Monster.currHp, Monster.maxHp);
        _energyBar.Show(Monster.currMp, Role.maxMp);
        // Instead of the rounds until the next attack, an "S" announces a skill.
        m_text.PlainText = WillUseSkill ? "S" : $"{Monster.currAtkFreq}";
        bool attacksThisRound = WillUseSkill || Monster.currAtkFreq <= 1;
        SetAttackWarning(attacksThisRound);
        ShowSelect(!Monster.isDie && Monster.data.Uid == _view.TargetId);
        if (Monster.isDie) ShowDeath();
    }

    void IFighterView.PlayAtk(AttackEvent attack, Action onReleased)
    {
        RoleSkillListConfig skill = attack.Skill.Config;
        if (attack.Type == EMAtkType.Skill) SoundManager.Instance.Play2DSound(skill.StartSound);
        ShowEffect(skill.StartEffect, "Body");
        _figure.BringToFront();
        App.Current.After(attack.Skill.StartTime, Attack, Scope);

        void Attack()
        {
            _figure.Play(skill.Motion, skill.Speed / 10000f);
            Tween.Run(LungeSeconds, Lunge).Ease(Ease.OutQuad).OwnedBy(Scope);
            App.Current.After(attack.Skill.ActionTime, onReleased, Scope);
        }

        // The figure grows as it moves toward the player, and then returns.
        void Lunge(float progress)
        {
            float distance = MathF.Sin(progress * MathF.PI);
            float scale = Scale * (1 + 0.14f * distance);
            _figure.OffsetY = LungeDistance * distance;
            _figure.SetScale(scale, scale);
        }
    }

    void IFighterView.PlayStrike(HurtData hurt)
    {
        if (hurt.isNormAtk) ShowHitEffect();
        else SoundManager.Instance.Play2DSound("Monster_BeAttack");
        if (_isShaking || _isDead) return;

        (int times, float seconds, float delay) = GetShakeTiming(hurt);
        float height = hurt.isNormAtk ? 15 : 35;
        _isShaking = true;
        if (_figure.PoseName == "Idle") _figure.Play("Hit");
        Tween.Run(seconds, Shake).Delay(delay).Loops(times).OnComplete(() => _isShaking = false).OwnedBy(Scope);

        void Shake(float progress)
        {
            float strength = 1 - progress;
            float haloScale = Scale * (1 + HaloPulse * strength);
            _figure.OffsetY = -height * strength;
            _figure.Glow = 0.8f * strength;
            _halo.SetScale(haloScale, haloScale);
        }
    }

    /// <summary>
    /// Returns how often, how long and when a hit shakes the figure. The attacker's skill can specify these values.
    /// </summary>
    private static (int Times, float Seconds, float Delay) GetShakeTiming(HurtData hurt)
    {
        int times = 1;
        float seconds = hurt.isNormAtk ? 0.08f : 0.14f;
        float delay = 0.05f;

        RoleSkillListConfig? skill = hurt.GetSkillDamageData?.Attacker?.ActiveSkill?.Config;
        if (skill == null) return (times, seconds, delay);

        string[] shake = CellParser.SplitCell(skill.Shake, ';');
        if (shake.Length == 2)
        {
            times = Math.Max(1, CellParser.ParseInt(shake[0]));
            seconds = CellParser.ParseFloat(shake[1]);
        }
        if (skill.ShakeDelay >= 1) delay = skill.ShakeDelay / 10000f;
        return (times, seconds, delay);
    }

    public Effect? ShowEffect(string? name, string bodyPoint) =>
        Effect.Show(_figure.Child(bodyPoint) ?? _figure.Child("Body")!, name, scale: 1 / _figure.ScaleX);

    internal void ShowBuffs()
    {
        FighterBuffs.ShowBuffIcons(m_buffList, Monster.buffs);
        m_buffList.Touchable = m_buffList.ItemCount > 0;
    }

    /// <summary>Freezes the figure of a frozen monster (pose 1), or plays the animation of a stunned one (pose 2).</summary>
    internal void PauseAnimation(int pose)
    {
        if (pose == 2) _figure.Play("Stun");
        else if (pose == 1) _figure.Freeze();
    }

    internal void ResumeAnimation()
    {
        _figure.Unfreeze();
        _figure.Play("Idle");
    }

    void IFighterView.PlayVictoryAnimation() => _figure.Play("Victory");

    /// <summary>Shows the monster again after its revival.</summary>
    internal void Revive()
    {
        _isDead = false;
        Visible = true;
        CreateFigure();
        UpdateData();
    }

    private void SelectAsTarget()
    {
        _view.SelectMonster(Monster);
        _view.ShowHint(Texts.FightTapTarget);
    }

    private void ExplainCountdown() => _view.ShowHint(WillUseSkill ? Texts.FightTapSkill : Texts.FightTapCountdown);

    private void LayOutBars()
    {
        // The bars of the back row would cover the monsters in the front row, so they're small.
        int columns = Monster.row == 0 ? Monster.strikeList.Count : 0;
        float width = Math.Max(MinColumns, columns) * ColumnWidth;
        // Keep the bars of a wide monster on the screen.
        float centered = FeetX - width / 2;
        float boardWidth = FightUtil.mapColumn * FightUtil.gridCellSize;
        m_ui.X = Math.Clamp(centered, BarMargin - X, boardWidth - BarMargin - width - X);
        m_ui.Width = width;
    }

    private void CreateFigure()
    {
        _figure?.Dispose();
        _halo?.Dispose();
        float x = X + FeetX;
        float y = Y + FeetY;

        _halo = Scope.Own(new Image { Icon = "halo", Alpha = 0, Touchable = false });
        _halo.Tint = ElementLook.GetLightColor(Monster.data.Element);
        _halo.SetSize(HaloWidth, HaloHeight);
        _halo.SetPosition(x - HaloWidth / 2, y - HaloHeight / 2);
        _halo.SetScale(Scale, Scale);
        _halo.FadeTo(1, HaloFadeSeconds);
        _view.m_bgDown.Add(_halo);

        _figure = Scope.Own(new Figure(Monster.data.ModelName));
        _figure.SetPosition(x, y);
        _figure.SetScale(Scale, Scale);
        _view.m_bgDown.Add(_figure);

        if (IsHuge) DropBoss();
        else _figure.Play("Threaten", speed: 2);
    }

    /// <summary>Drops a boss onto the field.</summary>
    private void DropBoss()
    {
        // This sound lasts as long as the fall.
        SoundManager.Instance.Play2DSound("sc_titan_strike");
        Tween.To(-BossDropHeight, 0, UI_FightView.BossDropSeconds, y => _figure.OffsetY = y)
            .Ease(Ease.InQuad).OnComplete(ShowImpact).OwnedBy(Scope);

        void ShowImpact()
        {
            Effect.Show(_view.m_bgDown, "fx_move", _figure.X, _figure.Y, scale: 1.6f);
            Tween.Run(0.3, Squash).Ease(Ease.OutBack).OwnedBy(Scope);
        }

        // The figure is wide and flat when it lands, and then returns to its normal shape.
        void Squash(float progress) =>
            _figure.SetScale(Scale * (1.2f - 0.2f * progress), Scale * (0.75f + 0.25f * progress));
    }

    /// <summary>Shows the effect of a normal hit. Soldiers hit in quick succession, so they share one effect.</summary>
    private void ShowHitEffect()
    {
        if (_hitEffect is { Disposed: false }) _hitEffect.Play();
        else _hitEffect = ShowEffect("fx_impact_normal", "Body_F");
    }

    private void SetAttackWarning(bool isOn)
    {
        if (isOn && !m_soon.Playing) m_soon.Play(times: -1);
        else if (!isOn) m_soon.Stop();
    }

    private void ShowSelect(bool isOn)
    {
        if (m_selectIcon.Visible == isOn) return;

        m_selectIcon.Visible = isOn;
        if (isOn) m_choose.Play(times: -1);
        else m_choose.Stop();
    }

    private void ShowDeath()
    {
        _isDead = true;
        Buffs.Clear();
        SetAttackWarning(false);
        SoundManager.Instance.Play2DSound(Monster.Grade == BossGrade ? "sc_boss_death" : "sc_minion_death");

        _halo.FadeTo(0, SoulDelay);
        _figure.Play("Die");
        _figure.Dissolve(Math.Max(Monster.data.DieTime, 0.3f));
        App.Current.After(SoulDelay, ShowSoul, Scope);
        App.Current.After(HideDelay, () => Visible = false, Scope);

        void ShowSoul() => Effect.Show(_view.m_bgDown, "fx_killed", _figure.X, _figure.Y - 90 * Scale);
    }
}
