namespace VelkGame;

// What developers do to a fight while it runs. It is in no log, so such a fight can't be played again.
public abstract partial class FightModelBase
{
    /// <summary>Replaces the item on a square, with a cover if one is given.</summary>
    internal void PlaceItem(string key, string kind, string cover)
    {
        if (Board.Find(key) is not { } item || Tables.Element(kind) is not { } element) return;
        item.Dress(element);
        if (Tables.Element(cover) is { IsCover: true } over) item.LayCover(over);
        CheckNearSpecialItems();
        View?.UpdateItems(Show(Board.Items));
    }

    /// <summary>Goes on with other color weights, or on another board.</summary>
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

    /// <summary>Ends the wave at once.</summary>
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
