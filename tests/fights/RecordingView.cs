/*
 * Stands in for the display and appends what the fight reports to lists, which tests read after
 * running the fight. Entries stay in the order of the calls and are never removed, so a test that
 * needs a clean start has to use a new instance.
 */
namespace VelkGame.Tests;

/// <summary>Records what a fight shows.</summary>
internal sealed class RecordingView : IFightView
{
    public List<RefusalReason> Refusals { get; } = [];
    public List<int> Combos { get; } = [];
    public List<bool> Results { get; } = [];
    public List<string[]> Cleared { get; } = [];
    public List<FusionEvent> Fusions { get; } = [];
    public List<string> Broken { get; } = [];
    public List<SoldierData> Soldiers { get; } = [];
    public List<AttackEvent> Attacks { get; } = [];
    public List<DamageData> Damage { get; } = [];
    public List<string> Hints { get; } = [];

    void IFightView.HandleRefusedMove(string key, RefusalReason reason) => Refusals.Add(reason);
    void IFightView.ShowCombo(int count) => Combos.Add(count);
    void IFightView.CopyOver(bool isSuccess) => Results.Add(isSuccess);
    /// <summary>
    /// Keeps one array for each call, so tests can tell separate clears apart. Broken obstacles go
    /// into one flat list instead.
    /// </summary>
    void IFightView.ToNormDelShow(IReadOnlyList<ItemSnapshot> items) => Cleared.Add([.. items.Select(item => item.Key)]);
    void IFightView.ToFuseShow(FusionEvent fusion) => Fusions.Add(fusion);
    void IFightView.ToDelObstacleShow(IReadOnlyList<ItemSnapshot> items) => Broken.AddRange(items.Select(item => item.Key));
    void IFightView.SoldierAtkShow(SoldierData soldier) => Soldiers.Add(soldier);
    void IFightView.ShowAttack(AttackEvent attack) => Attacks.Add(attack);
    void IFightView.PlaySrtikeShow(Role role, HurtData hurt) => Damage.AddRange(hurt.DamageDataList);
    /// <summary>
    /// A call without keys is recorded as an empty string, so it still counts as an entry.
    /// </summary>
    void IFightView.HintOperatin(IReadOnlyList<string>? keys) => Hints.Add(keys is null ? "" : string.Join(' ', keys));
}
