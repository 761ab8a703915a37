namespace VelkGame.UI;

/// <summary>An additional part of a screen's view, which is loaded after the rest.</summary>
public sealed record UIResData(
    string ResPath, Action<string, Component>? OnLoadOver = null, int Priority = 0, Component? Parent = null);

// Lets screens create their view from a template and load more parts one by one. All current screens use packaged panels instead.
public partial class UITaskBase
{
    private const double LoadInterval = 0.05;

    public bool IsPackageUI { get; set; }

    /// <summary>Returns the template of the view, for screens without a packaged panel.</summary>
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
            App.Current.After(LoadInterval * index++, () =>
            {
                if (Layouts.Create(part.ResPath) is not { } view) return;
                (part.Parent ?? mainFPanel!).Add(view);
                part.OnLoadOver?.Invoke(part.ResPath, view);
                if (--left == 0) OnDynamicResAllLoadOver();
            }, mainFPanel!.Scope);
        }
    }
}
