namespace VelkGame;

/// <summary>Plays for the player in auto-battle. It casts skills first, then makes moves, preferably below a monster.</summary>
public abstract class AutoPlayer(FightModelBase fight)
{
    /// <summary>Earliest time for auto-battle's next move or skill.</summary>
    protected double NextMoveTime { get; set; }

    protected double Now => fight.Clock.Now;

    /// <summary>
    /// Casts the skill of a hero who's ready. If there's none, makes a move on the board, unless auto-battle only uses skills.
    /// </summary>
    public void Update()
    {
        if (fight.currFightWay == EmAutoFightWay.None || fight.gridType != EMGridType.Select) return;

        bool makesMoves = fight.currFightWay == EmAutoFightWay.All;
        bool hasContinuedCombo = makesMoves && TryContinueCombo();
        if (hasContinuedCombo || Now <= NextMoveTime) return;

        HeroData? hero = fight.Roles.GetHeroCanUseSkill();
        if (hero is not null)
        {
            // If the player makes the moves, skills follow each other almost without a delay.
            NextMoveTime = makesMoves ? Now + hero.GetAtkTime : NextMoveTime + hero.GetStartTime;
            fight.TryCastSkill(hero);
        }
        else if (makesMoves)
        {
            ItemCellData? special = fight.FindFuseItem() ?? fight.FindSpecialItem();
            double delay = MakeMove(special);
            NextMoveTime = Now + delay;
        }
    }

    /// <summary>
    /// Activates the special item or, if there's none, looks for another move. Returns the delay until the next move, in seconds.
    /// </summary>
    protected abstract double MakeMove(ItemCellData? special);

    /// <summary>Makes or skips the next tap of a combo when it's due. Returns false if no tap was due.</summary>
    protected virtual bool TryContinueCombo() => false;
}

/// <summary>Auto-battle for slide mode.</summary>
public sealed class SlideAutoPlayer(FightModel2 fight) : AutoPlayer(fight)
{
    protected override double MakeMove(ItemCellData? special)
    {
        if (special is not null)
        {
            fight.TouchItem(special.key, EMOperate.Click);
        }
        else if (fight.FindSwap() is (var one, var other))
        {
            // Remember both squares first. If the player has already selected an item, the first touch may swap items, which
            // changes their squares.
            string key1 = one.key;
            string key2 = other.key;
            fight.TouchItem(key1, EMOperate.Click);
            fight.TouchItem(key2, EMOperate.Click);
        }
        return 0.2 + FightUtil.slide + FightUtil.slideBack;
    }
}

/// <summary>Auto-battle for tap mode. Like a player, it sometimes combines up to three taps.</summary>
public sealed class TapAutoPlayer(FightModel fight) : AutoPlayer(fight)
{
    private const double TapInterval = 0.483;

    private readonly List<ItemCellData> _cleared = [];
    private int _tapCount;
    private double _nextTapTime;

    protected override double MakeMove(ItemCellData? special)
    {
        _cleared.Clear();
        bool hasTapped = TryTap(special ?? FindItemToTap());
        _tapCount = hasTapped ? 1 : 0;
        return FightModel.ComboWindow;
    }

    protected override bool TryContinueCombo()
    {
        if (_tapCount == 0 || Now <= _nextTapTime) return false;

        _tapCount++;
        // The combo is already complete, so skip this tap.
        if (_tapCount > FightModel.MaxComboTaps)
        {
            _tapCount = 0;
            return true;
        }

        NextMoveTime = Now + FightModel.ComboWindow;
        int tapPercentage = _tapCount == 2 ? 70 : 50;
        bool wantsToTap = fight.Random.Next(0, 100) <= tapPercentage;
        bool hasTapped = wantsToTap && TryTap(FindItemToTap());
        if (!hasTapped) _tapCount = 0;
        return true;
    }

    private bool TryTap(ItemCellData? item)
    {
        if (item is null) return false;

        _nextTapTime = Now + TapInterval;
        fight.TapItem(item.key);
        _cleared.AddRange(fight.LastTappedGroup);
        return true;
    }

    /// <summary>
    /// Returns an item of the first group below a monster or, if there's none, of the first group on the board.
    /// </summary>
    private ItemCellData? FindItemToTap()
    {
        List<ItemCellData> items = fight.Board.Items;
        return items.Find(item => fight.Roles.isAtkMonster(item.column) && CanTap(item)) ?? items.Find(CanTap);

        bool CanTap(ItemCellData item) => fight.IsEliminate(item) && !_cleared.Contains(item);
    }
}
