using System.Numerics;

namespace VelkGame;

/// <summary>
/// What a fight tells whoever shows it. Every call comes within a tick and names what happens now; records go on changing, so
/// the arguments carry what an animation needs later. A view implements what it draws and leaves out the rest.
/// </summary>
public interface IFightView
{
    void UpdateGrids(IReadOnlyList<ItemSnapshot> squares) { }

    void InitHero(IReadOnlyList<HeroData> heroes) { }

    /// <summary>A wave stands in front of the heroes.</summary>
    void InitMonster(IReadOnlyList<MonsterData> monsters) { }

    /// <summary>Items changed or moved; each tells where its move began.</summary>
    void UpdateItems(IReadOnlyList<ItemSnapshot> items) { }

    /// <summary>Other pairs of special items can fuse now; all items are given.</summary>
    void UpdateNearSpecialShow(IReadOnlyList<ItemSnapshot> items) { }

    /// <summary>Hit points, energy, buffs or the target mark of a fighter changed.</summary>
    void UpdateRole(Role role) { }

    void PlaySrtikeShow(Role role, HurtData hurt) { }

    void RoleAtkShow(AttackEvent attack) { }

    void SoldierAtkShow(SoldierData soldier) { }

    /// <summary>A soldier's energy sets off to its hero and arrives after <see cref="SoldierData.eneryMoveTimes"/>.</summary>
    void AddMpShow(SoldierData soldier) { }

    /// <summary>The bout is over, whether the monsters had their turn or not.</summary>
    void MonsterAtkAllOver() { }

    /// <summary>The squares of a possible move; null takes the hint away.</summary>
    void HintOperatin(IReadOnlyList<string>? keys) { }

    void ToFuseShow(FusionEvent fusion) { }

    /// <summary>Special items go off; each comes with the squares that its beams reach.</summary>
    void ToSpecialShow(IReadOnlyList<SpecialItemEvent> specials) { }

    void ToNormDelShow(IReadOnlyList<ItemSnapshot> items) { }

    void ToDelObstacleShow(IReadOnlyList<ItemSnapshot> items) { }

    /// <summary>The first item of a swap is chosen; null drops it.</summary>
    void SelectCellShow(string? key) { }

    /// <summary>Two items swap places for good, or try to and move back.</summary>
    void ExChangeShow(string key1, string key2, bool stands) { }

    /// <summary>
    /// An input was refused: 1 the board is locked, 2 the item is going, 3 a hole, 4 nothing to do with it, 5 no item.
    /// </summary>
    void ItemRefused(string key, int reason) { }

    void RollBgShow(float rollSeconds, float delaySeconds) { }

    void RollHeroShow() { }

    /// <summary>A monster came back to life.</summary>
    void Recover(Role role) { }

    /// <summary>The player revived the heroes.</summary>
    void Resurgence() { }

    void Combo(int count) { }

    void UpdateBout(int currBout, int maxBout) { }

    void HandleBuffStart(BuffBase buff) { }

    void HandleBuffEnd(BuffBase buff) { }

    /// <summary>Nothing holds the fighter any more.</summary>
    void PowContrlEnd(Role role) { }

    /// <summary>What the tutorial and others outside the fight wait for.</summary>
    void FightEvent(EmFightEvent what) { }

    void CopyOver(bool isSuccess) { }
}

/// <summary>The start of an attack or a skill.</summary>
public sealed record AttackEvent(Role Attacker, EMAtkType Type, SkillKind Skill, IReadOnlyList<Role> Targets);

/// <summary>The activation of a special item, with the squares that its beams reach.</summary>
public sealed record SpecialItemEvent(ItemSnapshot Item, IReadOnlyList<string> Beams);

/// <summary>The fusion of two special items.</summary>
public sealed record FusionEvent(
    ItemSnapshot Click, ItemSnapshot Fuse, EMFuseType Type, Vector2 Target, float FlySeconds, float EffectSeconds,
    IReadOnlyList<ItemSnapshot> Area);
