namespace VelkGame.UI;

/// <summary>One more part of a screen's view, loaded after it.</summary>
public sealed record UIResData(
    string ResPath, Action<string, Component>? OnLoadOver = null, int Priority = 0, Component? Parent = null);

// A screen may take its view from a template, and load more parts one after another. All of today's have a panel of a UI package.
public partial class UITaskBase
{
    private const double PartInterval = 0.05;

    public bool IsPackageUI { get; set; }

    /// <summary>The template of the view, for screens without a packaged panel.</summary>
    protected virtual string StaticPrefabPath() => "";

    protected virtual IReadOnlyList<UIResData>? DynamicResPath() => null;

    protected virtual void OnDynamicResAllLoadOver()
    {
    }

    private Component? CreateTemplate() => StaticPrefabPath() is { Length: > 0 } path ? Layouts.Create(path) : null;

    private void LoadParts()
    {
        if (DynamicResPath() is not { Count: > 0 } parts) return;
        int left = parts.Count;
        int index = 0;
        foreach (UIResData part in parts.OrderByDescending(part => part.Priority))
        {
            App.Current.After(PartInterval * index++, () =>
            {
                if (Layouts.Create(part.ResPath) is not { } view) return;
                (part.Parent ?? mainFPanel!).Add(view);
                part.OnLoadOver?.Invoke(part.ResPath, view);
                if (--left == 0) OnDynamicResAllLoadOver();
            }, mainFPanel!.Scope);
        }
    }
}
