namespace VelkGame;

/// <summary>
/// The effects that play again and again, by name. One that is given back waits for the next who asks for its name.
/// A name of null, "" or "0" means none.
/// </summary>
public sealed class FXManager : Singleton<FXManager>
{
    private readonly Dictionary<string, Stack<Effect>> m_Pool = [];

    /// <summary>Lets an effect run in a parent.</summary>
    /// <returns>The effect, to be given back with <see cref="RecycleEffect"/>; null for a name that means none.</returns>
    public Effect? GetEffect(string? effect, Node parent, float x = 0, float y = 0, float scale = 1)
    {
        if (Effect.IsNone(effect)) return null;
        m_Pool.TryGetValue(effect!, out Stack<Effect>? free);
        Effect found = free?.TryPop(out Effect? waiting) == true ? waiting : new Effect(effect!);
        found.SetPosition(x, y);
        found.SetScale(scale, scale);
        found.Visible = true;
        parent.Add(found);
        found.Play();
        return found;
    }

    /// <summary>Takes an effect away and keeps it. One that is kept already, or went with its parent, is left alone.</summary>
    public void RecycleEffect(Effect? effect)
    {
        if (effect == null || effect.Disposed || isInPool(effect)) return;
        effect.Stop(atOnce: true);
        effect.RemoveFromParent();
        if (!m_Pool.TryGetValue(effect.Name, out Stack<Effect>? free)) m_Pool[effect.Name] = free = [];
        free.Push(effect);
    }

    public bool isInPool(Effect effect) => m_Pool.TryGetValue(effect.Name, out Stack<Effect>? free) && free.Contains(effect);

    /// <summary>Drops what is kept under a name.</summary>
    public void Destroy_Pool(string name)
    {
        if (!m_Pool.Remove(name, out Stack<Effect>? free)) return;
        foreach (Effect effect in free) effect.Dispose();
    }

    /// <summary>
    /// Shows an effect in a holder: a single one that is there starts again, one that repeats itself goes on, another one is
    /// given back.
    /// </summary>
    public static Effect? ShowEffectAtPackage(string? sname, Graph packageGraph, float scale = 1, float x = 0, float y = 0)
    {
        if (Effect.IsNone(sname)) return null;
        x += packageGraph.Width / 2;
        y += packageGraph.Height / 2;
        if (packageGraph.Content is Effect shown && shown.Name == sname)
        {
            shown.SetPosition(x, y);
            shown.SetScale(scale, scale);
            shown.Visible = true;
            if (!shown.Loops || !shown.Running) shown.Play();
            return shown;
        }
        var old = packageGraph.Content as Effect;
        Effect effect = Instance.GetEffect(sname, packageGraph, x, y, scale)!;
        packageGraph.SetContent(effect);
        Instance.RecycleEffect(old);
        return effect;
    }

    /// <summary>Shows an effect that belongs to a state: a single one plays once whenever it comes into view.</summary>
    public static void EnsureEffectAtPackage(string name, Graph holder)
    {
        if (holder.Content is not Effect { HasStarted: true } shown || shown.Name != name) ShowEffectAtPackage(name, holder);
    }

    /// <summary>Hides the effect of a holder; it stays there for the next time.</summary>
    public static void HideEffectAtPackage(Graph packageGraph)
    {
        if (packageGraph.Content is not Effect effect) return;
        effect.Stop(atOnce: true);
        effect.Visible = false;
    }

    public override void Destroy()
    {
        foreach (string name in m_Pool.Keys.ToArray()) Destroy_Pool(name);
        base.Destroy();
    }
}
