namespace VelkGame;

/// <summary>Controller for tap mode, in which players tap groups of items.</summary>
public sealed class FightController(FightSetup setup, FightModelBase model) : FightControllerBase(setup, model)
{
    private const double MinTapInterval = 0.1;

    private IReadOnlyList<string>? click_key_List;
    private double _nextTapTime;

    public override void SetFightLimit(int nType, string skey0 = "", string skey1 = "", IReadOnlyList<string>? list = null)
    {
        if (nType is 0 or 3) click_key_List = nType == 3 ? list : null;
    }

    internal override IEnumerable<string> GetAffectedCells(string key) =>
        Model.Board.Find(key) is { currType: EMElementType.Norm } item
            ? Model.Board.GetColorGroup(item).Select(same => same.key)
            : [key];

    internal override void ItemClick(string key)
    {
        double now = App.Current.Clock.FrameTime;
        bool isAllowed = click_key_List == null || click_key_List.Contains(key);
        if (!isAllowed || now < _nextTapTime || View is not { IsMasked: false }) return;

        _nextTapTime = now + MinTapInterval;
        if (Model.currFightWay != EmAutoFightWay.All) Model.ItemClick(key);
    }
}
