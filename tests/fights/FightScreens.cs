using System.Numerics;
using UIPrefab;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>The base for tests of the fight screen. Fights start without a server.</summary>
public abstract class FightScreens : IDisposable
{
    private const float SquareSize = FightUtil.gridCellSize, BoardX = 15, BoardY = 547;

    protected FightScreens()
    {
        LocalizationManager.Instance.Init();
        UIManager.CreteUIMgr().Initlize();
    }

    protected HeadlessApp Game { get; } = new();

    /// <summary>The results that fights have reported.</summary>
    protected List<FightOutcome> Reports { get; } = [];

    /// <summary>Number of times that the player has returned from a fight.</summary>
    protected int ReturnCount { get; private set; }

    protected static FightControllerBase Controller => FightUtil.FightContr;
    protected static FightModelBase Fight => Controller.Model;
    protected static UI_FightView View => Controller.View!;
    protected static string Hint => View.m_Answer.m_PromptText.Text;
    protected static UI_FightPause LeaveDialog => View.Children.OfType<UI_FightPause>().Single();

    /// <summary>The taps and swipes that the fight has received, such as "ItemClick 3_4, ItemDown 3_4 3_5".</summary>
    protected static string Commands
    {
        get
        {
            IEnumerable<FightCommand> commands = Fight.CommandLog.Select(entry => entry.Command)
                .Where(command => command.Kind is FightCommandKind.ItemClick or FightCommandKind.ItemDown);
            return string.Join(", ", commands.Select(command => $"{command.Kind} {command.Key} {command.Key2}".Trim()));
        }
    }

    public void Dispose()
    {
        UIManager.Instance.Uninitlize();
        TaskManager.Instance?.Uninitlize();
        Singleton.Destroy(false);
        Game.Dispose();
    }

    /// <summary>Starts a fight and waits until the board accepts touches.</summary>
    /// <param name="life">Hit points of each enemy.</param>
    /// <param name="grade">Grade of the enemies; 0 for the weakest ones.</param>
    protected void StartFight(
        EmOperation mode, NewSceneNodeListConfig? node = null, float life = 5000, int grade = 1, bool hasRedHero = true)
    {
        FightEnterData data = Fights.CreateData(monsterLife: life);
        PlayerContext.UserBase.fightOperation = mode;
        StartFight(new FightSetup(EMFightSource.DailyCopy)
        {
            Node = node ?? new() { BoutRestrict = 30 },
            Heroes = [.. data.heroList.Skip(hasRedHero ? 0 : 1)],
            Enemies = [.. data.tempMonsterList.Select(monster => monster with { Grade = grade })],
        });
    }

    /// <summary>Starts a fight and waits until the board accepts touches.</summary>
    protected void StartFight(FightSetup setup)
    {
        EnterFight(setup);
        WaitUntil(() => Fight.gridType == EMGridType.Select);
    }

    protected void EnterFight(FightSetup setup) =>
        FightUtil.EnterFight(setup with { Report = Reports.Add, ReturnToOrigin = () => ReturnCount++ });

    protected void WaitUntil(Func<bool> condition, double timeout = 30) =>
        Assert.True(Game.StepUntil(condition, timeout), $"Nothing has happened for {timeout} seconds. Board: {Fight.gridType}");

    protected void Click(Node node)
    {
        (float x, float y) = node.LocalToGlobal(node.Width / 2, node.Height / 2);
        Game.Click(x, y).Step();
    }

    /// <summary>Clicks a control and returns the hint that's shown afterward.</summary>
    protected string ClickAndGetHint(Node node)
    {
        Click(node);
        return Hint;
    }

    /// <summary>Places red items on the neighboring squares 3_4 and 3_5.</summary>
    protected static void PlaceRedPair()
    {
        Fight.PlaceItem("3_4", "1", "");
        Fight.PlaceItem("3_5", "1", "");
    }

    protected void TapSquare(int row, int column) => Drag(row, column, right: 0, down: 0);

    /// <summary>Drags a finger from the center of a square. The distance is measured in squares.</summary>
    protected void Drag(int row, int column, float right, float down, int frames = 6)
    {
        Vector2 from = GetCenter(row, column);
        Vector2 to = from + SquareSize * new Vector2(right, down);
        Game.Drag(from.X, from.Y, to.X, to.Y, frames).Step(0.15);
    }

    /// <summary>Returns the center of a square on the screen. Rows are counted from the bottom.</summary>
    protected static Vector2 GetCenter(int row, int column) =>
        new(BoardX + (column + 0.5f) * SquareSize, BoardY + (FightBoard.Rows - row - 0.5f) * SquareSize);
}
