namespace UIPrefab;

/// <summary>A technology in one of the academy's trees.</summary>
public partial class UI_ResearchItem
{
    private readonly JobCountdown _countdown = new();

    /// <summary>Shows the technology's level, and whether it can be researched.</summary>
    internal void Show(ResearchData technology)
    {
        bool isFull = technology.m_Level >= technology.m_TopLevel, isReady = technology.RequirementAllQualified;
        ResearchInstituteData? academy = PlayerContext.Instance.cityData.m_ResearchInstituteData;
        bool isRunning = academy?.m_CurrResearchData == technology;
        _countdown.SetJob(isRunning ? academy!.Work : null);
        string level = $"{technology.m_Level}/{technology.m_TopLevel}";
        m_Icon.Icon = technology.m_Icon;
        m_state.SelectedPage = technology.m_Islocked ? "locked" : isRunning ? "researching" : isFull ? "full"
            : isReady ? "ready" : "waiting";
        m_IconBG.Grayed = technology.m_Islocked;
        m_LevelText.Text =
            technology.m_Islocked ? $"[color=#9AB3C3FF]{level}[/color]"
            : isFull ? $"[color=#FFE300FF]{Localize(Texts.CityTopLevel)}[/color]"
            : $"[color=#{(isReady || isRunning ? "FFFFFFFF" : "FF6A5CFF")}]{technology.m_Level}[/color]"
                + $"/[color=#FFE300FF]{technology.m_TopLevel}[/color]";
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        _countdown.Update(m_Time);
    }
}

/// <summary>
/// The two trees of the academy. The line between two technologies lights up when the first one has reached the level that the
/// second one requires.
/// </summary>
public partial class UI_UIPanelChooseTech
{
    private const double LightUpSeconds = 0.6;

    private readonly List<(ResearchData Technology, UI_ResearchItem Item)> _items = [];
    private readonly List<(Image Light, int Technology, int Level)> _lines = [];

    /// <summary>Called with the technology that the player taps.</summary>
    internal Action<ResearchData> TechnologyTapped { get; set; } = _ => { };

    /// <summary>Finds the item at a position in a tree.</summary>
    internal Node? FindItem(EMResearchType tree, string position) => GetPositions(tree).Child(position)?.Children.FirstOrDefault();

    internal void Refresh()
    {
        foreach ((ResearchData technology, UI_ResearchItem item) in _items) item.Show(technology);
        foreach ((Image light, int technology, int level) in _lines)
        {
            bool isLit = PlayerContext.Instance.cityData.GetResearchLevelByID(technology) >= level;
            if (isLit && light.Fill == 0)
                Tween.To(light.Fill = 0.01f, 1, LightUpSeconds, fill => light.Fill = fill).OwnedBy(Scope);
        }
    }

    protected override void OnBuilt()
    {
        base.OnBuilt();
        CreateItems(EMResearchType.Military, m_MilitaryTree);
        CreateItems(EMResearchType.Development, m_DevelopTree);
    }

    private Node GetPositions(EMResearchType tree) => tree == EMResearchType.Military ? m_MilitaryNodeGroup : m_DevelopNodeGroup;

    /// <summary>Creates the items of a tree. The line between two of them is named after their positions.</summary>
    private void CreateItems(EMResearchType type, Node tree)
    {
        List<ResearchData> technologies = PlayerContext.Instance.cityData.GetResearchDataListByType(type);
        foreach (ResearchData technology in technologies)
        {
            if (GetPositions(type).Child($"{technology.m_Node}") is not { } place) continue;
            var item = UI_ResearchItem.CreateInstance();
            item.Clicked.Set(() => TechnologyTapped(technology));
            place.Add(item);
            _items.Add((technology, item));
            foreach (IntInt need in technology.m_PreNodeLevel)
            {
                int foot = technologies.Find(other => other.m_ID == need.m_Key)?.m_Node ?? 0;
                if (tree.Child($"Line{foot}_{technology.m_Node}") is Image light)
                    _lines.Add((light, need.m_Key, need.m_Value));
            }
        }
    }
}
