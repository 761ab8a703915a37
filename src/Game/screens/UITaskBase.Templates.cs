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

    private Component? CreateTemplate()
    {
        string path = StaticPrefabPath();
        return path == "" ? null : Layouts.Create(path);
    }

    private void LoadParts()
    {
        IReadOnlyList<UIResData>? parts = DynamicResPath();
        if (parts == null || parts.Count == 0) return;

        int remaining = parts.Count;
        foreach ((int index, UIResData part) in parts.OrderByDescending(part => part.Priority).Index())
            App.Current.After(LoadInterval * index, () => LoadPart(part), mainFPanel!.Scope);

        void LoadPart(UIResData part)
        {
            Component? view = Layouts.Create(part.ResPath);
            // If a part can't be created, the screen never counts as completely loaded.
            if (view == null) return;

            Component parent = part.Parent ?? mainFPanel!;
            parent.Add(view);
            part.OnLoadOver?.Invoke(part.ResPath, view);

            remaining--;
            if (remaining == 0) OnDynamicResAllLoadOver();
        }
    }
}
