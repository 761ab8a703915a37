using Common;
using UIPrefab;

namespace VelkGame;

/// <summary>
/// Controls a single fight: starts it, turns touches into commands, reports the result and leaves the fight. Derived classes
/// handle touches for their mode.
/// </summary>
public abstract class FightControllerBase(FightSetup target, FightModelBase model) : IFightGates
{
    private const string BattleAmbience = "ambience_battle", CityAmbience = "am_field";
    private const double CloudsOpenAfter = 0.1, MostSecondsForPictures = 1.5, SeenAfter = 0.3;

    /// <summary>Seconds to wait for the server to confirm the result before telling the player.</summary>
    private const double Patience = 5;

    private readonly Scope _scope = new();
    private IDisposable? _unanswered;
    private PopUpPanelParams? _wayOut;

    /// <summary>The view of the fight; null before it has started and after it has been left.</summary>
    public UI_FightView? View { get; private set; }

    public FightModelBase Model => model;

    /// <summary>Whether the fight is paused while the player answers a question.</summary>
    internal bool IsHeld { get; set; }

    internal FightConsole Console => field ??= new(this);

    private static SoundManager Sound => SoundManager.Instance;

    /// <summary>Limits the squares that can be touched during a tutorial step. Type 0 removes the limit.</summary>
    public abstract void SetFightLimit(int nType, string skey0 = "", string skey1 = "", IReadOnlyList<string>? list = null);

    /// <summary>Handles a tap on a square.</summary>
    internal abstract void ItemClick(string key);

    /// <summary>Returns the squares that a tap on a square would clear.</summary>
    internal virtual IEnumerable<string> TouchedWith(string key) => [key];

    /// <summary>Highlights these squares instead of a possible move.</summary>
    public void SetHintOperatin(IReadOnlyList<string> keys) => model.HintList = keys;

    /// <summary>Shows the buttons above the board: 0 for none, 1 for all except "leave" and "auto-battle", 2 for all.</summary>
    public void SetBgBtnVisivle(int type) => View?.SetBgBtnVisivle(type);

    /// <summary>Finds a control for the tutorial; see <see cref="UI_FightView.GetGuideUI"/>.</summary>
    public Node? GetUI(IReadOnlyList<string> words) => View?.GetGuideUI(words);

    /// <summary>Starts the fight on its screen. Has no effect if the fight has already started.</summary>
    internal void Show(Component screen)
    {
        if (View != null || _scope.Ended) return;
        View = _scope.Own(UI_FightView.CreateInstance());
        screen.Add(View);
        try
        {
            FightEnterData entry = MakeEntry();
            View.Init(this, entry);
            View.SetBgBtnVisivle(IsFirstFight ? 1 : target.Buttons);
            int seed = FightUtil.Session.Seed;
            model.Enter(entry, seed == 0 ? Random.Shared.Next() : seed, View, this);
            Sound.StopCityBgSound();
            Sound.PlayFightBgSound(entry.fightBgSound);
            Sound.PlayAmbienceSound(BattleAmbience);
            Debug.Log($"进入战斗:{target.Source}");
        }
        catch (Exception e)
        {
            // Clean up, so that the player can start other fights.
            Debug.LogError($"The fight at {target.DungeonId} {target.NodeId} can't begin: {e}");
            GameSceneMgr.CloudOut(null);
            ExitFight(false);
        }
    }

    /// <summary>Advances the fight by one frame, unless it's paused or the console is simulating others.</summary>
    internal void Update()
    {
        if (IsHeld) return;
        double seconds = App.Current.Clock.Delta;
        if (!Console.Advance(seconds)) model.Advance(seconds);
    }

    /// <summary>Handles a tap on a hero whose skill is ready.</summary>
    internal void HeroClick(HeroData hero)
    {
        if (model.currFightWay == EmAutoFightWay.None) model.HeroClick(hero);
    }

    /// <summary>Handles the end of the fight.</summary>
    internal void Ac_CopyOver(bool isSuccess)
    {
        model.SetFightWay(EmAutoFightWay.None);
        PlayerContext.UserBase.LastExp = PlayerContext.UserBase.Exp;
        Debug.Log($"战斗结束 发送通关类型:{target.Source}星数:{model.Stars} isSuccess:{isSuccess}");
        Report(new FightOutcome(isSuccess, model.Stars, model.isRunAway));
    }

    /// <summary>Reports the result to the server, and tells the player if there's no reply.</summary>
    internal void Report(FightOutcome outcome)
    {
        _unanswered?.Dispose();
        // Keep trying, because another message may be open now.
        _unanswered = App.Current.Every(Patience, () =>
        {
            if (!UIManager.Instance.IsUIShow(ComDef.PopUpPanel)) OfferWayOut();
        }, _scope, unscaled: true);
        target.Report(outcome);
    }

    /// <summary>Handles the server's confirmation of a result.</summary>
    /// <returns>
    /// False if the player left that fight without waiting for a reply, and another one is running or about to start.
    /// </returns>
    public bool CopyOver(bool isSuccess)
    {
        if (FightUtil.Session.isInFight ? _unanswered == null : GameSceneMgr.AreCloudsClosed) return false;
        _unanswered?.Dispose();
        _unanswered = null;
        // A late reply still counts.
        if (_wayOut != null) PopUpUtil.ClosePopUp(_wayOut);
        _wayOut = null;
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
        if (wasInFight && !bStayFight) target.ReturnToOrigin();
    }

    void IFightGates.PauseAt(FightPoint point, int wave, Action resume)
    {
        bool isWon = point == FightPoint.WaveEnd && wave == model.enterData!.maxCopyIndex;
        if (isWon || point == FightPoint.HeroesDead) View?.Celebrate(isWon);
        GuideTriggerType moment = point switch
        {
            FightPoint.AfterLoad => GuideTriggerType.PveAfterLoad,
            FightPoint.WaveStart => GuideTriggerType.PveWaveStart,
            FightPoint.WaveEnd => GuideTriggerType.PveWaveEnd,
            FightPoint.HeroesDead => GuideTriggerType.PveHerosDie,
            FightPoint.BeforeResult => GuideTriggerType.AccountPre,
            _ => GuideTriggerType.None,
        };
        if (moment != GuideTriggerType.None) Tell(moment, wave, resume);
        else if (point == FightPoint.Scene) App.Current.Routines.Start(Uncover(resume), _scope);
        else resume();
    }

    /// <summary>Runs the tutorial step for a moment in the fight, if there is one.</summary>
    internal void Tell(GuideTriggerType moment, int wave, Action? next = null) =>
        GuideManager.Instance.EnterEventPoint(moment, model.enterData!.mapid, wave, next);

    private bool IsFirstFight => target is { DungeonId: 201010001, NodeId: 1, Source: EMFightSource.WorldMap };

    private FightEnterData MakeEntry()
    {
        FormationData team = target.Team ?? PlayerContext.Instance.formationModel.GetDefaultFormationData();
        return FightEntry.Create(
            ConfigDataMgr.Instance, target.Node, target.Heroes ?? FightUtil.CreateHeroes(team, target.EntryBuffs), team.power,
            FightUtil.serverDifficulty, target.Enemies, target.MaxBout);
    }

    /// <summary>Opens the clouds as soon as the scene behind them has been drawn, or after a timeout.</summary>
    private static System.Collections.IEnumerator Uncover(Action ready)
    {
        double limit = App.Current.Clock.UnscaledTime + MostSecondsForPictures;
        // New controls only request their pictures when they're drawn for the first time.
        do yield return new WaitForEndOfFrame();
        while (Pictures.IsDrawing && App.Current.Clock.UnscaledTime < limit);
        yield return new WaitForSeconds(CloudsOpenAfter, Unscaled: true);
        GameSceneMgr.CloudOut(null);
        yield return new WaitForSeconds(SeenAfter, Unscaled: true);
        ready();
    }

    private void OfferWayOut()
    {
        LocalizationManager texts = LocalizationManager.Instance;
        string what = texts.Format(Texts.ErrorTipsDescription10001, Patience);
        string details = $" ID:{PlayerContext.UserBase.UserID} Time:{EngineUtil.GetServerTime() - Patience}";
        UIManager.Instance.CloseUI(ComDef.ReConnectUI);
        PopUpUtil.OpenPopUp(_wayOut = new PopUpPanelParams
        {
            Title = Texts.NoticeOfResult, Msg = what + details, StyleType = MessageBoxStyleType.OK, OkTitle = Texts.Ok,
            OkAction = Leave, CloseAction = Leave,
        });

        void Leave() => ExitFight(false);
    }
}
