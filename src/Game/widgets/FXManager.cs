namespace VelkGame;

/// <summary>Pools effects that are used often. A name of null, "" or "0" means that there's no effect.</summary>
public sealed class FXManager : Singleton<FXManager>
{
    private readonly Dictionary<string, Stack<Effect>> m_Pool = [];

    /// <summary>Starts an effect in a parent node.</summary>
    /// <returns>
    /// The effect, or null if the name stands for no effect. Pass the effect to <see cref="RecycleEffect"/> when it's no longer
    /// needed.
    /// </returns>
    public Effect? GetEffect(string? effect, Node parent, float x = 0, float y = 0, float scale = 1)
    {
        if (Effect.IsNone(effect)) return null;

        Effect node = TakeFromPool(effect!) ?? new Effect(effect!);
        node.SetPosition(x, y);
        node.SetScale(scale, scale);
        node.Visible = true;
        parent.Add(node);
        node.Play();
        return node;
    }

    /// <summary>Removes an effect and returns it to the pool, unless it's already in the pool or has been disposed of.</summary>
    public void RecycleEffect(Effect? effect)
    {
        if (effect == null || effect.Disposed || isInPool(effect)) return;

        effect.Stop(immediately: true);
        effect.RemoveFromParent();
        if (!m_Pool.TryGetValue(effect.Name, out Stack<Effect>? pooled))
        {
            pooled = [];
            m_Pool[effect.Name] = pooled;
        }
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

        float centerX = x + packageGraph.Width / 2;
        float centerY = y + packageGraph.Height / 2;
        var previous = packageGraph.Content as Effect;
        if (previous != null && previous.Name == sname)
        {
            ShowAgain(previous, centerX, centerY, scale);
            return previous;
        }

        Effect effect = Instance.GetEffect(sname, packageGraph, centerX, centerY, scale)!;
        packageGraph.SetContent(effect);
        Instance.RecycleEffect(previous);
        return effect;
    }

    /// <summary>
    /// Starts an effect in a placeholder, unless it has already started there. This can be called in every refresh: an effect
    /// that doesn't loop still plays only once, until it's hidden.
    /// </summary>
    public static void EnsureEffectAtPackage(string name, Graph holder)
    {
        bool hasStarted = holder.Content is Effect { HasStarted: true } current && current.Name == name;
        if (!hasStarted) ShowEffectAtPackage(name, holder);
    }

    /// <summary>Hides the effect in a placeholder.</summary>
    public static void HideEffectAtPackage(Graph packageGraph)
    {
        if (packageGraph.Content is not Effect effect) return;
        effect.Stop(immediately: true);
        effect.Visible = false;
    }

    public override void Destroy()
    {
        foreach (string name in m_Pool.Keys.ToArray()) Destroy_Pool(name);
        base.Destroy();
    }

    private static void ShowAgain(Effect effect, float x, float y, float scale)
    {
        effect.SetPosition(x, y);
        effect.SetScale(scale, scale);
        effect.Visible = true;

        bool isLooping = effect.Loops && effect.Running;
        if (!isLooping) effect.Play();
    }

    private Effect? TakeFromPool(string name)
    {
        if (!m_Pool.TryGetValue(name, out Stack<Effect>? pooled)) return null;

        return pooled.TryPop(out Effect? effect) ? effect : null;
    }
}
