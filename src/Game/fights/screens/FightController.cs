/*
 * Filters taps before they reach the model: a tutorial limit, a masked or missing view, a short
 * interval between taps and full auto-battle each stop them.
 */
namespace VelkGame;

/// <summary>Controller for tap mode, in which players tap groups of items.</summary>
public sealed class FightController(FightSetup setup, FightModelBase model) : FightControllerBase(setup, model)
{
    private const double MinTapInterval = 0.1;

    private IReadOnlyList<string>? click_key_List;
    private double _nextTapTime;

    public override void SetFightLimit(int nType, string skey0 = "", string skey1 = "", IReadOnlyList<string>? list = null)
    {
        // Type 3 with a null list also lifts the limit; types other than 0 and 3 keep the current
        // one.
        if (nType == 0) click_key_List = null;
        else if (nType == 3) click_key_List = list;
    }

    internal override IEnumerable<string> GetAffectedCells(string key)
    {
        ItemCellData? item = Model.Board.Find(key);
        // An empty square or an item that isn't Norm affects only itself.
        if (item is not { currType: EMElementType.Norm }) return [key];

        return Model.Board.GetColorGroup(item).Select(member => member.key);
    }

    internal override void ItemClick(string key)
    {
        double now = App.Current.Clock.FrameTime;
        // During a tutorial step, the player may only tap certain squares.
        bool isAllowed = click_key_List == null || click_key_List.Contains(key);
        bool isBoardOpen = View is { IsMasked: false };
        if (!isAllowed || !isBoardOpen || now < _nextTapTime) return;

        // Set even if auto-battle then ignores the tap. After a tap at 10.0, one at 10.05 is
        // dropped.
        _nextTapTime = now + MinTapInterval;
        if (Model.currFightWay != EmAutoFightWay.All) Model.ItemClick(key);
    }
}
