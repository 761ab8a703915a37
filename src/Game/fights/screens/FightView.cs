using System.Numerics;
using VelkGame;

namespace UIPrefab;

/// <summary>
/// Shows a fight. It displays what the model reports and never changes it; touches go to the controller. Each fight has its own
/// view.
/// </summary>
public partial class UI_FightView : IFightView
{
    private const double HeroesArrive = 0.8, BetweenCheers = 0.08;
    private const float LastBlowSpeed = 0.35f, Horizon = 0.24f;
    private const double LastBlowSeconds = 0.7;
    private const float HeroWidth = 144, BossWeight = 14;
    private const float BelowScreen = 429, BoardBelow = 787;
    private const float StepHeight = 10, Steps = 4;
    private const double BetweenDeaths = 0.2;

    /// <summary>Time that a boss takes to drop onto the field, in seconds.</summary>
    internal const float BossLands = 0.35f;

    private readonly Dictionary<Role, IFighterView> _fighters = [];
    private FightControllerBase _fight = null!;
    private FightEnterData _entry = null!;
    private double _lastDeath = double.NegativeInfinity;

    /// <summary>Whether the board is dimmed and ignores taps, because the monsters are attacking.</summary>
    internal bool IsMasked { get; private set; }

    /// <summary>Converts a position on the board to the center of that square in the layers above the board.</summary>
    internal static Vector2 Middle(Vector2 place) =>
        new(place.X + FightUtil.gridCellSize / 2f, (FightUtil.mapRow - 0.5f) * FightUtil.gridCellSize - place.Y);

    internal void Init(FightControllerBase fight, FightEnterData entry)
    {
        _fight = fight;
        _entry = entry;
        m_bgScene.Icon = entry.SceneDistantView;
        m_FightScene.Icon = entry.SceneCloseShot;
        m_board.Icon = entry.SceneCloseShot.Replace("-close", "-board");
        Effect.Show(m_field, entry.SceneTransition, m_field.Width / 2, m_field.Height / 2);
        m_FightScene.Clicked.Set(() => fight.Model.SelectMonster(null));
        m_fightProgress.Visible = false;
        ShowBout(0, entry.maxBout);
        InitBoard();
        InitButtons();
    }

    void IFightView.InitHero(IReadOnlyList<HeroData> heroes)
    {
        for (int i = 0; i < heroes.Count; i++)
        {
            var item = UI_HeroItem.CreateInstance();
            // A team of fewer than five heroes is centered.
            item.X = HeroWidth * (i + (FormationData.Positions - heroes.Count) / 2f);
            m_heroPanel.Add(item);
            item.SetData(heroes[i], this);
            _fighters[heroes[i]] = item;
        }
        // Heroes and items wait below the screen until the scene is visible.
        m_heroPanel.OffsetY = BelowScreen;
        m_itemPanel.OffsetY = BoardBelow;
    }

    void IFightView.RollHeroShow()
    {
        Tween.To(BelowScreen, 0, HeroesArrive, y => m_heroPanel.OffsetY = y).OwnedBy(Scope);
        Tween.To(BoardBelow, 0, HeroesArrive, y => m_itemPanel.OffsetY = y).OwnedBy(Scope);
    }

    void IFightView.InitMonster(IReadOnlyList<MonsterData> monsters)
    {
        ShowBout(_fight.Model.currBout, _entry.maxBout);
        // Monsters in the back row are drawn first.
        foreach (MonsterData monster in monsters.Where(monster => !monster.isDie).OrderByDescending(monster => monster.row))
        {
            var item = UI_MonsterItem.CreateInstance();
            m_monsterPanel.Add(item);
            item.SetData(monster, this);
            _fighters[monster] = item;
            if (item.IsHuge) After(BossLands, () => Shake(BossWeight));
        }
        _fight.Tell(GuideTriggerType.PveWaveStarted, _fight.Model.copyIndex - 1);
    }

    void IFightView.UpdateRole(Role role) => ViewOf(role)?.UpdateData();

    void IFightView.Recover(Role role) => (ViewOf(role) as UI_MonsterItem)?.StandUp();

    void IFightView.Resurgence()
    {
        SetMask(false);
        HideTips();
        foreach (UI_MonsterItem monster in _fighters.Values.OfType<UI_MonsterItem>()) monster.ResumeAnimation();
    }

    void IFightView.UpdateBout(int currBout, int maxBout)
    {
        ShowBout(currBout, maxBout);
        // Without an explanation, it would look as if the last attack had killed the heroes.
        if (_fight.Model.isRunAway && currBout >= maxBout) Explain(Texts.FightNoMoves);
    }

    void IFightView.MonsterAtkAllOver()
    {
        SetMask(false);
        _combo = 1;
    }

    void IFightView.FightEvent(EmFightEvent what) => EventManager.BrocastT(what);

    void IFightView.CopyOver(bool isSuccess) => _fight.Ac_CopyOver(isSuccess);

    /// <summary>Shows the way to the next wave: the scene is scaled up as if the heroes were walking forward.</summary>
    void IFightView.RollBgShow(float rollSeconds, float delaySeconds) => App.Current.After(delaySeconds, () =>
    {
        foreach (UI_MonsterItem monster in _fighters.Values.OfType<UI_MonsterItem>().ToArray())
        {
            _fighters.Remove(monster.Monster);
            monster.Dispose();
        }
        int wave = _fight.Model.copyIndex, waves = _entry.maxCopyIndex;
        if (waves > 1)
        {
            m_fightWave.Show(Math.Max(rollSeconds, 1), wave, waves);
            m_fightProgress.Show(wave, waves);
        }
        if (rollSeconds <= 0)
        {
            SoundManager.Instance.Play2DSound("SceneChange");
            return;
        }
        SoundManager.Instance.Play2DSound("sc_progress_beginning");
        WalkOn(rollSeconds, hop: wave > 1);
    }, Scope);

    /// <summary>Plays the victory animations of the winners.</summary>
    internal void Celebrate(bool isSuccess)
    {
        HideTips();
        if (FightUtil.Session.currFightSource == EMFightSource.Arena)
            SoundManager.Instance.Play2DSound(isSuccess ? "sc_crowd_cheer2" : "sc_crowd_groan");
        if (!_fight.Model.isRunAway) ShowLastBlow();
        int cheering = 0;
        foreach (IFighterView fighter in _fighters.Values)
            if (!fighter.Fighter.isDie && fighter is UI_HeroItem == isSuccess) After(BetweenCheers * cheering++, fighter.Cheer);
    }

    /// <summary>
    /// Finds a control that the tutorial points at: by name, an item on the board by its icon, a hero by ID or position, or a
    /// part of a monster.
    /// </summary>
    public Node? GetGuideUI(IReadOnlyList<string> ss) => ss switch
    {
        ["ByName", var name, ..] => FindDeep(name),
        ["HeroId", var id, ..] => m_heroPanel.Child(id),
        ["HeroIdx", var text, ..] => int.TryParse(text, out int place) ? m_heroPanel.Children.ElementAtOrDefault(place) : null,
        ["Stone", var icon, ..] => _cells.Values.FirstOrDefault(cell => icon == cell.Item.Icon || icon == cell.Item.CoverIcon),
        ["MonsterIdx", var text, var part, ..] when int.TryParse(text, out int place) =>
            m_monsterPanel.Children.ElementAtOrDefault(place)?.FindDeep(part),
        ["Monster", var key, var part, ..] => m_monsterPanel.Child(key)?.FindDeep(part),
        _ => null,
    };

    private IFighterView? ViewOf(Role? role) => role == null ? null : _fighters.GetValueOrDefault(role);

    internal void HeroClick(HeroData hero) => _fight.HeroClick(hero);

    internal void SelectMonster(MonsterData monster) => _fight.Model.SelectMonster(monster);

    /// <summary>Plays the sound of a dying hero, but only once if several die together.</summary>
    internal void PlayHeroDieSound()
    {
        double now = App.Current.Clock.FrameTime;
        if (now - _lastDeath < BetweenDeaths) return;
        _lastDeath = now;
        SoundManager.Instance.Play2DSound("sc_hero_death");
    }

    /// <summary>Slows the game down for a moment.</summary>
    private void ShowLastBlow()
    {
        Clock clock = App.Current.Clock;
        double speed = clock.TimeScale;
        IDisposable goOn = Scope.OnEnd(() => clock.TimeScale = speed);
        clock.TimeScale = speed * LastBlowSpeed;
        App.Current.After(LastBlowSeconds, () =>
        {
            Scope.Release(goOn);
            goOn.Dispose();
        }, Scope, unscaled: true);
    }

    private void ShowBout(int bout, int most) =>
        m_residueBoutText.Text = $"[color=#56B642FF]{Math.Max(0, most - bout)}[/color]/{most}";

    private void SetMask(bool isOn)
    {
        if (IsMasked == isOn) return;
        IsMasked = isOn;
        m_skillMask1.FadeTo(isOn ? 1 : 0, 0.15);
    }

    /// <param name="hop">Whether the heroes move up and down with their steps. They don't while they're still arriving.</param>
    private void WalkOn(float seconds, bool hop)
    {
        var ahead = new Image { Picture = m_FightScene.Picture, Touchable = false };
        ahead.SetSize(m_FightScene.Width, m_FightScene.Height);
        m_field.AddAt(ahead, m_field.IndexOf(m_FightScene));
        m_FightScene.SetPivot(0.5f, Horizon);
        m_bgScene.SetPivot(0.5f, Horizon);
        Tween.Run(seconds, part =>
        {
            float near = 1 + part, far = 1 + 0.05f * MathF.Sin(part * MathF.PI);
            m_FightScene.SetScale(near, near);
            m_FightScene.Alpha = 1 - part;
            m_bgScene.SetScale(far, far);
            if (hop) m_heroPanel.OffsetY = -StepHeight * MathF.Abs(MathF.Sin(part * Steps * MathF.PI));
        }).Ease(Ease.InOutSine).OnComplete(() =>
        {
            ahead.Dispose();
            m_FightScene.SetScale(1, 1);
            m_FightScene.Alpha = 1;
            SoundManager.Instance.Play2DSound("sc_progress_end");
        }).OwnedBy(Scope);
    }
}
