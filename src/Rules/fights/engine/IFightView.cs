using System.Numerics;

namespace VelkGame;

/// <summary>
/// Shows a fight. All methods are called during a tick. Fighters and items may change before an animation ends, so the arguments
/// contain snapshots of everything that the animation needs. A view only implements the methods that it uses.
/// </summary>
public interface IFightView
{
    void UpdateGrids(IReadOnlyList<ItemSnapshot> squares) { }

    void InitHero(IReadOnlyList<HeroData> heroes) { }

    /// <summary>Shows a new wave.</summary>
    void InitMonster(IReadOnlyList<MonsterData> monsters) { }

    /// <summary>Shows changed or moved items.</summary>
    void UpdateItems(IReadOnlyList<ItemSnapshot> items) { }

    /// <summary>Marks the pairs of special items that can fuse.</summary>
    /// <param name="items">All items of the board.</param>
    void UpdateNearSpecialShow(IReadOnlyList<ItemSnapshot> items) { }

    /// <summary>Updates a fighter's hit points, energy, buffs and target mark.</summary>
    void UpdateRole(Role role) { }

    void PlaySrtikeShow(Role role, HurtData hurt) { }

    void ShowAttack(AttackEvent attack) { }

    void SoldierAtkShow(SoldierData soldier) { }

    /// <summary>
    /// Shows energy on its way from a soldier to its hero. The energy arrives after <see cref="SoldierData.eneryMoveTimes"/>.
    /// </summary>
    void AddMpShow(SoldierData soldier) { }

    /// <summary>Handles the end of a round, even if the monsters didn't attack.</summary>
    void MonsterAtkAllOver() { }

    /// <summary>Highlights the squares of a possible move; null removes the highlight.</summary>
    void HintOperatin(IReadOnlyList<string>? keys) { }

    void ToFuseShow(FusionEvent fusion) { }

    /// <summary>Shows the activation of special items.</summary>
    void ToSpecialShow(IReadOnlyList<SpecialItemEvent> specials) { }

    void ToNormDelShow(IReadOnlyList<ItemSnapshot> items) { }

    void ToDelObstacleShow(IReadOnlyList<ItemSnapshot> items) { }

    /// <summary>Highlights the first item of a swap, or removes the highlight if the key is null.</summary>
    void SelectCellShow(string? key) { }

    /// <summary>Shows the swap of two items.</summary>
    /// <param name="isValid">False if the swap is invalid, so that the items move back.</param>
    void ExChangeShow(string key1, string key2, bool isValid) { }

    /// <summary>Handles a refused tap or swipe.</summary>
    void HandleRefusedMove(string key, RefusalReason reason) { }

    void RollBgShow(float rollSeconds, float delaySeconds) { }

    void RollHeroShow() { }

    /// <summary>Shows the revival of a monster.</summary>
    void Recover(Role role) { }

    /// <summary>Shows that the player has revived the heroes.</summary>
    void Resurgence() { }

    void ShowCombo(int count) { }

    void UpdateRoundCounter(int currBout, int maxBout) { }

    void HandleBuffStart(BuffBase buff) { }

    void HandleBuffEnd(BuffBase buff) { }

    /// <summary>Shows that a fighter is no longer frozen or stunned.</summary>
    void ResumeAnimation(Role role) { }

    /// <summary>Reports an event to the tutorial and other features.</summary>
    void ReportFightEvent(EmFightEvent fightEvent) { }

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

/// <summary>Why a tap or swipe on a square was refused.</summary>
public enum RefusalReason
{
    None = 0,
    BoardLocked = 1,
    AlreadyCleared = 2,
    Hole = 3,
    NothingToClear = 4,
    NoSuchSquare = 5,
}
