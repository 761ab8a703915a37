using static VelkGame.GuideFace;

namespace VelkGame.Content;

/// <summary>The speaker of a line and their facial expression.</summary>
readonly record struct Speaker(int Role, GuideFace Face = GuideFace.None)
{
    public Speaker Is(GuideFace face) => this with { Face = face };
}

/// <summary>
/// The dialogues of the saga. They define who speaks each line. The key of the text is "saga-" with the name of the dialogue and
/// the number of the line.
/// </summary>
static class GuideSaga
{
    /// <summary>Tuva draws the maps and guides the player.</summary>
    public const int TuvaRole = 20600;

    private static readonly Speaker Narrator = default, Boss = new(-1), Brand = new(2001), Runa = new(2002), Eskil = new(2003),
        Solveig = new(2004), Hafdis = new(2005), Kettil = new(2006), Asgrim = new(2007), Bjorn = new(2008), Ingrid = new(2009),
        Jokul = new(2010), Embla = new(2011), Gerda = new(2012), Liv = new(2013), Dagny = new(2014), Unn = new(2015),
        Askel = new(2016),
        Sindre = new(2017), Ivar = new(2018), Sunniva = new(2019), Isgerd = new(2020);

    /// <summary>Heroes who help in the very first fight, in the order of their positions.</summary>
    public static readonly Speaker[] Guests = [Solveig, Brand, Runa, Eskil, Hafdis];

    /// <summary>
    /// Dialogues of each chapter: before its first fight, before its boss, and after the boss has been defeated.
    /// </summary>
    private static readonly (Speaker[] Begin, Speaker[] Boss, Speaker[] After)[] Chapters =
    [
        ([Tuva(), Bjorn.Is(Bold), Gerda.Is(Wow)], [Boss.Is(Worry), Tuva(Wow), Boss, Solveig.Is(Bold)],
            [Narrator, Boss, Tuva(Glad), Solveig]),
        ([Eskil, Liv.Is(Wink), Bjorn.Is(Bold)], [Boss, Liv.Is(Wow), Boss], [Narrator, Eskil, Tuva(Worry), Eskil]),
        ([Jokul, Tuva(Bold), Jokul.Is(Worry)], [Boss.Is(Bold), Kettil.Is(Wink), Boss.Is(Worry)], [Narrator, Jokul, Boss, Tuva()]),
        ([Embla, Ivar, Tuva(Worry)], [Boss, Embla, Boss, Embla.Is(Bold)], [Narrator, Tuva(), Ivar]),
        ([Brand.Is(Wow), Asgrim.Is(Wink), Brand], [Boss.Is(Bold), Brand, Boss.Is(Worry)], [Narrator, Tuva(Wow), Asgrim, Brand]),
        ([Hafdis, Unn, Tuva(Wink)], [Boss.Is(Glad), Hafdis.Is(Wink), Boss], [Narrator, Boss, Hafdis, Unn]),
        ([Ingrid, Runa, Tuva(Worry)], [Boss.Is(Worry), Ingrid, Boss.Is(Bold)], [Narrator, Boss, Runa, Boss]),
        ([Askel.Is(Worry), Isgerd, Tuva(Worry), Sunniva], [Boss.Is(Worry), Sunniva, Tuva(Wow), Sunniva.Is(Wink)],
            [Narrator, Boss, Isgerd]),
        ([Dagny, Sindre.Is(Wink), Tuva()], [Boss.Is(Bold), Dagny.Is(Wow), Boss], [Narrator, Boss, Sindre]),
        ([Tuva(Wow), Solveig, Runa.Is(Wow), Bjorn.Is(Glad)], [Boss, Solveig, Narrator, Boss],
            [Boss.Is(Worry), Tuva(), Boss, Embla.Is(Glad)]),
    ];

    private static readonly Speaker[] Ending =
        [Narrator, Narrator, Narrator, Tuva(Glad), Solveig, Tuva(Worry), Narrator];

    public static IEnumerable<(string Name, Speaker[] Lines)> Talks =>
    [
        ("opening", [Narrator, Narrator, Narrator, Narrator, Narrator]),
        ("four-ride-on", [Brand, Hafdis.Is(Bold), Solveig, Tuva(Worry)]),
        .. CampaignChapter.All.SelectMany(chapter =>
        {
            (Speaker[] begin, Speaker[] boss, Speaker[] after) = Chapters[chapter.Number - 1];
            return new[] { Talk("chapter", begin), Talk("boss", boss), Talk("after", after) };

            (string, Speaker[]) Talk(string name, Speaker[] lines) =>
                ($"{name}-{chapter.Number}", [.. lines.Select(who => who.Role == Boss.Role ? who with { Role = chapter.BossId } : who)]);
        }),
        ("ending", Ending),
    ];

    private static Speaker Tuva(GuideFace face = None) => new(TuvaRole, face);
}
