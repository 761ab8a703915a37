namespace UIPrefab;

/// <summary>A technology in one of the academy's trees.</summary>
public partial class UI_ResearchItem
{
    private const string White = "FFFFFFFF", Red = "FF6A5CFF", Gray = "9AB3C3FF", Yellow = "FFE300FF";

    private readonly JobCountdown _countdown = new();

    /// <summary>Shows the technology's level, and whether it can be researched.</summary>
    internal void Show(ResearchData technology)
    {
        ResearchInstituteData? academy = PlayerContext.Instance.cityData.m_ResearchInstituteData;
        bool isRunning = academy?.m_CurrResearchData == technology;
        _countdown.SetJob(isRunning ? academy!.Work : null);

        string state = GetState(technology, isRunning);
        m_state.SelectedPage = state;
        m_Icon.Icon = technology.m_Icon;
        m_IconBG.Grayed = technology.m_Islocked;
        m_LevelText.Text = FormatLevel(technology, levelColor: state == "waiting" ? Red : White);
    }

    /// <summary>Returns the name of the layout's page for the technology's state.</summary>
    private static string GetState(ResearchData technology, bool isRunning)
    {
        if (technology.m_Islocked) return "locked";
        if (isRunning) return "researching";
        if (technology.m_Level >= technology.m_TopLevel) return "full";
        return technology.RequirementAllQualified ? "ready" : "waiting";
    }

    private static string FormatLevel(ResearchData technology, string levelColor)
    {
        int level = technology.m_Level, maxLevel = technology.m_TopLevel;
        if (technology.m_Islocked) return $"[color=#{Gray}]{level}/{maxLevel}[/color]";
        if (level >= maxLevel) return $"[color=#{Yellow}]{Localize(Texts.CityTopLevel)}[/color]";
        return $"[color=#{levelColor}]{level}[/color]/[color=#{Yellow}]{maxLevel}[/color]";
    }

    protected override void OnUpdate(float seconds)
    {
        base.OnUpdate(seconds);
        _countdown.Update(m_Time);
    }
}

/// <summary>
/// Shows the two trees of the academy. The line between two technologies lights up when the first one has reached the level that
/// the second one requires.
/// </summary>
public partial class UI_UIPanelChooseTech
{
    private const double LightUpSeconds = 0.6;

    private readonly List<(ResearchData Technology, UI_ResearchItem Item)> _items = [];
    private readonly List<(Image Line, int Technology, int RequiredLevel)> _lines = [];

    /// <summary>Called with the technology that the player taps.</summary>
    internal Action<ResearchData> TechnologyTapped { get; set; } = _ => { };

    /// <summary>Finds a technology's item by its position in one of the two trees.</summary>
    internal Node? FindItem(EMResearchType tree, string position) =>
        GetTreeNode(tree).Child(position)?.Children.FirstOrDefault();

    internal void Refresh()
    {
        foreach ((ResearchData technology, UI_ResearchItem item) in _items)
            item.Show(technology);

        foreach ((Image line, int technology, int requiredLevel) in _lines)
        {
            bool isReached = PlayerContext.Instance.cityData.GetResearchLevelByID(technology) >= requiredLevel;
            bool isDark = line.Fill == 0;
            if (isReached && isDark)
                LightUp(line);
        }
    }

    protected override void OnBuilt()
    {
        base.OnBuilt();
        CreateItems(EMResearchType.Military, m_MilitaryTree);
        CreateItems(EMResearchType.Development, m_DevelopTree);
    }

    private void LightUp(Image line)
    {
        // Start above 0, so that Refresh doesn't start the animation again.
        const float start = 0.01f;
        line.Fill = start;
        Tween.To(start, 1, LightUpSeconds, fill => line.Fill = fill).OwnedBy(Scope);
    }

    /// <summary>Returns the node that contains all positions of a technology tree.</summary>
    private Node GetTreeNode(EMResearchType tree) => tree == EMResearchType.Military ? m_MilitaryNodeGroup : m_DevelopNodeGroup;

    /// <summary>Adds an item to a technology tree for each of its technologies.</summary>
    /// <param name="lineGroup">The node that contains the lines between the technologies.</param>
    private void CreateItems(EMResearchType type, Node lineGroup)
    {
        List<ResearchData> technologies = PlayerContext.Instance.cityData.GetResearchDataListByType(type);
        foreach (ResearchData technology in technologies)
        {
            if (GetTreeNode(type).Child($"{technology.m_Node}") is not { } position) continue;

            var item = UI_ResearchItem.CreateInstance();
            item.Clicked.Set(() => TechnologyTapped(technology));
            position.Add(item);
            _items.Add((technology, item));
            FindLines(technology, technologies, lineGroup);
        }
    }

    /// <summary>
    /// Finds the lines that lead to a technology from its prerequisites. The line from position 1 to position 3 is called
    /// "Line1_3".
    /// </summary>
    private void FindLines(ResearchData technology, List<ResearchData> technologies, Node lineGroup)
    {
        foreach (IntInt prerequisite in technology.m_PreNodeLevel)
        {
            (int requiredId, int requiredLevel) = (prerequisite.m_Key, prerequisite.m_Value);
            ResearchData? required = technologies.Find(other => other.m_ID == requiredId);
            if (lineGroup.Child($"Line{required?.m_Node}_{technology.m_Node}") is Image line)
                _lines.Add((line, requiredId, requiredLevel));
        }
    }
}
