using System.Reflection;

namespace VelkGame.UI;

/// <summary>A panel with its own buttons for closing the screen.</summary>
public interface IClosablePanel
{
    /// <summary>Called once, before the panel is shown.</summary>
    /// <param name="close">Closes the screen.</param>
    void Init(Action close);
}

/// <summary>
/// Base class of most screens. It creates the panel from a layout. Window order, dimming and resource bar are set in
/// <see cref="ScreenAttribute"/>.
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

    /// <summary>The control that closes the screen, if the panel isn't an <see cref="IClosablePanel"/>.</summary>
    protected virtual Node? CloseButton => null;

    protected override Component? PackageCreatePanel() => TPanel.CreateInstance();

    protected override void OnGameObjectCreate()
    {
        mWindow!.SortingOrder = _screen?.Order ?? 0;
        mWindow.Modal = _screen?.Modal ?? false;
        CloseButton?.Clicked.Set(Close);
        if (mainFPanel is IClosablePanel closablePanel) closablePanel.Init(Close);
        mWindow.Show();
    }
}
