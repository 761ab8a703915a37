using System.Numerics;
using UIPrefab;

namespace VelkGame;

/// <summary>The campaign map with its chapters. Tapping an unlocked chapter opens it.</summary>
public sealed class CampaignMap : MapScene
{
    private const float MarkerScale = 1.05f, PressedMarkerFactor = 0.8f, MistTransparency = 0.6f, FullTitleScale = 1.12f;
    private const double RefreshDelay = 0.5;

    /// <summary>Horizontal and vertical distance from the top left corner of a lock icon to the center of the icon.</summary>
    private const float LockCenter = 32;

    private readonly List<Region> _regions = [];

    /// <param name="onEnter">Called with the index of the chapter that the player wants to open.</param>
    public CampaignMap(Action<int> onEnter) : base(MapPlan.Load("campaign-plan"))
    {
        Name = "World";
        var mistLayer = new Node();
        Camera.Add(mistLayer);
        foreach ((Chapter chapter, MapPlan.Region land) in Map.chapterMap.Values.Zip(Plan.Chapters))
        {
            Region region = AddRegion(chapter, land, onEnter);
            if (!chapter.unlocked)
            {
                region.Mist = CreateMist(land);
                mistLayer.Add(region.Mist);
            }
        }

        Camera.LookAt(_regions[FarthestIndex].Land.CenterPoint);
        Camera.Tapped += point => EnterChapterAt(point, onEnter);
        Refresh();
    }

    private static WorldMap Map => WorldMap.Instance;

    private int FarthestIndex => Math.Clamp(Map.farestChapterIndex, 0, _regions.Count - 1);

    /// <summary>Updates the titles and locks of all chapters, and marks the farthest unlocked chapter with a flag.</summary>
    public void Refresh()
    {
        for (int i = 0; i < _regions.Count; i++) _regions[i].View.Refresh(_regions[i].Chapter, i == FarthestIndex);
    }

    /// <summary>Moves the camera to a chapter and hides the titles, to make room for the dungeons.</summary>
    /// <param name="onArrival">Called at the end of the camera's movement. Not called if the camera moves instantly.</param>
    public void GoTo(int chapterIndex, bool instantly, Action? onArrival = null)
    {
        SetTitlesShown(false, instantly);
        Vector3 center = _regions[chapterIndex].Land.CenterPoint;
        if (instantly)
            Camera.Locate(center);
        else
            Camera.LocateTo(center, onArrival);
    }

    /// <summary>Moves the camera back until the whole map is visible, and then reveals new chapters.</summary>
    public void GoBack()
    {
        SetTitlesShown(true, instantly: false);
        Region? newRegion = _regions.Find(region => region.Chapter.isNew);
        Camera.LocateBack(onArrival: RevealNewChapters, target: newRegion?.Land.CenterPoint);
    }

    /// <summary>Clears the mist from chapters that were unlocked recently.</summary>
    public void RevealNewChapters()
    {
        Region[] newRegions = [.. _regions.Where(region => region.Chapter.isNew)];
        if (newRegions.Length > 0) SoundManager.Instance.Play2DSound("ui_mist");
        foreach (Region region in newRegions)
        {
            region.Chapter.isNew = false;
            Node lockIcon = region.View.m_Lock;
            float x = lockIcon.X + LockCenter;
            float y = lockIcon.Y + LockCenter;
            Effect.Show(region.View, PVEDefine.EffectUnlockChapter, x, y);
            region.Mist?.FadeOut();
            region.Mist = null;
        }
        // The lock icons remain visible until the effect has begun.
        App.Current.After(RefreshDelay, Refresh, Scope, unscaled: true);
    }

    /// <summary>Returns the position of a dungeon on the canvas, or null if the map has no place for the dungeon.</summary>
    public Vector2? GetDungeonPosition(int chapterIndex, int dungeonIndex)
    {
        CityObject? marker = _regions[chapterIndex].Markers.ElementAtOrDefault(dungeonIndex);
        return marker == null ? null : Camera.WorldCamera.ToCanvas(marker.Position);
    }

    /// <summary>Shrinks a dungeon's marker on the map while the dungeon's button is pressed.</summary>
    public void SetDungeonPressed(int chapterIndex, int dungeonIndex, bool pressed)
    {
        CityObject? marker = _regions[chapterIndex].Markers.ElementAtOrDefault(dungeonIndex);
        marker?.Scale = pressed ? MarkerScale * PressedMarkerFactor : MarkerScale;
    }

    /// <summary>Returns the control that the tutorial highlights for a chapter.</summary>
    public Node? GetChapterItem(int chapterIndex) => _regions.ElementAtOrDefault(chapterIndex)?.View;

    protected override void OnUpdate(float seconds)
    {
        foreach (Region region in _regions)
        {
            Vector3 center = region.Land.CenterPoint;
            region.View.CenterOn(Camera.WorldCamera.ToCanvas(center));
            // Shrink the titles when the camera is far away, so that they don't overlap.
            float scale = Math.Min(Camera.WorldCamera.ScaleAt(center) / FullTitleScale, 1);
            region.View.SetScale(scale, scale);
        }
    }

    private Region AddRegion(Chapter chapter, MapPlan.Region land, Action<int> onEnter)
    {
        CityObject[] markers = [.. land.Places.Select(CreateMarker)];
        Array.ForEach(markers, FlatObjects.Add);

        var region = new Region(chapter, land, markers, UI_Chapter.CreateInstance());
        int index = _regions.Count;
        // Players usually tap the land to open a chapter, but the tutorial taps the title.
        region.View.Clicked.Set(() => EnterIfUnlocked(index, onEnter));
        _regions.Add(region);
        Camera.Add(region.View);
        return region;
    }

    private static CityObject CreateMarker(float[] position) =>
        new("dungeon-place", x: position[0], z: position[1], MarkerScale);

    private CityShadow CreateMist(MapPlan.Region land)
    {
        var coveredLand = new CityPlan.LockedLand(land.Name, land.Polygon, land.Mist);
        return new CityShadow(coveredLand, text: "", Camera.WorldCamera, MistTransparency);
    }

    private void EnterChapterAt(Vector3 point, Action<int> onEnter)
    {
        int index = _regions.FindIndex(region => region.Land.Contains(point));
        if (index >= 0) EnterIfUnlocked(index, onEnter);
    }

    private void EnterIfUnlocked(int index, Action<int> onEnter)
    {
        Chapter chapter = _regions[index].Chapter;
        if (chapter.unlocked)
            onEnter(index);
        else if (chapter.config.UnlockLv != 0)
            TipsUtil.OpenTips(Texts.LevelTooLowForChapter);
        else
            TipsUtil.OpenTips(Texts.FinishPreviousChapter);
    }

    private void SetTitlesShown(bool shown, bool instantly) =>
        _regions.ForEach(region => region.View.SetShown(shown, instantly));

    private sealed record Region(Chapter Chapter, MapPlan.Region Land, CityObject[] Markers, UI_Chapter View)
    {
        public CityShadow? Mist { get; set; }
    }
}
