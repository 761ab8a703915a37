using Common;
using VelkGame.LocalServer;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Base class for the event tests. The player has plenty of diamonds.</summary>
public abstract class ActivityScreens : IDisposable
{
    protected MainScreenGame Game { get; } = new(server => server.Give(CURRENCY_TYPE.CURRENCY_TYPE_DIAMOND, 10_000));

    protected static PlayerContext Player => PlayerContext.Instance;
    protected static UIManager Screens => UIManager.Instance;
    protected HeadlessApp App => Game.App;

    public void Dispose() => Game.Dispose();

    protected void WaitUntil(Func<bool> condition) => Game.Online.WaitUntil(condition);

    protected void EditServer(Action<GameSession> change) => Game.Online.Server.Edit(change);

    /// <summary>Waits for the reward pop-up, returns the amounts that it shows, and closes it.</summary>
    protected string[] CloseRewards()
    {
        WaitUntil(() => Screens.IsUIShow(ComDef.ObtainingItems));
        List items = Panel<UI_ObtainingItems>(ComDef.ObtainingItems).m_ItemList;
        string[] amounts = [.. items.Children.Cast<UI_ItemCell2>().Select(cell => cell.m_Btn_ItemCell.m_Count.Text)];
        Screens.CloseUI(ComDef.ObtainingItems);
        App.Step(1);
        return amounts;
    }
}
