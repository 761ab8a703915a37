namespace VelkGame;

// Console commands for developers. They aren't logged, so a fight that uses them can't be replayed.
public abstract partial class FightModelBase
{
    /// <summary>Replaces the item on a square, and covers it if a cover is given.</summary>
    internal void PlaceItem(string key, string kind, string cover)
    {
        if (Board.Find(key) is not { } item || Tables.FindElement(kind) is not { } itemKind) return;

        item.SetKind(itemKind);
        if (Tables.FindElement(cover) is { IsCover: true } coverKind) item.AddCover(coverKind);
        CheckNearSpecialItems();
        View?.UpdateItems(GetSnapshots(Board.Items));
    }

    /// <summary>Switches to other color weights or another board.</summary>
    internal void ChangeBoard(FightEnterData data)
    {
        bool isNewBoard = data.mapid != enterData!.mapid;
        enterData = data;
        _filler = new BoardFiller(this, Tables.GetBoard(data.mapid), GetColorWeights(data));
        if (!isNewBoard) return;

        currBout = 0;
        _filler.CreateFirstBoard();
        View?.UpdateItems(GetSnapshots(Board.Items));
    }

    /// <summary>Kills all monsters, which ends the wave.</summary>
    internal void KillMonsters()
    {
        foreach (MonsterData monster in Roles.monsters)
        {
            // Prevent the monster's revival.
            monster.rebornAndHPRatio = 0;
            monster.currHp = 0;
            View?.UpdateRole(monster);
        }
        BoutEnd();
    }
}
