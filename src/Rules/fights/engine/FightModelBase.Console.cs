namespace VelkGame;

// Console commands for developers. They aren't logged, so a fight that uses them can't be replayed.
public abstract partial class FightModelBase
{
    /// <summary>Replaces the item on a square, and covers it if a cover is given.</summary>
    internal void PlaceItem(string key, string kind, string cover)
    {
        if (Board.Find(key) is not { } item || Tables.Element(kind) is not { } element) return;
        item.Dress(element);
        if (Tables.Element(cover) is { IsCover: true } over) item.LayCover(over);
        CheckNearSpecialItems();
        View?.UpdateItems(Show(Board.Items));
    }

    /// <summary>Switches to other color weights or another board.</summary>
    internal void Change(FightEnterData data)
    {
        bool isNewBoard = data.mapid != enterData!.mapid;
        enterData = data;
        _fill = new BoardFill(this, Tables.Board(data.mapid), WeightsOf(data));
        if (!isNewBoard) return;
        currBout = 0;
        _fill.LayOut();
        View?.UpdateItems(Show(Board.Items));
    }

    /// <summary>Kills all monsters, which ends the wave.</summary>
    internal void KillMonsters()
    {
        foreach (MonsterData monster in Roles.monsters)
        {
            monster.rebornAndHPRatio = 0;
            monster.currHp = 0;
            View?.UpdateRole(monster);
        }
        BoutEnd();
    }
}
