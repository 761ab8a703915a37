using static VelkGame.GuideFace;

namespace VelkGame.Content;

/// <summary>The speaker of a line of dialogue, with their facial expression.</summary>
readonly record struct Speaker(int Role, GuideFace Face = GuideFace.None)
{
    public Speaker With(GuideFace face) => this with { Face = face };
}

/// <summary>
/// Defines who speaks each line of the saga's dialogues. The text key of a line consists of "saga-", the name of the dialogue and
/// the number of the line.
/// </summary>
static class GuideSaga
{
    /// <summary>Role ID of Tuva, who draws the maps and guides the player.</summary>
    public const int TuvaRole = 20600;

    private static readonly Speaker Narrator = default, Boss = new(-1), Brand = new(2001), Runa = new(2002), Eskil = new(2003),
        Solveig = new(2004), Hafdis = new(2005), Kettil = new(2006), Asgrim = new(2007), Bjorn = new(2008), Ingrid = new(2009),
        Jokul = new(2010), Embla = new(2011), Gerda = new(2012), Liv = new(2013), Dagny = new(2014), Unn = new(2015),
        Askel = new(2016),
        Sindre = new(2017), Ivar = new(2018), Sunniva = new(2019), Isgerd = new(2020);

    /// <summary>Heroes that the player borrows for the very first fight, in the order of their positions.</summary>
    public static readonly Speaker[] Guests = [Solveig, Brand, Runa, Eskil, Hafdis];

    /// <summary>
    /// Dialogues for each chapter: before its first fight, before the boss fight, and after the boss has been defeated.
    /// </summary>
    private static readonly (Speaker[] Begin, Speaker[] Boss, Speaker[] After)[] Chapters =
    [
        ([Tuva(), Bjorn.With(Bold), Gerda.With(Wow)], [Boss.With(Worry), Tuva(Wow), Boss, Solveig.With(Bold)],
            [Narrator, Boss, Tuva(Glad), Solveig]),
        ([Eskil, Liv.With(Wink), Bjorn.With(Bold)], [Boss, Liv.With(Wow), Boss], [Narrator, Eskil, Tuva(Worry), Eskil]),
        ([Jokul, Tuva(Bold), Jokul.With(Worry)], [Boss.With(Bold), Kettil.With(Wink), Boss.With(Worry)],
            [Narrator, Jokul, Boss, Tuva()]),
        ([Embla, Ivar, Tuva(Worry)], [Boss, Embla, Boss, Embla.With(Bold)], [Narrator, Tuva(), Ivar]),
        ([Brand.With(Wow), Asgrim.With(Wink), Brand], [Boss.With(Bold), Brand, Boss.With(Worry)],
            [Narrator, Tuva(Wow), Asgrim, Brand]),
        ([Hafdis, Unn, Tuva(Wink)], [Boss.With(Glad), Hafdis.With(Wink), Boss], [Narrator, Boss, Hafdis, Unn]),
        ([Ingrid, Runa, Tuva(Worry)], [Boss.With(Worry), Ingrid, Boss.With(Bold)], [Narrator, Boss, Runa, Boss]),
        ([Askel.With(Worry), Isgerd, Tuva(Worry), Sunniva], [Boss.With(Worry), Sunniva, Tuva(Wow), Sunniva.With(Wink)],
            [Narrator, Boss, Isgerd]),
        ([Dagny, Sindre.With(Wink), Tuva()], [Boss.With(Bold), Dagny.With(Wow), Boss], [Narrator, Boss, Sindre]),
        ([Tuva(Wow), Solveig, Runa.With(Wow), Bjorn.With(Glad)], [Boss, Solveig, Narrator, Boss],
            [Boss.With(Worry), Tuva(), Boss, Embla.With(Glad)]),
    ];

    private static readonly Speaker[] Ending =
        [Narrator, Narrator, Narrator, Tuva(Glad), Solveig, Tuva(Worry), Narrator];

    public static IEnumerable<(string Name, Speaker[] Lines)> Dialogues =>
    [
        ("opening", [Narrator, Narrator, Narrator, Narrator, Narrator]),
        ("four-ride-on", [Brand, Hafdis.With(Bold), Solveig, Tuva(Worry)]),
        .. CampaignChapter.All.SelectMany(GetChapterDialogues),
        ("ending", Ending),
    ];

    private static IEnumerable<(string Name, Speaker[] Lines)> GetChapterDialogues(CampaignChapter chapter)
    {
        (Speaker[] begin, Speaker[] boss, Speaker[] after) = Chapters[chapter.Number - 1];
        yield return ($"chapter-{chapter.Number}", FillInBoss(begin));
        yield return ($"boss-{chapter.Number}", FillInBoss(boss));
        yield return ($"after-{chapter.Number}", FillInBoss(after));

        // The dialogues above use the same placeholder for every chapter's boss.
        Speaker[] FillInBoss(Speaker[] lines) =>
            [.. lines.Select(speaker => speaker.Role == Boss.Role ? speaker with { Role = chapter.BossId } : speaker)];
    }

    private static Speaker Tuva(GuideFace face = None) => new(TuvaRole, face);
}
