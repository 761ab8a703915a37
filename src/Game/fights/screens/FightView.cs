using System.Numerics;
using VelkGame;

namespace UIPrefab;

/// <summary>
/// Shows a fight. It displays what the model reports and never changes it; touches go to the controller. Each fight has its own
/// view.
/// </summary>
public partial class UI_FightView : IFightView
{
    private const double ArrivalSeconds = 0.8, CheerInterval = 0.08;
    private const float SlowMotionSpeed = 0.35f, HorizonY = 0.24f;
    private const double SlowMotionSeconds = 0.7;
    private const float HeroWidth = 144, BossShake = 14;
    private const float HeroesStartY = 429, ItemsStartY = 787;
    private const float StepHeight = 10, StepCount = 4;
    private const double MinDeathSoundInterval = 0.2;

    /// <summary>Time that a boss takes to drop onto the field, in seconds.</summary>
    internal const float BossDropSeconds = 0.35f;

    private readonly Dictionary<Role, IFighterView> _fighters = [];
    private FightControllerBase _controller = null!;
    private FightEnterData _enterData = null!;
    private double _lastDeathSound = double.NegativeInfinity;

    /// <summary>Whether the board is dimmed and ignores taps, because the monsters are attacking.</summary>
    internal bool IsMasked { get; private set; }

    /// <summary>Converts a position on the board to the center of that square in the layers above the board.</summary>
    internal static Vector2 GetSquareCenter(Vector2 position) =>
        new(position.X + FightUtil.gridCellSize / 2f, (FightUtil.mapRow - 0.5f) * FightUtil.gridCellSize - position.Y);

    internal void Init(FightControllerBase controller, FightEnterData enterData)
    {
        _controller = controller;
        _enterData = enterData;
        m_bgScene.Icon = enterData.SceneDistantView;
        m_FightScene.Icon = enterData.SceneCloseShot;
        m_board.Icon = enterData.SceneCloseShot.Replace("-close", "-board");
        Effect.Show(m_field, enterData.SceneTransition, m_field.Width / 2, m_field.Height / 2);
        // A tap on the background removes the target mark from the selected monster.
        m_FightScene.Clicked.Set(() => controller.Model.SelectMonster(null));
        m_fightProgress.Visible = false;
        ShowRoundsLeft(round: 0, enterData.maxBout);
        InitBoardInput();
        InitButtons();
    }

    void IFightView.InitHero(IReadOnlyList<HeroData> heroes)
    {
        for (int i = 0; i < heroes.Count; i++)
        {
            var item = UI_HeroItem.CreateInstance();
            // A team of fewer than five heroes is centered.
            item.X = HeroWidth * (i + (FormationData.SlotCount - heroes.Count) / 2f);
            m_heroPanel.Add(item);
            item.SetData(heroes[i], this);
            _fighters[heroes[i]] = item;
        }
        // Heroes and items wait below the screen until the scene is visible.
        m_heroPanel.OffsetY = HeroesStartY;
        m_itemPanel.OffsetY = ItemsStartY;
    }

    void IFightView.RollHeroShow()
    {
        Tween.To(HeroesStartY, 0, ArrivalSeconds, y => m_heroPanel.OffsetY = y).OwnedBy(Scope);
        Tween.To(ItemsStartY, 0, ArrivalSeconds, y => m_itemPanel.OffsetY = y).OwnedBy(Scope);
    }

    void IFightView.InitMonster(IReadOnlyList<MonsterData> monsters)
    {
        ShowRoundsLeft(_controller.Model.currBout, _enterData.maxBout);

        // Monsters in the back row are drawn first.
        IEnumerable<MonsterData> backToFront =
            monsters.Where(monster => !monster.isDie).OrderByDescending(monster => monster.row);
        foreach (MonsterData monster in backToFront)
        {
            var item = UI_MonsterItem.CreateInstance();
            m_monsterPanel.Add(item);
            item.SetData(monster, this);
            _fighters[monster] = item;
            if (item.IsHuge) After(BossDropSeconds, () => Shake(BossShake));
        }

        int currentWave = _controller.Model.copyIndex - 1;
        _controller.TriggerTutorial(GuideTriggerType.PveWaveStarted, currentWave);
    }

    void IFightView.UpdateRole(Role role) => FindFighterView(role)?.UpdateData();

    void IFightView.Recover(Role role) => (FindFighterView(role) as UI_MonsterItem)?.Revive();

    void IFightView.Resurgence()
    {
        SetMask(false);
        HideTooltips();
        foreach (UI_MonsterItem monster in _fighters.Values.OfType<UI_MonsterItem>()) monster.ResumeAnimation();
    }

    void IFightView.UpdateRoundCounter(int currBout, int maxBout)
    {
        ShowRoundsLeft(currBout, maxBout);
        // Without an explanation, it would look as if the last attack had killed the heroes.
        if (_controller.Model.isRunAway && currBout >= maxBout) ShowHint(Texts.FightNoMoves);
    }

    void IFightView.MonsterAtkAllOver()
    {
        SetMask(false);
        _combo = 1;
    }

    void IFightView.ReportFightEvent(EmFightEvent fightEvent) => EventManager.BrocastT(fightEvent);

    void IFightView.CopyOver(bool isSuccess) => _controller.Ac_CopyOver(isSuccess);

    void IFightView.RollBgShow(float rollSeconds, float delaySeconds) =>
        After(delaySeconds, () => ShowWalkToNextWave(rollSeconds));

    /// <summary>Plays the victory animations of the winners.</summary>
    internal void CelebrateWinners(bool isSuccess)
    {
        HideTooltips();
        if (FightUtil.Session.currFightSource == EMFightSource.Arena)
            SoundManager.Instance.Play2DSound(isSuccess ? "sc_crowd_cheer2" : "sc_crowd_groan");
        if (!_controller.Model.isRunAway) PlaySlowMotion();

        int count = 0;
        foreach (IFighterView fighter in _fighters.Values)
        {
            bool isHero = fighter is UI_HeroItem;
            bool isWinner = isHero == isSuccess;
            if (!isWinner || fighter.Fighter.isDie) continue;

            After(CheerInterval * count, fighter.PlayVictoryAnimation);
            count++;
        }
    }

    /// <summary>
    /// Finds what the tutorial points at: a control by its name, a board item by its icon, a hero by ID or position, or a part of
    /// a monster.
    /// </summary>
    public Node? GetGuideUI(IReadOnlyList<string> address)
    {
        if (address.Count < 2) return null;

        string target = address[1];
        string? monsterPart = address.Count > 2 ? address[2] : null;
        return address[0] switch
        {
            "ByName" => FindDeep(target),
            "HeroId" => m_heroPanel.Child(target),
            "HeroIdx" => FindChildByIndex(m_heroPanel, target),
            "Stone" => _cells.Values.FirstOrDefault(cell => target == cell.Item.Icon || target == cell.Item.CoverIcon),
            "MonsterIdx" when monsterPart != null => FindChildByIndex(m_monsterPanel, target)?.FindDeep(monsterPart),
            "Monster" when monsterPart != null => m_monsterPanel.Child(target)?.FindDeep(monsterPart),
            _ => null,
        };
    }

    private static Node? FindChildByIndex(Node panel, string index) =>
        int.TryParse(index, out int number) ? panel.Children.ElementAtOrDefault(number) : null;

    private IFighterView? FindFighterView(Role? role) => role == null ? null : _fighters.GetValueOrDefault(role);

    internal void HeroClick(HeroData hero) => _controller.HeroClick(hero);

    internal void SelectMonster(MonsterData monster) => _controller.Model.SelectMonster(monster);

    /// <summary>Plays the sound of a dying hero, but only once if several die together.</summary>
    internal void PlayHeroDieSound()
    {
        double now = App.Current.Clock.FrameTime;
        if (now - _lastDeathSound < MinDeathSoundInterval) return;

        _lastDeathSound = now;
        SoundManager.Instance.Play2DSound("sc_hero_death");
    }

    /// <summary>Slows the game down for a moment.</summary>
    private void PlaySlowMotion()
    {
        Clock clock = App.Current.Clock;
        double speed = clock.TimeScale;
        clock.TimeScale = speed * SlowMotionSpeed;

        // Restore the speed even if the fight ends early.
        IDisposable restoreSpeed = Scope.OnEnd(() => clock.TimeScale = speed);
        App.Current.After(SlowMotionSeconds, EndSlowMotion, Scope, unscaled: true);

        void EndSlowMotion()
        {
            Scope.Release(restoreSpeed);
            restoreSpeed.Dispose();
        }
    }

    private void ShowRoundsLeft(int round, int maxRounds) =>
        m_residueBoutText.Text = $"[color=#56B642FF]{Math.Max(0, maxRounds - round)}[/color]/{maxRounds}";

    private void SetMask(bool isOn)
    {
        if (IsMasked == isOn) return;

        IsMasked = isOn;
        m_skillMask1.FadeTo(isOn ? 1 : 0, 0.15);
    }

    /// <summary>Removes the previous wave's monsters, and shows the heroes on their way to the next wave.</summary>
    private void ShowWalkToNextWave(float seconds)
    {
        RemoveMonsters();

        int wave = _controller.Model.copyIndex;
        int waveCount = _enterData.maxCopyIndex;
        if (waveCount > 1)
        {
            m_fightWave.Show(Math.Max(seconds, 1), wave, waveCount);
            m_fightProgress.Show(wave, waveCount);
        }

        if (seconds <= 0)
        {
            SoundManager.Instance.Play2DSound("SceneChange");
        }
        else
        {
            SoundManager.Instance.Play2DSound("sc_progress_beginning");
            // Before the first wave, the heroes are still arriving, so they don't move up and down with their steps.
            PlayWalkAnimation(seconds, areStepsVisible: wave > 1);
        }
    }

    private void RemoveMonsters()
    {
        foreach (UI_MonsterItem monster in _fighters.Values.OfType<UI_MonsterItem>().ToArray())
        {
            _fighters.Remove(monster.Monster);
            monster.Dispose();
        }
    }

    /// <summary>Scales up the scene as if the heroes were walking forward, and fades in the next one behind it.</summary>
    /// <param name="areStepsVisible">Whether the heroes move up and down with their steps.</param>
    private void PlayWalkAnimation(float seconds, bool areStepsVisible)
    {
        var nextScene = new Image { Picture = m_FightScene.Picture, Touchable = false };
        nextScene.SetSize(m_FightScene.Width, m_FightScene.Height);
        m_field.AddAt(nextScene, m_field.IndexOf(m_FightScene));

        m_FightScene.SetPivot(0.5f, HorizonY);
        m_bgScene.SetPivot(0.5f, HorizonY);
        Tween.Run(seconds, Move).Ease(Ease.InOutSine).OnComplete(FinishWalk).OwnedBy(Scope);

        void Move(float progress)
        {
            float sceneScale = 1 + progress;
            m_FightScene.SetScale(sceneScale, sceneScale);
            m_FightScene.Alpha = 1 - progress;

            float backgroundScale = 1 + 0.05f * MathF.Sin(progress * MathF.PI);
            m_bgScene.SetScale(backgroundScale, backgroundScale);

            if (areStepsVisible)
                m_heroPanel.OffsetY = -StepHeight * MathF.Abs(MathF.Sin(progress * StepCount * MathF.PI));
        }

        void FinishWalk()
        {
            nextScene.Dispose();
            m_FightScene.SetScale(1, 1);
            m_FightScene.Alpha = 1;
            SoundManager.Instance.Play2DSound("sc_progress_end");
        }
    }
}
