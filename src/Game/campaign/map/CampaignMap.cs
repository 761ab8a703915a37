using System.Numerics;
using UIPrefab;

namespace VelkGame;

/// <summary>The land of the campaign with its chapters. A tap on an open one leads into it.</summary>
public sealed class CampaignMap : MapScene
{
    private const float PlaceScale = 1.05f, PressedScale = 0.8f, MistLight = 0.6f, UnitsOfFullTitles = 1.12f;
    private const double RefreshAfterUnlocking = 0.5;

    private readonly List<Region> _regions = [];

    /// <param name="enter">The player wants to go into a chapter of this place in their order.</param>
    public CampaignMap(Action<int> enter) : base(MapPlan.Load("campaign-plan"))
    {
        Name = "World";
        var mists = new Node();
        Camera.Add(mists);
        foreach ((Chapter chapter, MapPlan.Region land) in Map.chapterMap.Values.Zip(Plan.Chapters))
        {
            CityObject[] places =
                [.. land.Places.Select(place => new CityObject("dungeon-place", place[0], place[1], PlaceScale))];
            Array.ForEach(places, FlatObjects.Add);
            var region = new Region(chapter, land, places, UI_Chapter.CreateInstance());
            int index = _regions.Count;
            // Players tap the land; a lesson taps for them.
            region.View.Clicked.Set(() => Tap(index, enter));
            _regions.Add(region);
            Camera.Add(region.View);
            if (chapter.unlocked) continue;
            region.Mist = new CityShadow(new(land.Name, land.Polygon, land.Mist), "", Camera.WorldCamera, MistLight);
            mists.Add(region.Mist);
        }
        Camera.LookAt(_regions[Farthest].Land.CenterPoint);
        Camera.Tapped += point =>
        {
            int index = _regions.FindIndex(region => region.Land.Contains(point));
            if (index >= 0) Tap(index, enter);
        };
        Refresh();
    }

    private static WorldMap Map => WorldMap.Instance;

    private int Farthest => Math.Clamp(Map.farestChapterIndex, 0, _regions.Count - 1);

    /// <summary>Brings titles, locks and the flag up to date.</summary>
    public void Refresh()
    {
        for (int i = 0; i < _regions.Count; i++) _regions[i].View.Refresh(_regions[i].Chapter, i == Farthest);
    }

    /// <summary>Goes into a chapter: the titles make room for its dungeons.</summary>
    public void GoTo(int chapter, bool atOnce, Action? arrived = null)
    {
        ShowTitles(false, atOnce);
        Vector3 middle = _regions[chapter].Land.CenterPoint;
        if (!atOnce) Camera.LocateTo(middle, arrived);
        else Camera.Locate(middle);
    }

    /// <summary>Goes back to where the whole land can be seen, and shows there what has opened meanwhile.</summary>
    public void GoBack()
    {
        ShowTitles(true, atOnce: false);
        Camera.LocateBack(Unlock, _regions.Find(region => region.Chapter.isNew)?.Land.CenterPoint);
    }

    /// <summary>Lets the mist over new chapters part.</summary>
    public void Unlock()
    {
        if (_regions.Exists(region => region.Chapter.isNew)) SoundManager.Instance.Play2DSound("ui_mist");
        foreach (Region region in _regions.Where(region => region.Chapter.isNew))
        {
            region.Chapter.isNew = false;
            Effect.Show(region.View, PVEDefine.EffectUnlockChapter, region.View.m_Lock.X + 32, region.View.m_Lock.Y + 32);
            region.Mist?.FadeOut();
            region.Mist = null;
        }
        App.Current.After(RefreshAfterUnlocking, Refresh, Scope, unscaled: true);
    }

    /// <summary>Where a dungeon's place lies on the canvas; null if the land has none for it.</summary>
    public Vector2? PlaceOf(int chapter, int dungeon) =>
        _regions[chapter].Places.ElementAtOrDefault(dungeon) is { } place ? Camera.WorldCamera.ToCanvas(place.Position) : null;

    /// <summary>A place gives way under the finger.</summary>
    public void Press(int chapter, int dungeon, bool pressed)
    {
        if (_regions[chapter].Places.ElementAtOrDefault(dungeon) is { } place)
            place.Scale = pressed ? PlaceScale * PressedScale : PlaceScale;
    }

    /// <summary>What the tutorial points at for a chapter.</summary>
    public Node? GetChapterItem(int chapter) => _regions.ElementAtOrDefault(chapter)?.View;

    protected override void OnUpdate(float seconds)
    {
        foreach ((_, MapPlan.Region land, _, UI_Chapter view) in _regions)
        {
            view.StandAt(Camera.WorldCamera.ToCanvas(land.CenterPoint));
            // Far away, where the land is narrower, two titles still find room beside each other.
            float scale = Math.Min(Camera.WorldCamera.ScaleAt(land.CenterPoint) / UnitsOfFullTitles, 1);
            view.SetScale(scale, scale);
        }
    }

    private void Tap(int index, Action<int> enter)
    {
        Chapter chapter = _regions[index].Chapter;
        if (chapter.unlocked) enter(index);
        else TipsUtil.OpenTips(chapter.config.UnlockLv != 0 ? Texts.LevelTooLowForChapter : Texts.FinishPreviousChapter, true);
    }

    private void ShowTitles(bool shown, bool atOnce) => _regions.ForEach(region => region.View.Show(shown, atOnce));

    private sealed record Region(Chapter Chapter, MapPlan.Region Land, CityObject[] Places, UI_Chapter View)
    {
        public CityShadow? Mist { get; set; }
    }
}
