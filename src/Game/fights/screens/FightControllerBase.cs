using Common;
using UIPrefab;

namespace VelkGame;

/// <summary>
/// Leads the player through one fight: opens it, hands his touches to its rules, reports the result and takes him back. What is
/// made of a touch depends on the mode.
/// </summary>
public abstract class FightControllerBase(FightSetup target, FightModelBase model) : IFightGates
{
    private const string BattleAmbience = "ambience_battle", CityAmbience = "am_field";
    private const double CloudsOpenAfter = 0.1, MostSecondsForPictures = 1.5, SeenAfter = 0.3;

    /// <summary>Seconds until the player hears that the server doesn't answer.</summary>
    private const double Patience = 5;

    private readonly Scope _scope = new();
    private IDisposable? _unanswered;
    private PopUpPanelParams? _wayOut;

    /// <summary>What shows the fight; null before it is shown and after it was left.</summary>
    public UI_FightView? View { get; private set; }

    public FightModelBase Model => model;

    /// <summary>The player is being asked something: no blow falls meanwhile.</summary>
    internal bool IsHeld { get; set; }

    internal FightConsole Console => field ??= new(this);

    private static SoundManager Sound => SoundManager.Instance;

    /// <summary>Limits what may be touched, for the tutorial; 0 lifts the limit.</summary>
    public abstract void SetFightLimit(int nType, string skey0 = "", string skey1 = "", IReadOnlyList<string>? list = null);

    /// <summary>A square was tapped.</summary>
    internal abstract void ItemClick(string key);

    /// <summary>The squares that a touch of one means.</summary>
    internal virtual IEnumerable<string> TouchedWith(string key) => [key];

    /// <summary>The squares that are hinted in place of a move.</summary>
    public void SetHintOperatin(IReadOnlyList<string> keys) => model.HintList = keys;

    /// <summary>Chooses the buttons: 0 none, 1 without those for leaving and for the automatic fight, 2 all.</summary>
    public void SetBgBtnVisivle(int type) => View?.SetBgBtnVisivle(type);

    /// <summary>Something that the tutorial points at; see <see cref="UI_FightView.GetGuideUI"/>.</summary>
    public Node? GetUI(IReadOnlyList<string> words) => View?.GetGuideUI(words);

    /// <summary>Begins the fight in its screen. One that has begun stays as it is.</summary>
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
            // A fight that can't begin must not keep the player from all others.
            Debug.LogError($"The fight at {target.DungeonId} {target.NodeId} can't begin: {e}");
            GameSceneMgr.CloudOut(null);
            ExitFight(false);
        }
    }

    /// <summary>Lets the fight go on by a frame, unless others take its time.</summary>
    internal void Update()
    {
        if (IsHeld) return;
        double seconds = App.Current.Clock.Delta;
        if (!Console.Advance(seconds)) model.Advance(seconds);
    }

    /// <summary>A hero was tapped whose skill is ready.</summary>
    internal void HeroClick(HeroData hero)
    {
        if (model.currFightWay == EmAutoFightWay.None) model.HeroClick(hero);
    }

    /// <summary>The fight is decided.</summary>
    internal void Ac_CopyOver(bool isSuccess)
    {
        model.SetFightWay(EmAutoFightWay.None);
        PlayerContext.UserBase.LastExp = PlayerContext.UserBase.Exp;
        Debug.Log($"战斗结束 发送通关类型:{target.Source}星数:{model.Stars} isSuccess:{isSuccess}");
        Report(new FightOutcome(isSuccess, model.Stars, model.isRunAway));
    }

    /// <summary>Tells the server how the fight ended, and the player if it doesn't answer.</summary>
    internal void Report(FightOutcome outcome)
    {
        _unanswered?.Dispose();
        // Another message may take its place, and go.
        _unanswered = App.Current.Every(Patience, () =>
        {
            if (!UIManager.Instance.IsUIShow(ComDef.PopUpPanel)) OfferWayOut();
        }, _scope, unscaled: true);
        target.Report(outcome);
    }

    /// <summary>The server has confirmed how a fight ended.</summary>
    /// <returns>
    /// False while this one goes on, or begins: the player left the other without an answer, and shall not be disturbed.
    /// </returns>
    public bool CopyOver(bool isSuccess)
    {
        if (FightUtil.Session.isInFight ? _unanswered == null : GameSceneMgr.AreCloudsClosed) return false;
        _unanswered?.Dispose();
        _unanswered = null;
        // An answer that comes late still counts.
        if (_wayOut != null) PopUpUtil.ClosePopUp(_wayOut);
        _wayOut = null;
        return true;
    }

    /// <summary>Leaves the fight.</summary>
    /// <param name="bStayFight">The next one follows at once, so the city stays silent.</param>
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

    /// <summary>Offers a moment of the fight to the tutorial.</summary>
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

    /// <summary>Opens the clouds once the scene behind them is drawn, or after a while whatever is missing.</summary>
    private static System.Collections.IEnumerator Uncover(Action ready)
    {
        double limit = App.Current.Clock.UnscaledTime + MostSecondsForPictures;
        // What has just appeared asks for its pictures when it is drawn for the first time.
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
