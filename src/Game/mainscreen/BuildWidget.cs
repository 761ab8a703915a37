namespace MainUI;

/// <summary>
/// A builder on the main screen, who is locked, idle or busy. A busy builder has a countdown and, near the end of the job, a
/// button that finishes it for free.
/// </summary>
public partial class UI_Build
{
    private const float BusyHeight = 120, IdleHeight = 100;
    private const int AlwaysUnlocked = 1;

    private QueueData _data = null!;
    private TimeEvent? _timeEvent;
    private bool _wasUnlocked;

    public int m_ID => _data.m_ID;

    /// <summary>
    /// Sets the builder to show, and what clicks do in each of the builder's states. The actions receive the builder's ID.
    /// </summary>
    /// <param name="onFreeClick">Finishes the builder's job for free. This action receives the building's ID instead.</param>
    public void InitItem(
        QueueData data, Action<int> onLockedClick, Action<int> onBusyClick, Action<int> onIdleClick, Action<int> onFreeClick)
    {
        _data = data;
        m_HummerLock.Clicked.Set(() => onLockedClick(m_ID));
        m_Builder.Clicked.Set(() => onBusyClick(m_ID));
        m_Sleep.Clicked.Set(() => onIdleClick(m_ID));
        m_Free.Clicked.Set(() => onFreeClick(_data.m_Building!.m_InstanceID));
        Refresh();
    }

    public void Refresh()
    {
        bool isPermanent = _data.m_Config.Type == AlwaysUnlocked;
        bool isLocked = _data.m_Islocked;
        bool isBusy = _data.m_IsUsing;
        if (!isLocked) _wasUnlocked = true;

        m_Fr.Url = "ui://MainUI/" + GetFrameName(isPermanent, isLocked);
        Height = isBusy ? BusyHeight : IdleHeight;

        // A builder whose rent has expired is locked, but still finishes the current job.
        m_HummerLock.Visible = isLocked && !isBusy;
        m_Builder.Visible = isBusy;
        m_Sleep.Visible = !isLocked && !isBusy;
        // Permanent builders are blue, and rented ones yellow.
        m_Sleep.m_Blue.Visible = isPermanent;
        m_Sleep.m_Yellow.Visible = !isPermanent;
        Transition sleeping = isPermanent ? m_Sleep.m_t0 : m_Sleep.m_t1;
        SetLooping(sleeping, m_Sleep.Visible);

        RefreshJob();
    }

    private string GetFrameName(bool isPermanent, bool isLocked)
    {
        if (isPermanent) return "FrBlue";

        bool hasRentExpired = isLocked && _wasUnlocked;
        return hasRentExpired ? "FrGray" : "FrYellow";
    }

    private void RefreshJob()
    {
        BuildingData? building = _data.m_Building;
        m_Free.Visible = building is { IsFreeToFinish: true };
        // This animation lets the button for finishing the job pulse.
        SetLooping(m_t0, m_Free.Visible);
        SetCountdown(building?.Job?.Countdown);
        if (building == null) return;

        bool isRemoving = building.Job?.Kind == EMPropSpeedupType.Removing;
        string upgradeIcon = isRemoving ? "" : "<img src='icon-up' width='16' height='16'/>";
        m_Builder.m_Builder.Url = PathUtil.GetCommonIconURL(building.m_BuildingIcon);
        m_Builder.m_Lv.Text = $"Lv.{building.m_Level}{upgradeIcon}";
    }

    public void SetFlash() => m_Builder.m_t0.Play();

    /// <summary>Briefly shows how much longer a rented builder stays.</summary>
    public void ShowUnlockTime()
    {
        if (_data.m_UnlockTimeEvent is not { } rent) return;

        // If the animation is still playing after an earlier tap, stop it. Its callback ends the text updates for that tap.
        m_UnlockTime.m_Anim.Stop(callBack: true);
        Scope animationScope = Scope.Own(new Scope());
        rent.AddUpdateAction(UpdateUnlockTimeText, animationScope);
        m_UnlockTime.m_Anim.Play(animationScope.Dispose);
        UpdateUnlockTimeText(rent.m_Time);
    }

    protected override void OnDispose() => SetCountdown(null);

    private static void SetLooping(Transition transition, bool isPlaying)
    {
        if (!isPlaying)
            transition.Stop();
        else if (!transition.Playing)
            transition.Play(times: -1);
    }

    private void SetCountdown(TimeEvent? countdown)
    {
        if (countdown == _timeEvent) return;

        _timeEvent?.RemoveUpdateAction(UpdateTime);
        _timeEvent = countdown;
        if (countdown == null) return;

        countdown.AddUpdateAction(UpdateTime);
        UpdateTime(countdown.m_Time);
    }

    private void UpdateTime(int seconds) => m_Builder.m_Time.Text = Duration.Full(seconds);

    private void UpdateUnlockTimeText(int seconds) =>
        m_UnlockTime.m_UnlockTime.m_Time.Text = Duration.Full(seconds);
}
