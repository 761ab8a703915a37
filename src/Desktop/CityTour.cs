using System.Numerics;
using Common;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>
/// Shows a city full of buildings for the benchmark. A simulated player keeps dragging, zooming and tapping buildings.
/// </summary>
internal sealed class CityTour : Node
{
    private const int Level = 9, Castle = (int)EMBuildingType.MainCastle, PlotCount = 10, FirstField = 101, FieldCount = 12;
    private const float CycleSeconds = 5, DragEnd = 1.5f, ZoomEnd = 2.5f, TapInterval = 0.25f;

    private readonly Gestures _gestures = App.Current.Gestures;
    private float _time, _secondsSinceTap;
    private Vector2 _finger = new(375, 700);
    private int _buildingIndex;

    public CityTour()
    {
        LocalizationManager.Instance.Init();
        PlayerContext.BeginSession();
        CityData city = PlayerContext.Instance.cityData;
        city.SaveBuildingData(CreateBuildings());
        city.SaveQueueData([]);
        city.InitCityData();
        Add(new CityScene());
    }

    protected override void OnUpdate(float seconds)
    {
        float previousTime = _time;
        _time = (_time + seconds) % CycleSeconds;
        bool isNewCycle = _time < previousTime;
        if (isNewCycle) _gestures.TouchStarted.Raise(CreateTouch());

        if (_time < DragEnd)
        {
            Drag();
        }
        else if (_time < ZoomEnd)
        {
            Zoom(seconds);
        }
        else
        {
            _secondsSinceTap += seconds;
            if (_secondsSinceTap > TapInterval) Tap();
        }
    }

    private static List<Building> CreateBuildings()
    {
        EMBuildingType[] fieldTypes = [EMBuildingType.Farmland, EMBuildingType.Mine, EMBuildingType.Citizenhouse];
        var buildings = new List<Building>();
        // The plots of the main buildings have the same numbers as their building types.
        for (int plot = 1; plot <= PlotCount; plot++)
            buildings.Add(CreateBuilding(plot, type: plot, plot == Castle ? Level + 1 : Level));
        for (int i = 0; i < FieldCount; i++)
            buildings.Add(CreateBuilding(FirstField + i, (int)fieldTypes[i % fieldTypes.Length], Level));
        return buildings;

        static Building CreateBuilding(int plot, int type, int level) =>
            new() { id = plot, baseId = plot, buildingId = type, level = level };
    }

    private void Drag()
    {
        _finger = new Vector2(375 + 300 * MathF.Sin(_time * 5), 700 + 300 * MathF.Cos(_time * 3));
        _gestures.TouchHeld.Raise(CreateTouch());

        bool isAlmostOver = _time > DragEnd - 0.05f;
        if (isAlmostOver) _gestures.TouchEnded.Raise(CreateTouch());
    }

    /// <summary>Zooms in, and then out again.</summary>
    private void Zoom(float seconds)
    {
        bool zoomsIn = _time < (DragEnd + ZoomEnd) / 2;
        float spreadSpeed = zoomsIn ? 1500 : -1500;
        _gestures.Pinched.Raise(new Gesture(Fingers: 2, new Vector2(375, 667), Delta: default, Target: null)
        {
            Spread = 1000,
            SpreadDelta = spreadSpeed * seconds,
        });
    }

    private void Tap()
    {
        _secondsSinceTap = 0;
        _buildingIndex = (_buildingIndex + 1) % (PlotCount + FieldCount);
        // The first buildings are on the plots 1 to 10, and the fields on the plots from 101 on.
        int fieldIndex = _buildingIndex - PlotCount;
        int plot = fieldIndex < 0 ? _buildingIndex + 1 : FirstField + fieldIndex;
        BuildingItem? building = PlayerContext.Instance.cityModel.m_CityView?.GetBuildingItemByAddress(plot);

        // Skip locked buildings. Tapping one would open a message, but the benchmark doesn't load the screen that shows it.
        if (building?.m_Data.m_BuildingLockState is EMBuildingLockState.Locked or EMBuildingLockState.NotOpen) return;

        _gestures.Tapped.Raise(CreateTouch(building));
    }

    private Gesture CreateTouch(Node? target = null) => new(Fingers: 1, _finger, Delta: default, target);
}
