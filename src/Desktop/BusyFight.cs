using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// Shows a fight of five heroes against five monsters for the benchmark. Rows and columns of the board are cleared nonstop, to
/// show as many soldiers, damage numbers and particles as possible.
/// </summary>
internal sealed class BusyFight : Node
{
    private const int MonsterCount = 5;
    private const string CenterKey = "3_4";

    private readonly FightModelBase _fight;

    public BusyFight()
    {
        PlayerContext.UserBase.fightOperation = EmOperation.Click;
        NewSceneNodeListConfig node = ConfigDataMgr.Instance.NewSceneNodeListConfigs.Value!.Values
            .SelectMany(dungeon => dungeon.Values).First(HasFullWave);
        TrialFight.Enter(node.DungeonID, node.Node, lifeFactor: 100);
        _fight = PlayerContext.Instance.fightModel;
    }

    protected override void OnUpdate(float seconds)
    {
        if (_fight.gridType != EMGridType.Select || _fight.comboNum > 0) return;

        // Tap a rocket that's next to another one, because this clears a whole row and a whole column.
        ItemCellData item = _fight.Board.Find(CenterKey)!;
        item.currType = EMElementType.RocketRow;
        _fight.Board.Find(item.UpKey)!.currType = EMElementType.RocketColumn;
        _fight.ItemClick(CenterKey);
    }

    private static bool HasFullWave(NewSceneNodeListConfig node)
    {
        IEnumerable<FighterData> monsters = FightEntry.CreateMonsters(ConfigDataMgr.Instance, node.MonsterGroupID);
        return monsters.Count(monster => monster.Wave == 1) == MonsterCount;
    }

    protected override void OnDispose() => FightUtil.FightContr.ExitFight(bStayFight: true);
}
