using System.Numerics;
using UIPrefab;

namespace VelkGame;

/// <summary>
/// Shows labels below a building, and bubbles above it that the player can tap. The labels show the building's name and level,
/// the time left for its current job, or why it's locked. Labels and bubbles have the same size at any camera height.
/// </summary>
public sealed class BuildingDetailItem : Node
{
    private const float BarLength = 118, MinBarLength = 30, FadeSeconds = 0.2f;

    /// <summary>Value of <see cref="_shownSeconds"/> if the current job's time hasn't been shown yet.</summary>
    private const int NotShownYet = -1;

    private readonly BuildingItem _item;
    private readonly UI_BuildingTitle _parts = UI_BuildingTitle.CreateInstance();
    private Action? _tutorialAction;
    private Tween? _shake;
    private TimedJob? _job;
    private int _shownSeconds = NotShownYet;
    private Node? _visibleLabel;

    public BuildingDetailItem(BuildingItem item)
    {
        Name = "BuildingTitle";
        _item = item;
        Add(_parts);

        _parts.m_CollectIcon.Icon = Building.m_BuildingType switch
        {
            EMBuildingType.Mine => "icon-ore",
            EMBuildingType.Citizenhouse => "icon-people",
            EMBuildingType.HeroTrainingCamp => "icon-heroes",
            EMBuildingType.SoldierTrainingCamp => "icon-soldiers",
            _ => "icon-food",
        };

        _parts.m_Free.Clicked.Add(OnFreeClick);
        // The button may move under a finger that has just tapped the building. An accidental tap could finish a removal.
        _parts.m_Free.IgnoresHastyClicks = true;
        _parts.m_Help.Clicked.Add(OnHelpClick);
        _parts.m_Collect.Clicked.Add(() => Model.OnClickCollect(Building));
        _parts.m_Lock.Clicked.Add(() => Model.OnTap(_item));
    }

    /// <summary>Position of the bubbles on the canvas.</summary>
    public Vector2 BubblePosition
    {
        get
        {
            (float x, float y) = _parts.m_FloatGroup.LocalToGlobal(0, -44);
            return new Vector2(x, y);
        }
    }

    private BuildingData Building => _item.m_Data;
    private static CityModel Model => PlayerContext.Instance.cityModel;

    private bool IsFree => _tutorialAction != null || Building.IsFreeToFinish;

    private bool CanRequestHelp => Model.RequestHelp != null && !Building.IsHelpRequested
        && Building is { m_BuildingBuildState: EMBuildingBuildState.InUpgrading } or ResearchInstituteData { IsWorking: true };

    public void Refresh()
    {
        _job = Building.CurrentJob;
        Visible = Building.m_BuildingType != EMBuildingType.WorkShop;
        RefreshLock();
        RefreshLabels();
        RefreshJob();
        RefreshBubbles();
    }

    /// <summary>
    /// Shows the button for finishing a job for free. Until the tutorial step ends, tapping the button runs the given action
    /// instead.
    /// </summary>
    public void ShowFreeBtn(Action action, Scope tutorialStep)
    {
        _tutorialAction = action;
        tutorialStep.OnEnd(() => _tutorialAction = null);
        Refresh();
    }

    /// <summary>Highlights the countdown after it has been shortened.</summary>
    public void SetFlash() => _parts.m_flash.Play();

    protected override void OnUpdate(float seconds)
    {
        MoveBubbles();
        MoveLabels();
        FadeLabel(_parts.m_NameLvBG, seconds);
        FadeLabel(_parts.m_LevelBG, seconds);

        if (_job != null && _job.SecondsLeft != _shownSeconds)
            ShowTime(_job);
    }

    /// <summary>Keeps the bubbles above the roof, where they float up and down.</summary>
    private void MoveBubbles()
    {
        // The ID varies the timing, so that the bubbles of different buildings don't move in sync.
        float swing = 4 * (float)Math.Sin(App.Current.Clock.FrameTime * 2 + Building.m_InstanceID);
        _parts.m_FloatGroup.SetPosition(0, _item.RoofY + swing);
    }

    /// <summary>Keeps the labels below the front corner of the plot, and centers those whose width can change.</summary>
    private void MoveLabels()
    {
        float nameY = _item.Area.FrontEdge + 22;
        float jobAndLockY = nameY - 18;
        _parts.m_NameLvGroup.Y = nameY;
        _parts.m_BuildTime.Y = jobAndLockY;
        _parts.m_Lock.Y = jobAndLockY;
        _parts.m_Lock.X = -_parts.m_Lock.Width / 2;
        _parts.m_NameLvBG.X = -_parts.m_NameLvBG.Width / 2;
    }

    /// <summary>Fades a label in if it should be visible, and out if not.</summary>
    private void FadeLabel(Node label, float seconds)
    {
        float change = seconds / FadeSeconds;
        bool isVisible = label == _visibleLabel;
        label.Alpha = Math.Clamp(label.Alpha + (isVisible ? change : -change), 0, 1);
    }

    private void RefreshLock()
    {
        EMBuildingLockState state = Building.m_BuildingLockState;
        _parts.m_Lock.Visible = state != EMBuildingLockState.Unlocked;
        _parts.m_LockText.Text = state switch
        {
            EMBuildingLockState.Locked => Localize(Texts.OpensAtCastleLevel, Building.m_UnlockLevel),
            EMBuildingLockState.NeedUnlock => Texts.ReadyToOpen,
            _ => Texts.ComingSoon,
        };
        // Draw attention to a building that can be unlocked now.
        SetLockShaking(state == EMBuildingLockState.NeedUnlock);
    }

    /// <summary>Refreshes two labels: one with the building's name and level, and a small one with only the level.</summary>
    private void RefreshLabels()
    {
        _visibleLabel = ChooseVisibleLabel();
        _parts.m_NameLvGroup.Visible = Building.m_BuildingLockState == EMBuildingLockState.Unlocked && _job == null;

        _parts.m_Name.Text = Building.m_BuildingName;
        _parts.m_NameLevel.PlainText = CityTexts.FormatLevel(Building.m_Level);
        _parts.m_Level.PlainText = $"{Building.m_Level}";

        // Both labels contain an icon for buildings that can be upgraded.
        bool canUpgrade = Building.m_BuildingBuildState == EMBuildingBuildState.Normal && Building.BuildingCanUpgrade;
        _parts.m_NameInUpgrade.Visible = canUpgrade;
        _parts.m_InUpgrade.Visible = canUpgrade;
    }

    /// <summary>
    /// Returns which of the two labels to show: the one with the name or the small one. Returns null to hide both.
    /// </summary>
    private Node? ChooseVisibleLabel()
    {
        if (_item.IsSelected) return _parts.m_NameLvBG;

        bool isCameraNear = Model.m_CameraCtrl is { m_CameraState: EMCityCameraState.Near, m_IsInEnlarge: false };
        if (!isCameraNear) return null;

        // Resource buildings don't show their names, because there are several of each kind.
        return CityRules.IsResourceBuilding(Building.m_BuildingType) ? _parts.m_LevelBG : _parts.m_NameLvBG;
    }

    /// <summary>Shows the icon of the current job. The next frame adds the time left.</summary>
    private void RefreshJob()
    {
        _parts.m_BuildTime.Visible = _job != null;
        _parts.m_Icon.Icon = GetJobIcon(Building);
        _shownSeconds = NotShownYet;
    }

    private static string GetJobIcon(BuildingData building)
    {
        if (building.Job is { } construction)
            return construction.Kind == EMPropSpeedupType.Removing ? "icon-cross" : "icon-hammer";
        return building is ResearchInstituteData ? "icon-scroll" : "icon-sword";
    }

    /// <summary>Shows only the most important bubble, or none.</summary>
    private void RefreshBubbles()
    {
        _parts.m_Free.Visible = IsFree;
        _parts.m_Help.Visible = !IsFree && CanRequestHelp;
        _parts.m_Collect.Visible = !IsFree && !CanRequestHelp && Building.HasSomethingToCollect;
    }

    private void ShowTime(TimedJob job)
    {
        int secondsLeft = job.SecondsLeft;
        _shownSeconds = secondsLeft;
        _parts.m_Time.PlainText =
            secondsLeft >= 3600 ? Duration.Short(secondsLeft) : Duration.Clock(secondsLeft, showHours: false);
        _parts.m_Done.Width = Math.Clamp(BarLength * (float)job.Progress, MinBarLength, BarLength);
        _parts.m_FreeTime.Text = job.NeedsBuilder ? DescribeTimeUntilFree(secondsLeft - job.FreeTime) : job.Name;
    }

    /// <summary>
    /// Describes how soon the job can be finished for free. Returns an empty string if that takes an hour or more, or is already
    /// possible.
    /// </summary>
    private static string DescribeTimeUntilFree(int seconds)
    {
        if (seconds is < 1 or >= 3600) return "";
        if (seconds < 60) return Duration.Full(seconds);
        return Localize(Texts.FreeIn, CityUtil.GetMinutes(seconds));
    }

    private void OnFreeClick()
    {
        Action? tutorialAction = _tutorialAction;
        _tutorialAction = null;
        // The buttons around a different building may still be open.
        Model.CloseAllItemFunctionBtn();

        if (tutorialAction != null)
            tutorialAction();
        else
            Model.OnClickFreeBtn(Building.m_InstanceID);
    }

    private void OnHelpClick()
    {
        Building.IsHelpRequested = true;
        Model.RequestHelp?.Invoke(Building);
        Refresh();
    }

    /// <summary>Starts or stops shaking the lock.</summary>
    private void SetLockShaking(bool isShaking)
    {
        bool wasShaking = _shake != null;
        if (isShaking == wasShaking) return;

        _shake?.Dispose();
        _shake = null;
        _parts.m_LockAnim.Rotation = 0;
        if (!isShaking) return;

        // The animation needs a vector, but the lock only has one angle.
        var maxAngle = new Vector2(45, 0);
        _shake = Tween.Punch(maxAngle, seconds: 2, angle => _parts.m_LockAnim.Rotation = angle.X, vibrations: 3, elasticity: 0.4f)
            .Loops(-1, LoopKind.Restart).OwnedBy(Scope);
    }
}
