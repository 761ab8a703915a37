namespace VelkGame;

/// <summary>
/// Simulates one fight from the first board to the result. It doesn't depend on a view, the player or real time: the same tables,
/// entry data, seed and commands always give the same fight. There are two play styles: in <see cref="FightModel"/>, tapping
/// clears groups; in <see cref="FightModel2"/>, swapping clears lines.
/// </summary>
public abstract partial class FightModelBase
{
    private const int MaxNesting = 8;
    private const float HintDelay = 3;

    private readonly Queue<FightCommand> _commands = new();
    private readonly Dictionary<int, Action> _pausedActions = [];
    private IFightGates _gates = null!;
    private int _lastGate;
    private int _nestingDepth;
    private double _partialTicks;

    protected FightModelBase(FightTables tables)
    {
        Tables = tables;
        Targets = new TargetSelector(this);
        Skills = new SkillController(this);
        Damage = new DamageRules(this);
        Obstacles = new ObstacleRules(this);
    }

    public FightTables Tables { get; }
    public FightClock Clock { get; } = new();
    public FightRandom Random { get; private set; } = new(0);
    public FightBoard Board { get; } = new();
    public RoleModel Roles { get; } = new();
    public TargetSelector Targets { get; }
    public SkillController Skills { get; }
    public DamageRules Damage { get; }
    public IFightView? View { get; private set; }

    public FightEnterData? enterData { get; private set; }
    public EMGridType gridType { get; private set; } = EMGridType.Exit;
    public EmAutoFightWay currFightWay { get; private set; }

    /// <summary>Squares that the tutorial wants to highlight instead of a possible move.</summary>
    public IReadOnlyList<string> HintList
    {
        get;
        set
        {
            field = value;
            NextHintTime = Clock.Now + HintDelay;
            View?.HintOperatin(null);
        }
    } = [];

    /// <summary>Number of clears in the current combo.</summary>
    public int comboNum { get; protected set; }

    /// <summary>All commands, each with the tick in which it was applied.</summary>
    public List<(long Tick, FightCommand Command)> CommandLog { get; } = [];

    public List<FightBehaviorData> fightBehaviorList { get; } = [];

    /// <summary>Damage of a soldier's hit, relative to a normal attack by its hero.</summary>
    public abstract float SoldierHurtRatio { get; }

    /// <summary>Energy that a hero gains from a soldier, before the hero's bonuses.</summary>
    public abstract int ElementEnergy { get; }

    protected ObstacleRules Obstacles { get; }
    protected abstract AutoPlayer Auto { get; }

    /// <summary>Time at which the next hint appears. There are no hints without a view.</summary>
    protected double NextHintTime { get; set; }

    /// <summary>Starts the fight. Further calls are ignored.</summary>
    public void Enter(FightEnterData data, int seed, IFightView? view = null, IFightGates? gates = null)
    {
        if (enterData is not null) return;

        enterData = data;
        Random = new FightRandom(seed);
        View = view;
        _gates = gates ?? new OpenGates();

        _filler = new BoardFiller(this, Tables.GetBoard(data.mapid), GetColorWeights(data));
        _filler.CreateFirstBoard();
        View?.UpdateGrids(GetSnapshots(Board.Items));
        View?.UpdateItems(GetSnapshots(Board.Items));

        AddHeroes(data);
        PauseAt(FightPoint.Scene, PauseAfterLoading);
    }

    /// <summary>Aborts the fight. Pending actions and commands are dropped.</summary>
    public void Clear()
    {
        Clock.Clear();
        _commands.Clear();
        _pausedActions.Clear();
        _isRefillPending = false;
        gridType = EMGridType.Exit;
        currFightWay = EmAutoFightWay.None;
    }

    /// <summary>Advances the simulation by a number of seconds. Partial ticks are carried over to the next call.</summary>
    public void Advance(double seconds)
    {
        _partialTicks += seconds * FightClock.TicksPerSecond;
        while (_partialTicks >= 1)
        {
            Tick();
            _partialTicks--;
        }
    }

    /// <summary>Advances the simulation by 1/60 s.</summary>
    public void Tick()
    {
        Clock.Advance();
        while (_commands.TryDequeue(out FightCommand command))
        {
            CommandLog.Add((Clock.Tick, command));
            ApplyCommand(command);
        }

        Clock.RunDueActions();
        Update();
        Auto.Update();
    }

    /// <summary>Queues a command for the next tick.</summary>
    public void Post(FightCommand command) => _commands.Enqueue(command);

    public void ItemClick(string key) => Post(new(FightCommandKind.ItemClick, key));

    /// <summary>Swipes from one square to another.</summary>
    public void ItemDown(string key1, string key2) => Post(new(FightCommandKind.ItemDown, key1, key2));

    public void HeroClick(HeroData hero) => Post(new(FightCommandKind.HeroClick, Value: hero.data.Uid));

    /// <summary>Marks a monster as the preferred target; null removes the mark.</summary>
    public void SelectMonster(MonsterData? monster) => Post(new(FightCommandKind.SelectMonster, Value: monster?.data.Uid ?? 0));

    public void Resurgence() => Post(new(FightCommandKind.Resurgence));

    /// <summary>Withdraws the heroes, which loses the fight.</summary>
    public void KillAllHero() => Post(new(FightCommandKind.KillAllHero));

    public void SetAutoBattleMode(EmAutoFightWay way) => Post(new(FightCommandKind.AutoMode, Value: (int)way));

    /// <summary>Sets whether the tutorial keeps the board open during a combo. Only for tap mode.</summary>
    public void SetComboPaused(bool isPaused) => Post(new(FightCommandKind.PauseCombo, Value: isPaused ? 1 : 0));

    /// <summary>Repeats a recorded fight up to its last command.</summary>
    public void Replay(FightEnterData data, int seed, IEnumerable<(long Tick, FightCommand Command)> log)
    {
        Enter(data, seed, gates: new LoggedGates());
        foreach ((long tick, FightCommand command) in log)
        {
            // Stop one tick early, because the next one applies the command.
            while (Clock.Tick + 1 < tick) Tick();
            Post(command);
        }
        // Apply the last command.
        Tick();
    }

    internal static ItemSnapshot[] GetSnapshots(List<ItemCellData> items) => [.. items.Select(item => item.GetSnapshot())];

    /// <summary>Adds damage, healing or another effect to the statistics, and queues it to be shown on a fighter.</summary>
    internal void RecordDamage(Role shownOn, DamageData damage)
    {
        AddToStatistics(damage);
        shownOn.hurtData.DamageDataList.Add(damage);
    }

    private static void AddToStatistics(DamageData damage)
    {
        if (damage.Target is null) return;
        damage.Target.Statistics.bear += damage.getHurt;

        if (damage.Attacker is null) return;
        damage.Attacker.Statistics.hurt += damage.getHurt;
        damage.Attacker.Statistics.cure += damage.getCure;
    }

    internal void ShowDamage(Role role)
    {
        View?.PlaySrtikeShow(role, role.hurtData);
        role.hurtData = new HurtData();
    }

    /// <summary>
    /// Runs an action that was triggered by another one. Does nothing if the chain of actions is already too long.
    /// </summary>
    internal void RunWithNestingLimit(Action action)
    {
        if (_nestingDepth >= MaxNesting)
        {
            Debug.LogWarning("Buffs in a fight keep triggering each other.");
            return;
        }

        _nestingDepth++;
        action();
        _nestingDepth--;
    }

    internal void LogBehavior(EMBehavio type, string argument = "") =>
        fightBehaviorList.Add(new(fightBehaviorList.Count, currBout, type, argument));

    /// <summary>Returns the color weights for this play style and the fight's difficulty.</summary>
    protected abstract string GetColorWeights(FightEnterData data);

    protected abstract void OnItemClick(string key);

    /// <summary>Returns the items of a possible move, or an empty list if there's none.</summary>
    protected abstract List<ItemCellData> FindPossibleMove();

    protected virtual void OnSwipe(string key1, string key2) { }

    protected virtual void OnComboPaused(bool isPaused) { }

    /// <summary>Returns whether the player can tap or swap an item in this mode.</summary>
    protected abstract bool CanTapOrSwap(ItemCellData item);

    /// <summary>Locks the board if a combo has ended. Runs in each tick while the board accepts input.</summary>
    protected virtual void LockIfComboHasEnded() { }

    protected void Lock() => gridType = EMGridType.Lock;

    /// <summary>Unlocks the board. Clears that happened while it was locked don't count for the next combo.</summary>
    protected void Unlock()
    {
        gridType = EMGridType.Select;
        comboNum = 0;
        NextHintTime = Clock.Now + HintDelay;
    }

    /// <summary>Returns why the player can't use an item now, or <see cref="RefusalReason.None"/> if they can.</summary>
    protected RefusalReason GetRefusalReason(ItemCellData? item)
    {
        if (item is null) return RefusalReason.NoSuchSquare;
        if (gridType != EMGridType.Select) return RefusalReason.BoardLocked;
        if (item.currActive == EMItemActive.Del) return RefusalReason.AlreadyCleared;
        if (item.currType == EMElementType.None) return RefusalReason.Hole;
        return CanTapOrSwap(item) ? RefusalReason.None : RefusalReason.NothingToClear;
    }

    protected void LogInputAndHideHint(string key)
    {
        LogBehavior(EMBehavio.Click_Item, key);
        NextHintTime = Clock.Now + HintDelay;
        View?.HintOperatin(null);
    }

    private void PauseAfterLoading() => PauseAt(FightPoint.AfterLoad, StartFirstWave);

    private void StartFirstWave()
    {
        RollBg(delay: 0);
        View?.RollHeroShow();
        // The player may have left while the scene was loading.
        if (isRunAway) WithdrawHeroes();
    }

    private void ApplyCommand(FightCommand command)
    {
        switch (command.Kind)
        {
            case FightCommandKind.ItemClick:
                OnItemClick(command.Key);
                break;
            case FightCommandKind.ItemDown:
                OnSwipe(command.Key, command.Key2);
                break;
            case FightCommandKind.HeroClick when Roles.GetHeroByUid(command.Value) is { } hero:
                TryCastSkill(hero);
                break;
            case FightCommandKind.SelectMonster:
                MarkTarget(command.Value);
                break;
            case FightCommandKind.Resurgence:
                Revive();
                break;
            case FightCommandKind.KillAllHero:
                WithdrawHeroes();
                break;
            case FightCommandKind.AutoMode:
                currFightWay = (EmAutoFightWay)command.Value;
                break;
            case FightCommandKind.PauseCombo:
                OnComboPaused(command.Value != 0);
                break;
            case FightCommandKind.Resume:
                ResumePausedAction(gate: command.Value);
                break;
        }
    }

    private void MarkTarget(int monsterId)
    {
        Roles.pointFireId = monsterId;
        LogBehavior(EMBehavio.PointFire, $"{monsterId}");
        foreach (MonsterData monster in Roles.monsters) View?.UpdateRole(monster);
    }

    /// <summary>Continues with the next phase of the fight as soon as the board and the soldiers have come to rest.</summary>
    private void Update()
    {
        // In tap mode, the board stays unlocked during a combo, and the refill has to wait for the end of the combo.
        bool canRefill = _isRefillPending && _activeClears == 0 && gridType != EMGridType.Select;
        if (canRefill) StartRefill();

        bool isIdle = IsBoardIdle && HaveSoldiersFinished;
        switch (gridType)
        {
            case EMGridType.Select:
                LockIfComboHasEnded();
                if (View is not null && Clock.Now >= NextHintTime) ShowMoveHint();
                break;
            case EMGridType.Lock when isIdle && _hasCleared:
                StartMonstersTurn();
                break;
            case EMGridType.Roll when isIdle:
                RollBg(delay: 0.75f);
                break;
            case EMGridType.Over when isIdle:
                Account();
                break;
        }
    }

    private void ShowMoveHint()
    {
        NextHintTime = double.MaxValue;
        List<ItemCellData> hint = HintList.Count > 0
            ? Board.Items.FindAll(item => HintList.Contains(item.key))
            : FindPossibleMove();
        View?.HintOperatin([.. hint.Select(item => item.key)]);
    }

    /// <summary>
    /// Pauses the fight until the game lets it continue. Resuming is a command, so that the log contains the tick in which it
    /// happened.
    /// </summary>
    private void PauseAt(FightPoint point, Action resume)
    {
        int gate = ++_lastGate;
        _pausedActions[gate] = resume;

        // As soon as a wave has arrived, copyIndex is the number of the next one.
        bool isWaveOver = point is FightPoint.WaveEnd or FightPoint.HeroesDead or FightPoint.BeforeResult;
        int wave = isWaveOver ? copyIndex - 1 : copyIndex;
        _gates.PauseAt(point, wave, RequestResume);

        void RequestResume() => Post(new(FightCommandKind.Resume, Value: gate));
    }

    private void ResumePausedAction(int gate)
    {
        _pausedActions.Remove(gate, out Action? resume);
        resume?.Invoke();
    }

    private sealed class OpenGates : IFightGates;

    /// <summary>Used for replays. It never resumes a paused fight, because the recorded commands already do that.</summary>
    private sealed class LoggedGates : IFightGates
    {
        public void PauseAt(FightPoint point, int wave, Action resume) { }
    }
}
