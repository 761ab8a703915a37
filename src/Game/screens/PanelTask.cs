using System.Reflection;

namespace VelkGame.UI;

/// <summary>A panel with buttons that close its screen.</summary>
public interface IClosablePanel
{
    /// <summary>Gets the way out, once, before the panel shows.</summary>
    void Init(Action close);
}

/// <summary>
/// A screen made of one packaged panel: its class holds only what the screen does. Order, dimming and resource bar
/// stand in its <see cref="ScreenAttribute"/>.
/// </summary>
public abstract class PanelTask<TPanel> : UITaskBase where TPanel : Component, ILayout<TPanel>
{
    private readonly ScreenAttribute? _screen;

    protected PanelTask(string name) : base(name)
    {
        _screen = GetType().GetCustomAttribute<ScreenAttribute>();
        m_ResourceShow = _screen?.ResourceBar ?? ResourceLabShowType.None;
    }

    protected TPanel panel => (TPanel)mainFPanel!;

    /// <summary>What the player taps to close the screen, where the panel isn't <see cref="IClosablePanel"/>.</summary>
    protected virtual Node? CloseButton => null;

    protected override Component? PackageCreatePanel() => TPanel.CreateInstance();

    protected override void OnGameObjectCreate()
    {
        mWindow!.SortingOrder = _screen?.Order ?? 0;
        mWindow.Modal = _screen?.Modal ?? false;
        CloseButton?.Clicked.Set(Close);
        if (mainFPanel is IClosablePanel withWayOut) withWayOut.Init(Close);
        mWindow.Show();
    }
}
