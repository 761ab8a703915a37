namespace PVP;

// Pop-ups for a new grade and the daily gift, shown one after the other.
public partial class UI_ArenaMainPanel
{
    private const double Pause = 0.5;

    private readonly Queue<Action> _queue = new();
    private bool _isShowing;

    private static string GradeKey => Arena.SeasonId + PlayerContext.UserBase.UserID;

    private void QueuePopUps()
    {
        if (Arena.SeasonId == "") return;
        KeyValueStore store = App.Current.Store;
        if (store.Has(GradeKey) && store.GetInt(GradeKey) < Arena.Grade)
            _queue.Enqueue(() => UIManager.Instance.Open(ArenaDefine.GradeUp, push: false));
        if (!store.Has(GradeKey) || store.GetInt(GradeKey) < Arena.Grade) store.SetInt(GradeKey, Arena.Grade);
        if (Arena.hasLevelReward)
        {
            Arena.hasLevelReward = false;
            if (!Arena.hasNewLog)
            {
                Arena.isRed = false;
                EventManager.Brocast(EventNameConstant.EventOnRefreshArenaRedPoint);
            }
            _queue.Enqueue(() => UIManager.Instance.Open(ComDef.JumpItemUI, push: false));
        }
        if (!_isShowing) App.Current.After(Pause, ShowNext, Scope);
    }

    /// <summary>Shows the next pop-up after one has been closed.</summary>
    private void PopQueue()
    {
        _isShowing = false;
        ShowNext();
    }

    private void ShowNext()
    {
        if (_isShowing || !Shown || !_queue.TryDequeue(out Action? show)) return;
        _isShowing = true;
        show();
    }

    /// <summary>Deletes the last announced grade of the season that has ended.</summary>
    private static void DeleteAnnouncedGrade() => App.Current.Store.Delete(GradeKey);
}
