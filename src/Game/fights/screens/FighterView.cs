using UIPrefab;

namespace VelkGame;

/// <summary>Shows a fighter: a hero below the board or a monster above it.</summary>
internal interface IFighterView
{
    Role Fighter { get; }

    /// <summary>The node above which damage numbers appear.</summary>
    Node FlutterPanel { get; }

    /// <summary>Labels that are currently visible, such as "WEAK". Some are only shown once at a time.</summary>
    HashSet<string> VisibleLabels { get; }

    FighterBuffs Buffs { get; }

    /// <summary>Updates hit points, energy and everything else that may have changed.</summary>
    void UpdateData();

    /// <summary>Plays the animation of a fighter that's hit.</summary>
    void PlayStrike(HurtData hurt);

    /// <summary>Plays the start of an attack.</summary>
    /// <param name="onReleased">Called when the attack leaves the fighter.</param>
    void PlayAtk(AttackEvent attack, Action onReleased);

    /// <summary>Plays the victory animation.</summary>
    void PlayVictoryAnimation();

    /// <summary>Shows an effect on a part of the fighter's body.</summary>
    Effect? ShowEffect(string? name, string bodyPoint);
}

/// <summary>A bar for hit points or energy. It can have a paler copy behind it that shows losses with a delay.</summary>
internal sealed class FighterBar(ProgressBar bar, ProgressBar? delayedBar = null)
{
    private const double DelayedBarSeconds = 0.8, MinShare = 0.05;

    private double _shownShare = double.NaN;

    /// <summary>Shows a value. Changes are animated, except for the first value.</summary>
    public void Show(double value, double max)
    {
        double share = max <= 0 ? 0 : Math.Min(1, value / max);
        if (share < MinShare) share = 0;
        if (share == _shownShare) return;

        bool isFirst = double.IsNaN(_shownShare);
        bool isLoss = share < _shownShare;
        _shownShare = share;

        // The delayed bar already animates losses.
        bool isAnimated = !isFirst && !(isLoss && delayedBar != null);
        if (isFirst) bar.Max = 1;
        if (isAnimated) bar.TweenValue(share, DelayedBarSeconds / 2);
        else bar.Value = share;

        if (delayedBar == null) return;

        delayedBar.Max = 1;
        delayedBar.TweenValue(share, isLoss ? DelayedBarSeconds : 0);
    }
}

/// <summary>The visual effects of a fighter's buffs, and the icons of the newest ones.</summary>
internal sealed class FighterBuffs(IFighterView view)
{
    private const int MaxIcons = 4;
    private const double EndDelay = 0.5, InstantEndDelay = 2;

    private readonly Dictionary<string, Effect> _effects = [];

    public void StartEffect(string effect, string bodyPoint)
    {
        if (Effect.IsNone(effect)) return;

        bool isShown = _effects.GetValueOrDefault(effect) is { Disposed: false };
        if (isShown) return;

        Effect? shown = view.ShowEffect(effect, bodyPoint);
        if (shown != null) _effects[effect] = shown;
    }

    /// <summary>Ends a buff's visual effect after a delay, unless another buff uses the same effect by then.</summary>
    /// <param name="isInstant">Whether the buff has no duration.</param>
    /// <param name="hasSameEffect">Returns whether the fighter has another buff with the same effect.</param>
    public void EndEffect(string effect, bool isInstant, Func<bool> hasSameEffect)
    {
        if (!_effects.TryGetValue(effect, out Effect? shown)) return;

        // Instant buffs end right after they start, so keep their effect visible for longer.
        App.Current.After(isInstant ? InstantEndDelay : EndDelay, Stop, shown.Scope);

        void Stop()
        {
            if (hasSameEffect()) return;

            _effects.Remove(effect);
            shown.RemovesItself = true;
            shown.Stop();
        }
    }

    public void Clear()
    {
        foreach (Effect effect in _effects.Values) effect.Dispose();
        _effects.Clear();
    }

    /// <summary>Shows the icons of the newest buffs that have one.</summary>
    public static void ShowBuffIcons(List list, IEnumerable<BuffBase> buffs)
    {
        BuffBase[] newest = [.. buffs.Where(buff => buff.isHaveIcon).Reverse().Take(MaxIcons)];
        list.SetRowRenderer<UI_FightBuffItem>((index, item) => item.m_Icon.Icon = newest[index].m_config.Icon);
        list.ItemCount = newest.Length;
    }
}
