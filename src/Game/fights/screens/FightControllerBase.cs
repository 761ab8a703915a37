using Common;
using UIPrefab;

namespace VelkGame;

/// <summary>
/// Controls a single fight: starts it, turns touches into commands, reports the result and leaves the fight. Derived classes
/// handle touches for their mode.
/// </summary>
public abstract class FightControllerBase(FightSetup setup, FightModelBase model) : IFightGates
{
    private const string BattleAmbience = "ambience_battle", CityAmbience = "am_field";
    private const double CloudDelay = 0.1, PictureTimeout = 1.5, StartDelay = 0.3;

    /// <summary>Seconds to wait for the server to confirm the result before telling the player that there's no reply.</summary>
    private const double ReplyTimeout = 5;

    private readonly Scope _scope = new();
    private IDisposable? _replyTimer;
    private PopUpPanelParams? _timeoutMessage;

    /// <summary>The view of the fight; null before it has started and after it has been left.</summary>
    public UI_FightView? View { get; private set; }

    public FightModelBase Model => model;

    /// <summary>Whether the fight is paused while the player answers a question.</summary>
    internal bool IsPaused { get; set; }

    internal FightConsole Console => field ??= new(this);

    private static SoundManager Sound => SoundManager.Instance;

    /// <summary>Limits the squares that can be touched during a tutorial step.</summary>
    /// <param name="nType">
    /// 0 for no limit, 1 for a single tap (only in slide mode), 2 for a single swap, 3 for taps on the squares of the list (only
    /// in tap mode). Other types have no effect.
    /// </param>
    public abstract void SetFightLimit(int nType, string skey0 = "", string skey1 = "", IReadOnlyList<string>? list = null);

    /// <summary>Handles a tap on a square.</summary>
    internal abstract void ItemClick(string key);

    /// <summary>Returns the squares that a tap on a square would clear.</summary>
    internal virtual IEnumerable<string> GetAffectedCells(string key) => [key];

    /// <summary>Highlights the given squares instead of a possible move.</summary>
    public void SetHintOperatin(IReadOnlyList<string> keys) => model.HintList = keys;

    /// <summary>Shows the buttons above the board: 0 for none, 1 for all except "leave" and "auto-battle", 2 for all.</summary>
    public void SetBgBtnVisivle(int type) => View?.SetBgBtnVisivle(type);

    /// <summary>Finds a control for the tutorial; see <see cref="UI_FightView.GetGuideUI"/>.</summary>
    public Node? GetUI(IReadOnlyList<string> address) => View?.GetGuideUI(address);

    /// <summary>Starts the fight on its screen. Has no effect if the fight has already started.</summary>
    internal void Show(Component screen)
    {
        if (View != null || _scope.Ended) return;

        View = _scope.Own(UI_FightView.CreateInstance());
        screen.Add(View);
        try
        {
            FightEnterData enterData = CreateEnterData();
            View.Init(this, enterData);
            // In the very first fight, the player can't leave or use auto-battle.
            int buttons = IsFirstFight ? 1 : setup.Buttons;
            View.SetBgBtnVisivle(buttons);

            int fixedSeed = FightUtil.Session.Seed;
            int seed = fixedSeed != 0 ? fixedSeed : Random.Shared.Next();
            model.Enter(enterData, seed, View, this);

            Sound.StopCityBgSound();
            Sound.PlayFightBgSound(enterData.fightBgSound);
            Sound.PlayAmbienceSound(BattleAmbience);
            Debug.Log($"进入战斗:{setup.Source}");
        }
        catch (Exception e)
        {
            // Clean up, so that the player can start other fights.
            Debug.LogError($"The fight at {setup.DungeonId} {setup.NodeId} can't begin: {e}");
            GameSceneMgr.CloudOut(null);
            ExitFight(bStayFight: false);
        }
    }

    /// <summary>Advances the fight by one frame, unless it's paused or the console is simulating other fights.</summary>
    internal void Update()
    {
        if (IsPaused) return;

        double seconds = App.Current.Clock.Delta;
        bool isSimulating = Console.TryAdvanceSimulation(seconds);
        if (!isSimulating) model.Advance(seconds);
    }

    /// <summary>Handles a tap on a hero whose skill is ready.</summary>
    internal void HeroClick(HeroData hero)
    {
        if (model.currFightWay == EmAutoFightWay.None) model.HeroClick(hero);
    }

    /// <summary>Handles the end of the fight.</summary>
    internal void Ac_CopyOver(bool isSuccess)
    {
        model.SetAutoBattleMode(EmAutoFightWay.None);
        PlayerContext.UserBase.LastExp = PlayerContext.UserBase.Exp;
        Debug.Log($"战斗结束 发送通关类型:{setup.Source}星数:{model.Stars} isSuccess:{isSuccess}");
        Report(new FightOutcome(isSuccess, model.Stars, model.isRunAway));
    }

    /// <summary>Reports the result to the server, and tells the player if there's no reply.</summary>
    internal void Report(FightOutcome outcome)
    {
        _replyTimer?.Dispose();
        _replyTimer = App.Current.Every(ReplyTimeout, OnTimeout, _scope, unscaled: true);
        setup.Report(outcome);

        void OnTimeout()
        {
            // If another message is open now, try again after the next interval.
            bool isMessageOpen = UIManager.Instance.IsUIShow(ComDef.PopUpPanel);
            if (!isMessageOpen) ShowTimeoutMessage();
        }
    }

    /// <summary>Handles the server's confirmation of a result.</summary>
    /// <returns>
    /// False if the player left that fight without waiting for a reply, and another one is running or about to start.
    /// </returns>
    public bool CopyOver(bool isSuccess)
    {
        FightSession session = FightUtil.Session;
        bool isWaitingForReply = _replyTimer != null;
        bool isInOtherFight = session.isInFight && !isWaitingForReply;
        bool isStartingOtherFight = !session.isInFight && GameSceneMgr.AreCloudsClosed;
        if (isInOtherFight || isStartingOtherFight) return false;

        _replyTimer?.Dispose();
        _replyTimer = null;
        // If the reply was late, the message about the timeout may still be open.
        if (_timeoutMessage != null) PopUpUtil.ClosePopUp(_timeoutMessage);
        _timeoutMessage = null;
        return true;
    }

    /// <summary>Leaves the fight.</summary>
    /// <param name="bStayFight">Whether another fight follows immediately. If so, the city's music doesn't start.</param>
    public void ExitFight(bool bStayFight)
    {
        Sound.StopFightBgSound();
        Sound.StopAmbienceBgSound();
        if (!bStayFight)
        {
            Sound.PlayCityBgSound();
            Sound.PlayAmbienceSound(CityAmbience);
        }

        bool wasInFight = !_scope.Ended;
        _scope.Dispose();
        View = null;
        FightUtil.Session.End();
        UIManager.Instance.CloseUI(ComDef.FightUITask);
        if (wasInFight && !bStayFight) setup.ReturnToOrigin();
    }

    void IFightGates.PauseAt(FightPoint point, int wave, Action resume)
    {
        bool isWon = point == FightPoint.WaveEnd && wave == model.enterData!.maxCopyIndex;
        bool isLost = point == FightPoint.HeroesDead;
        if (isWon || isLost) View?.CelebrateWinners(isSuccess: isWon);

        if (point == FightPoint.Scene)
        {
            App.Current.Routines.Start(OpenClouds(onOpened: resume), _scope);
            return;
        }

        GuideTriggerType moment = GetTutorialTrigger(point);
        if (moment == GuideTriggerType.None) resume();
        else TriggerTutorial(moment, wave, onFinished: resume);
    }

    /// <summary>Returns the kind of tutorial step that can start at a point in the fight.</summary>
    private static GuideTriggerType GetTutorialTrigger(FightPoint point) => point switch
    {
        FightPoint.AfterLoad => GuideTriggerType.PveAfterLoad,
        FightPoint.WaveStart => GuideTriggerType.PveWaveStart,
        FightPoint.WaveEnd => GuideTriggerType.PveWaveEnd,
        FightPoint.HeroesDead => GuideTriggerType.PveHerosDie,
        FightPoint.BeforeResult => GuideTriggerType.AccountPre,
        _ => GuideTriggerType.None,
    };

    /// <summary>Runs the tutorial step for a moment in the fight, if there is one.</summary>
    internal void TriggerTutorial(GuideTriggerType moment, int wave, Action? onFinished = null) =>
        GuideManager.Instance.EnterEventPoint(moment, model.enterData!.mapid, wave, onFinished);

    private bool IsFirstFight => setup is { DungeonId: 201010001, NodeId: 1, Source: EMFightSource.WorldMap };

    private FightEnterData CreateEnterData()
    {
        FormationData team = setup.Team ?? PlayerContext.Instance.formationModel.GetDefaultFormationData();
        IReadOnlyList<FighterData> heroes = setup.Heroes ?? FightUtil.CreateHeroes(team, setup.EntryBuffs);
        return FightEntry.Create(
            ConfigDataMgr.Instance, setup.Node, heroes, team.power, FightUtil.serverDifficulty, setup.Enemies, setup.MaxBout);
    }

    /// <summary>Opens the clouds as soon as the scene behind them has been drawn, or after a timeout.</summary>
    private static System.Collections.IEnumerator OpenClouds(Action onOpened)
    {
        double timeout = App.Current.Clock.UnscaledTime + PictureTimeout;
        do
        {
            // New controls only request their pictures when they're drawn for the first time.
            yield return new WaitForEndOfFrame();
        }
        while (Pictures.IsDrawing && App.Current.Clock.UnscaledTime < timeout);

        yield return new WaitForSeconds(CloudDelay, Unscaled: true);
        GameSceneMgr.CloudOut(null);
        yield return new WaitForSeconds(StartDelay, Unscaled: true);
        onOpened();
    }

    private void ShowTimeoutMessage()
    {
        string message = LocalizationManager.Instance.Format(Texts.ErrorTipsDescription10001, ReplyTimeout);
        string details = $" ID:{PlayerContext.UserBase.UserID} Time:{EngineUtil.GetServerTime() - ReplyTimeout}";
        _timeoutMessage = new PopUpPanelParams
        {
            Title = Texts.NoticeOfResult,
            Msg = message + details,
            StyleType = MessageBoxStyleType.OK,
            OkTitle = Texts.Ok,
            OkAction = Leave,
            CloseAction = Leave,
        };
        UIManager.Instance.CloseUI(ComDef.ReConnectUI);
        PopUpUtil.OpenPopUp(_timeoutMessage);

        void Leave() => ExitFight(bStayFight: false);
    }
}
