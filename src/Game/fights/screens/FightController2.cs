namespace VelkGame;

/// <summary>Controller for slide mode, in which players swap neighboring items by swiping or with two taps.</summary>
public sealed class FightController2(FightSetup setup, FightModelBase model) : FightControllerBase(setup, model)
{
    /// <summary>
    /// Squares that the player may tap or swap during a tutorial step. They're empty if all moves are allowed, and after the
    /// player has made that tap or swap.
    /// </summary>
    private string click_key = "", slide_key = "", slide_key2 = "";

    private bool IsBoardManual => Model.currFightWay != EmAutoFightWay.All;

    /// <summary>Limits the player to one tap (type 1) or one swap (type 2) during a tutorial step; 0 allows all moves.</summary>
    public override void SetFightLimit(int nType, string skey0 = "", string skey1 = "", IReadOnlyList<string>? list = null)
    {
        if (nType is < 0 or > 2) return;

        bool isTapLimited = nType == 1;
        bool isSwapLimited = nType == 2;
        click_key = isTapLimited ? skey0 : "";
        slide_key = isSwapLimited ? skey0 : "";
        slide_key2 = isSwapLimited ? skey1 : "";
    }

    internal override void ItemClick(string key)
    {
        bool isAllowed = slide_key == "" && (click_key == "" || click_key == key);
        if (!isAllowed) return;

        click_key = "";
        if (IsBoardManual) Model.ItemClick(key);
    }

    /// <summary>Handles a swipe from one square toward another, which may be outside of the board.</summary>
    internal void HandleSwipe(string from, string to)
    {
        // During a tutorial step, only a tap on click_key or a swap of slide_key and slide_key2 may be allowed.
        if (click_key != "" || !IsBoardManual) return;

        if (slide_key != "")
        {
            bool isAllowed = (from, to) == (slide_key, slide_key2) || (to, from) == (slide_key, slide_key2);
            if (!isAllowed) return;

            slide_key = "";
            slide_key2 = "";
        }

        Model.ItemDown(from, to);
    }
}
