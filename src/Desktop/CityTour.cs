using System.Numerics;
using Common;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>A full city with a simulated player who keeps dragging, zooming and tapping buildings. For benchmarks.</summary>
internal sealed class CityTour : Node
{
    private const int Level = 9, Castle = (int)EMBuildingType.MainCastle, Plots = 10, FirstField = 101, Fields = 12;
    private const float Round = 5, DragUntil = 1.5f, ZoomUntil = 2.5f, TapEvery = 0.25f;

    private readonly Gestures _hands = App.Current.Gestures;
    private float _time, _tapped;
    private Vector2 _finger = new(375, 700);
    private int _building;

    public CityTour()
    {
        LocalizationManager.Instance.Init();
        PlayerContext.BeginSession();
        CityData city = PlayerContext.Instance.cityData;
        EMBuildingType[] onFields = [EMBuildingType.Farmland, EMBuildingType.Mine, EMBuildingType.Citizenhouse];
        city.SaveBuildingData(
        [
            .. Enumerable.Range(1, Plots).Select(plot => New(plot, plot, plot == Castle ? Level + 1 : Level)),
            .. Enumerable.Range(0, Fields).Select(i => New(FirstField + i, (int)onFields[i % onFields.Length], Level)),
        ]);
        city.SaveQueueData([]);
        city.InitCityData();
        Add(new CityScene());

        static Building New(int plot, int type, int level) =>
            new() { id = plot, baseId = plot, buildingId = type, level = level };
    }

    protected override void OnUpdate(float seconds)
    {
        float before = _time;
        _time = (_time + seconds) % Round;
        if (_time < before) _hands.TouchStarted.Raise(new Gesture(1, _finger, default, null));
        if (_time < DragUntil) Drag();
        else if (_time < ZoomUntil) _hands.Pinched.Raise(new Gesture(2, new Vector2(375, 667), default, null)
        {
            Spread = 1000, SpreadDelta = 1500 * seconds * (_time < (DragUntil + ZoomUntil) / 2 ? 1 : -1),
        });
        else if ((_tapped += seconds) > TapEvery) Tap();
    }

    private void Drag()
    {
        _finger = new Vector2(375 + 300 * MathF.Sin(_time * 5), 700 + 300 * MathF.Cos(_time * 3));
        _hands.TouchHeld.Raise(new Gesture(1, _finger, default, null));
        if (_time > DragUntil - 0.05f) _hands.TouchEnded.Raise(new Gesture(1, _finger, default, null));
    }

    private void Tap()
    {
        _tapped = 0;
        _building = (_building + 1) % (Plots + Fields);
        int address = _building < Plots ? _building + 1 : FirstField + _building - Plots;
        BuildingItem? building = PlayerContext.Instance.cityModel.m_CityView?.GetBuildingItemByAddress(address);
        // Locked buildings would show a message, but the screen for messages doesn't exist here.
        if (building?.m_Data.m_BuildingLockState is EMBuildingLockState.Locked or EMBuildingLockState.NotOpen) return;
        _hands.Tapped.Raise(new Gesture(1, _finger, default, building));
    }
}
