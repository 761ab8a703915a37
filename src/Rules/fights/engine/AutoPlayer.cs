namespace VelkGame;

/// <summary>Plays for the player in auto-battle. It casts skills first, then makes moves, preferably below a monster.</summary>
public abstract class AutoPlayer(FightModelBase fight)
{
    /// <summary>Time before which no further move is made.</summary>
    protected double LockTime { get; set; }

    protected double Now => fight.Clock.Now;

    public void Update()
    {
        if (fight.currFightWay == EmAutoFightWay.None || fight.gridType != EMGridType.Select) return;
        bool isAll = fight.currFightWay == EmAutoFightWay.All;
        if ((isAll && ContinueCombo()) || Now <= LockTime) return;
        if (fight.Roles.GetHeroCanUseSkill() is { } hero)
        {
            LockTime = isAll ? Now + hero.GetAtkTime : LockTime + hero.GetStartTime;
            fight.CastHeroSkill(hero);
        }
        else if (isAll)
        {
            LockTime = Now + Move(fight.FindFuseItem() ?? fight.FindSpecialItem());
        }
    }

    /// <summary>
    /// Activates the special item, or looks for another move if it's null. Returns the delay until the next move, in seconds.
    /// </summary>
    protected abstract double Move(ItemCellData? special);

    protected virtual bool ContinueCombo() => false;
}

/// <summary>Auto-battle for slide mode.</summary>
public sealed class SlideAutoPlayer(FightModel2 fight) : AutoPlayer(fight)
{
    protected override double Move(ItemCellData? special)
    {
        if (special is not null)
        {
            fight.Touch(special.key, EMOperate.Click);
        }
        else if (fight.FindMove() is (var one, var other))
        {
            (string key1, string key2) = (one.key, other.key);
            fight.Touch(key1, EMOperate.Click);
            fight.Touch(key2, EMOperate.Click);
        }
        return 0.2 + FightUtil.slide + FightUtil.slideBack;
    }
}

/// <summary>Auto-battle for tap mode. Like a player, it sometimes combines up to three taps.</summary>
public sealed class TapAutoPlayer(FightModel fight) : AutoPlayer(fight)
{
    private const double BetweenTaps = 0.483;

    private readonly List<ItemCellData> _cleared = [];
    private int _taps;
    private double _nextTap;

    protected override double Move(ItemCellData? special)
    {
        _cleared.Clear();
        _taps = Tap(special ?? FindGroup()) ? 1 : 0;
        return FightModel.ComboWindow;
    }

    protected override bool ContinueCombo()
    {
        if (_taps == 0 || Now <= _nextTap) return false;
        bool isOpen = ++_taps <= 3;
        if (isOpen) LockTime = Now + FightModel.ComboWindow;
        if (!isOpen || fight.Random.Next(0, 100) > (_taps == 2 ? 70 : 50) || !Tap(FindGroup())) _taps = 0;
        return true;
    }

    private bool Tap(ItemCellData? item)
    {
        if (item is null) return false;
        _nextTap = Now + BetweenTaps;
        fight.Tap(item.key);
        _cleared.AddRange(fight.LastGroup);
        return true;
    }

    /// <summary>Returns an item of the first group below a monster, or of the first group anywhere.</summary>
    private ItemCellData? FindGroup()
    {
        List<ItemCellData> items = fight.Board.Items;
        return items.Find(item => fight.Roles.isAtkMonster(item.column) && CanTap(item)) ?? items.Find(CanTap);

        bool CanTap(ItemCellData item) => fight.IsEliminate(item) && !_cleared.Contains(item);
    }
}
