namespace VelkGame;

/// <summary>Pools effects that are used often. A name of null, "" or "0" means that there's no effect.</summary>
public sealed class FXManager : Singleton<FXManager>
{
    private readonly Dictionary<string, Stack<Effect>> m_Pool = [];

    /// <summary>Starts an effect in a parent node.</summary>
    /// <returns>The effect, which has to be returned with <see cref="RecycleEffect"/>; null if there's none.</returns>
    public Effect? GetEffect(string? effect, Node parent, float x = 0, float y = 0, float scale = 1)
    {
        if (Effect.IsNone(effect)) return null;
        m_Pool.TryGetValue(effect!, out Stack<Effect>? pooled);
        Effect found = pooled?.TryPop(out Effect? waiting) == true ? waiting : new Effect(effect!);
        found.SetPosition(x, y);
        found.SetScale(scale, scale);
        found.Visible = true;
        parent.Add(found);
        found.Play();
        return found;
    }

    /// <summary>Removes an effect and returns it to the pool, unless it's already there or was disposed.</summary>
    public void RecycleEffect(Effect? effect)
    {
        if (effect == null || effect.Disposed || isInPool(effect)) return;
        effect.Stop(atOnce: true);
        effect.RemoveFromParent();
        if (!m_Pool.TryGetValue(effect.Name, out Stack<Effect>? pooled)) m_Pool[effect.Name] = pooled = [];
        pooled.Push(effect);
    }

    public bool isInPool(Effect effect) => m_Pool.TryGetValue(effect.Name, out Stack<Effect>? pooled) && pooled.Contains(effect);

    /// <summary>Disposes of all unused effects with this name.</summary>
    public void Destroy_Pool(string name)
    {
        if (!m_Pool.Remove(name, out Stack<Effect>? pooled)) return;
        foreach (Effect effect in pooled) effect.Dispose();
    }

    /// <summary>
    /// Starts an effect in a placeholder. If the same effect is already there, it restarts, unless it's looping.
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

    /// <summary>
    /// Shows an effect that belongs to a state. If it doesn't loop, it plays once each time it becomes visible.
    /// </summary>
    public static void EnsureEffectAtPackage(string name, Graph holder)
    {
        if (holder.Content is not Effect { HasStarted: true } shown || shown.Name != name) ShowEffectAtPackage(name, holder);
    }

    /// <summary>Hides the effect in a placeholder.</summary>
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
