/*
 * Shows what attacks, damage and buffs do to the fighters. ShowAttack starts the attacker's
 * animation and passes it a callback, which leads to EXComplete; from there, BulletEX launches the
 * bullet for a target and schedules HitEx for the end of the flight. Damage numbers don't depend
 * on this chain, but arrive through PlaySrtikeShow. Bullets, numbers and energy share
 * m_soliderContainer, so positions are first converted to its coordinates. A fighter may have no
 * view, and the lookups here allow for that.
 */
using System.Numerics;
using VelkGame;

namespace UIPrefab;

// Shows attacks and skills, and their effects on the targets.
public partial class UI_FightView
{
    private const int MaxFlyingEnergy = 15;
    private const float BulletScale = 1.5f;

    /// <summary>
    /// Energy items now in the air. AddMpShow counts each one up and its arrival counts it down, so
    /// an item that never reports its arrival would keep its place under the limit.
    /// </summary>
    private int _flyingEnergy;

    /// <summary>ID of the monster that the player has selected as the target; 0 for none.</summary>
    internal int TargetId => _controller.Model.Roles.pointFireId;

    void IFightView.ShowAttack(AttackEvent attack)
    {
        // The board is masked while monsters attack. Their skills are only announced when they take effect.
        bool isMonster = attack.Attacker is MonsterData;
        if (isMonster) SetMask(true);
        else SetHeroSkillText(attack);
        // PlayAtk decides when the flight begins, by calling ShowFlyingAttack. Without a view of
        // the attacker, no bullet or hit effect follows.
        FindFighterView(attack.Attacker)?.PlayAtk(attack, ShowFlyingAttack);

        void ShowFlyingAttack()
        {
            // A monster's normal attack shows no name, whereas a hero's attack of any type is
            // announced above.
            if (isMonster && attack.Type == EMAtkType.Skill) SetHeroSkillText(attack);
            EXComplete(attack);
        }
    }

    void IFightView.PlaySrtikeShow(Role role, HurtData hurt)
    {
        if (FindFighterView(role) is not { } view) return;

        string side = role is HeroData ? "英雄" : "";
        _controller.Console.Log($"{side}{role.key}受击 {role.currHp:0}");
        if (hurt.isPlayStrike) view.PlayStrike(hurt);
        // One hurt can carry several damages, each with its own display. The view is updated after
        // them.
        foreach (DamageData damage in hurt.DamageDataList) ShowDamage(view, damage);
        view.UpdateData();
    }

    void IFightView.SoldierAtkShow(SoldierData soldier)
    {
        UI_SoldierItem.CreateInstance().SetData(soldier, m_soliderContainer);
        // The soldier appears even without a hero; the hint is merely added.
        if (soldier.hero == null) ShowHintOnce(Texts.FightTapNoHero);
    }

    void IFightView.AddMpShow(SoldierData soldier)
    {
        // Only the animation is skipped: while 15 items are flying, a 16th isn't drawn.
        if (_flyingEnergy >= MaxFlyingEnergy) return;
        if (FindFighterView(soldier.hero) is not UI_HeroItem hero) return;

        ProgressBar bar = hero.m_sliderMp;
        (float x, float y) = bar.LocalToNode(m_soliderContainer, bar.Width / 2, bar.Height / 2);
        _flyingEnergy++;
        // The target is the middle of the energy bar as it is now, in the container's coordinates.
        // The bar jumps when the item arrives.
        UI_EnergyItem.CreateInstance().UpdateItem(soldier, m_soliderContainer, new Vector2(x, y), HandleEnergyArrival);

        void HandleEnergyArrival()
        {
            _flyingEnergy--;
            bar.PunchPosition(0, -6, 0.25);
        }
    }

    void IFightView.HandleBuffStart(BuffBase buff)
    {
        if (FindFighterView(buff.mounter) is not { } view) return;

        view.Buffs.StartEffect(GetEffect(buff), buff.m_config.EffectLink);
        ShowBuffs(view);
    }

    void IFightView.HandleBuffEnd(BuffBase buff)
    {
        if (FindFighterView(buff.mounter) is not { } view) return;

        string effect = GetEffect(buff);
        bool isInstant = buff.m_config.MouBout == 0;
        view.Buffs.EndEffect(effect, isInstant, HasSameEffect);
        ShowBuffs(view);

        // Passed as a function, so it checks the buffs when EndEffect calls it. If two buffs share
        // an effect, the remaining one is found here after the first has ended. The ended buff
        // must have left the list by then, or it would match itself.
        bool HasSameEffect() => view.Fighter.buffs.Exists(other => GetEffect(other) == effect);
    }

    /// <summary>
    /// Counterpart of the pause in ShowDamage. The cast gives null for heroes, so nothing happens
    /// for them.
    /// </summary>
    void IFightView.ResumeAnimation(Role role) => (FindFighterView(role) as UI_MonsterItem)?.ResumeAnimation();

    /// <summary>
    /// StartEffect and EndEffect must get the same name for a buff, so both take it from here.
    /// </summary>
    private static string GetEffect(BuffBase buff) => buff.mounter is HeroData ? buff.m_config.MouEff2D : buff.m_config.MouEff3D;

    private static void ShowBuffs(IFighterView view)
    {
        // Expects a hero or a monster; any other kind of view would fail at the cast.
        if (view is UI_HeroItem hero) hero.ShowBuffs();
        else ((UI_MonsterItem)view).ShowBuffs();
    }

    private void ShowDamage(IFighterView view, DamageData damage)
    {
        switch (damage.DamageType)
        {
            case EMDamageType.AddMP:
                // No number is needed, because the energy bar shows the change.
                break;
            case EMDamageType.PowControl:
                // Control effects have no number. They stop a monster's figure, while heroes only show their buff icons.
                (view as UI_MonsterItem)?.PauseAnimation(damage.extendValue);
                break;
            case EMDamageType.DrainLife or EMDamageType.Rebound:
                // These numbers appear at the fighter who caused the damage, not at the one who
                // was struck.
                IFighterView? attacker = FindFighterView(damage.Attacker);
                if (attacker != null) UI_FlutterTextItem.Show(m_soliderContainer, attacker, damage);
                break;
            case EMDamageType.Revive:
                SoundManager.Instance.Play2DSound(view is UI_HeroItem ? "sc_hero_spawn" : "sc_minion_spawn");
                UI_FlutterTextItem.Show(m_soliderContainer, view, damage);
                break;
            default:
                UI_FlutterTextItem.Show(m_soliderContainer, view, damage);
                break;
        }
    }

    private void SetHeroSkillText(AttackEvent attack)
    {
        m_HeroSkillText.Color = Theme.Color(attack.Attacker is HeroData ? "cream" : "bad");
        m_HeroSkillText.Text = attack.Skill.Config.Name;
        m_skill.Play();
    }

    /// <summary>Shows the attack on its way from the attacker to its targets.</summary>
    private void EXComplete(AttackEvent attack)
    {
        RoleSkillListConfig skill = attack.Skill.Config;
        SoundManager.Instance.Play2DSound(skill.FlightSound);

        // All targets of an area attack share one bullet, and in some cases also one effect.
        bool isArea = skill.IsMove == 2;
        bool hasSharedEffect = isArea && skill.IsAlone == 1;
        // With three targets, a shared effect means one bullet and one hit. Other area attacks
        // have one bullet and three hits, and the remaining attacks three of each.
        foreach (Role target in attack.Targets)
        {
            bool isFirst = target == attack.Targets[0];
            BulletEX(attack, target, hasBullet: !isArea || isFirst);
            if (hasSharedEffect) break;
        }
    }

    private void BulletEX(AttackEvent attack, Role target, bool hasBullet)
    {
        RoleSkillListConfig skill = attack.Skill.Config;
        // The hit is timed by the clock and not by the bullet, so it also takes place when no
        // bullet is visible.
        After(attack.Skill.FlightTime, () => HitEx(target, skill));

        bool isBulletVisible = hasBullet && !Effect.IsNone(skill.FlightEffect);
        IFighterView? attacker = FindFighterView(attack.Attacker);
        if (isBulletVisible && attacker != null) ShowBullet(attack, attacker, FindFighterView(target));
    }

    private void ShowBullet(AttackEvent attack, IFighterView attacker, IFighterView? target)
    {
        Vector2 start = GetHitPosition(attacker);
        // Without a view of the target, the bullet stays where it starts.
        Vector2 end = target != null ? GetHitPosition(target) : start;
        var bullet = new Effect(attack.Skill.Config.FlightEffect);
        bullet.SetScale(BulletScale, BulletScale);
        bullet.SetPosition(start.X, start.Y);

        SkiaSharp.SKColor color = ElementLook.GetLightColor(attack.Attacker.data.Element);
        var trail = new Trail(bullet, (0, SkiaSharp.SKColors.White), (0.3f, color)) { Thickness = 26 };
        m_soliderContainer.Add(trail);
        m_soliderContainer.Add(bullet);
        // Takes as long as the delay before HitEx, so the bullet arrives as the hit effect begins.
        // Change both together.
        bullet.MoveTo(end.X, end.Y, attack.Skill.FlightTime)
            .Ease(Ease.InQuad).OnComplete(() => bullet.HideAndDisposeAfterTrail(trail));
    }

    private Vector2 GetHitPosition(IFighterView fighter)
    {
        (float x, float y) = fighter.FlutterPanel.LocalToNode(m_soliderContainer, 0, 40);
        return new Vector2(x, y);
    }

    private void HitEx(Role target, RoleSkillListConfig skill)
    {
        bool isHero = target is HeroData;
        // Heroes and monsters have separate hit effects, as they do for buffs in GetEffect.
        string effect = isHero ? skill.HitEffect2D : skill.HitEffect;
        // Some area attacks (IsMove 2) have a single effect for all targets (IsAlone 1).
        bool hasSharedEffect = skill is { IsMove: 2, IsAlone: 1 };
        // The shared effect appears in the middle of the targets' side and needs no view of a
        // single target.
        if (hasSharedEffect)
            Effect.Show(isHero ? m_heroHitMiddle : m_MonsterHitMiddle, effect, scale: 2);
        else
            FindFighterView(target)?.ShowEffect(effect, skill.EffectLink);

        // Sound and shaking belong to each call: an area attack with three separate hits triggers
        // them three times.
        SoundManager.Instance.Play2DSound(skill.HitSound);
        if (skill.HitShake != 0) Shake(strength: 10);
    }

    /// <summary>Shakes the scene.</summary>
    private void Shake(float strength)
    {
        // A strength of 10 shakes the scene for 1 second, and m_bgDown for 0.5 seconds at strength
        // 5.
        m_bgScene.Shake(seconds: strength / 10, strength, vibrations: 20);
        m_bgDown.Shake(seconds: strength / 20, strength / 2, vibrations: 20);
    }
}
