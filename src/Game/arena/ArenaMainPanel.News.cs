namespace PVP;

// Pop-ups for a new grade and the daily gift, shown one after the other.
public partial class UI_ArenaMainPanel
{
    private const double PopUpDelay = 0.5;

    private readonly Queue<Action> _queue = new();
    private bool _isShowing;

    private static string GradeKey => Arena.SeasonId + PlayerContext.UserBase.UserID;

    private void QueuePopUps()
    {
        if (Arena.SeasonId == "") return;

        QueueNewGrade();
        QueueDailyGift();
        if (!_isShowing)
            App.Current.After(PopUpDelay, ShowNextPopUp, Scope);
    }

    /// <summary>
    /// Queues a pop-up if the player has reached a higher grade. The player's first grade in a season isn't announced.
    /// </summary>
    private void QueueNewGrade()
    {
        KeyValueStore store = App.Current.Store;
        bool isFirst = !store.HasKey(GradeKey);
        bool isHigher = !isFirst && store.GetInt(GradeKey) < Arena.Grade;
        if (isHigher)
            _queue.Enqueue(() => UIManager.Instance.Open(ArenaDefine.GradeUp, push: false));
        if (isFirst || isHigher)
            store.SetInt(GradeKey, Arena.Grade);
    }

    private void QueueDailyGift()
    {
        if (!Arena.hasLevelReward) return;

        Arena.hasLevelReward = false;
        // Keep the notification badge if there are new entries in the battle log.
        if (!Arena.hasNewLog)
        {
            Arena.isRed = false;
            EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
        }
        _queue.Enqueue(() => UIManager.Instance.Open(ComDef.JumpItemUI, push: false));
    }

    /// <summary>Shows the next pop-up after one has been closed.</summary>
    private void PopQueue()
    {
        _isShowing = false;
        ShowNextPopUp();
    }

    private void ShowNextPopUp()
    {
        if (_isShowing || !VisibleInTree || _queue.Count == 0) return;

        _isShowing = true;
        Action showPopUp = _queue.Dequeue();
        showPopUp();
    }

    /// <summary>
    /// Deletes the saved grade of the season that has just ended. This has to happen before the next season is loaded.
    /// </summary>
    private static void DeleteAnnouncedGrade() => App.Current.Store.Delete(GradeKey);
}
