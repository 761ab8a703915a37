using UIPrefab;

namespace VelkGame;

/// <summary>Shows a fighter: a hero below the board or a monster above it.</summary>
internal interface IFighterView
{
    Role Fighter { get; }

    /// <summary>The node above which damage numbers appear.</summary>
    Node FlutterPanel { get; }

    /// <summary>Labels that are currently visible, such as "WEAK". Some are only shown once at a time.</summary>
    HashSet<string> RisingWords { get; }

    FighterBuffs Buffs { get; }

    /// <summary>Updates hit points, energy and everything else that may have changed.</summary>
    void UpdateData();

    void PlayStrike(HurtData hurt);

    /// <summary>Plays the start of an attack.</summary>
    /// <param name="released">Called when the attack leaves the fighter.</param>
    void PlayAtk(AttackEvent attack, Action released);

    /// <summary>Plays the victory animation.</summary>
    void Cheer();

    /// <summary>Shows an effect on a part of the fighter's body.</summary>
    Effect? ShowEffect(string? name, string bodyPoint);
}

/// <summary>A bar for hit points or energy. It can have a paler copy behind it that shows losses with a delay.</summary>
internal sealed class FighterBar(ProgressBar bar, ProgressBar? trail = null)
{
    private const double Follows = 0.8, Empty = 0.05;

    private double _share = double.NaN;

    public void Show(double value, double most)
    {
        double share = most <= 0 ? 0 : Math.Min(1, value / most);
        if (share < Empty) share = 0;
        if (share == _share) return;
        bool isFirst = double.IsNaN(_share), falls = share < _share;
        _share = share;
        if (isFirst) bar.Max = 1;
        if (isFirst || (falls && trail != null)) bar.Value = share;
        else bar.TweenValue(share, Follows / 2);
        if (trail == null) return;
        trail.Max = 1;
        if (falls) trail.TweenValue(share, Follows);
        else trail.TweenValue(share, 0);
    }
}

/// <summary>The visual effects of a fighter's buffs, and the icons of the newest ones.</summary>
internal sealed class FighterBuffs(IFighterView view)
{
    private const int Shown = 4;
    private const double GoesAfter = 0.5, OfNoBoutGoesAfter = 2;

    private readonly Dictionary<string, Effect> _effects = [];

    public void Start(string effect, string bodyPoint)
    {
        if (Effect.IsNone(effect) || _effects.GetValueOrDefault(effect) is { Disposed: false }) return;
        if (view.ShowEffect(effect, bodyPoint) is { } shown) _effects[effect] = shown;
    }

    /// <param name="others">Returns whether the fighter has another buff with the same effect.</param>
    public void End(string effect, bool isOfNoBout, Func<bool> others)
    {
        if (!_effects.TryGetValue(effect, out Effect? shown)) return;
        App.Current.After(isOfNoBout ? OfNoBoutGoesAfter : GoesAfter, () =>
        {
            if (others()) return;
            _effects.Remove(effect);
            shown.RemovesItself = true;
            shown.Stop();
        }, shown.Scope);
    }

    public void Clear()
    {
        foreach (Effect effect in _effects.Values) effect.Dispose();
        _effects.Clear();
    }

    /// <summary>Shows the icons of the newest buffs that have one.</summary>
    public static void Fill(List row, IEnumerable<BuffBase> buffs)
    {
        BuffBase[] newest = [.. buffs.Where(buff => buff.isHaveIcon).Reverse().Take(Shown)];
        row.SetRowRenderer<UI_FightBuffItem>((index, item) => item.m_Icon.Icon = newest[index].m_config.Icon);
        row.ItemCount = newest.Length;
    }
}
