namespace VelkGame.Content;

/// <summary>The tutorial's tables, made from its lessons and talks.</summary>
static class GuideTables
{
    private const int FirstLesson = 1001, FirstTalk = 101, GuestGroup = 2900;
    private const int StepsOfLesson = 100, LinesOfTalk = 100;

    /// <summary>A victory is seen before people talk about it.</summary>
    private const int AfterResult = 2500;

    public static void Write(TableSet t)
    {
        WriteTuva(t);
        WriteGuests(t);
        Dictionary<string, int> talks = [];
        foreach ((string name, Speaker[] lines) in GuideSaga.Talks)
            WriteTalk(t, talks[name] = FirstTalk + talks.Count, name, lines);

        int id = FirstLesson, route = 0;
        foreach (Lesson lesson in GuideLessons.First) WriteLesson(t, id++, route, lesson, talks);
        foreach (Lesson lesson in (IEnumerable<Lesson>)[.. GuideLessons.Later, .. Story()]) WriteLesson(t, id++, ++route, lesson, talks);
    }

    /// <summary>The talks of the saga begin when a fight of the campaign stands before the player, or is won.</summary>
    private static IEnumerable<Lesson> Story()
    {
        foreach (CampaignNode node in CampaignTables.Nodes)
        {
            string place = $"{(int)EMFightSource.WorldMap};{node.DungeonId};{node.Number}";
            int chapter = node.Chapter.Number;
            if (node is { Sort: 1, Number: 1 })
                yield return new($"chapter-{chapter}", GuideTriggerType.PveAfterLoad, place, LessonPart.Play($"chapter-{chapter}"));
            if (!node.IsBoss) continue;
            yield return new($"boss-{chapter}", GuideTriggerType.PveAfterLoad, place, LessonPart.Play($"boss-{chapter}"));
            LessonPart after = LessonPart.Play($"after-{chapter}");
            yield return new($"after-{chapter}", GuideTriggerType.PveShowWinResult, place,
                node.Chapter == CampaignChapter.All[^1] ? [after, LessonPart.Play("ending")] : [after]);
        }
    }

    private static void WriteTuva(TableSet t)
    {
        const int id = GuideSaga.TuvaRole;
        t.Add(new ItemListConfig { ItemID = id, Type = 10500, Icon = "tuva-tell", Name = "GuideName", Describe = "0" }, id);
        t.Add(new ModelListConfig { ModelID = id, Resource = "tuva-tell", AvatarScale = 10000, Pos = "0;0;0" }, id);
        t.Add(new RoleListConfig { RoleID = id, ModelID = id, Element = 1, Head = "tuva-tell", AutoSkillList = "0" }, id);
    }

    /// <summary>Lends heroes for the very first fight: they hit softly enough to show everything, and can't fall.</summary>
    private static void WriteGuests(TableSet t)
    {
        for (int place = 1; place <= GuideSaga.Guests.Length; place++)
        {
            int id = GuestOf(place);
            t.Add(
                new SceneDungeonMonsterConfig
                {
                    ID = id, MonsterGroupID = GuestGroup, Wave = 1, FormationID = 5, PositionSort = place,
                    MonsterID = GuideSaga.Guests[place - 1].Role, AvatarScale = 10000, SkillLv = 1, ReadyTurns = "1", BUFF = "0",
                    Attribute = "1;60|2;200|3;4000",
                },
                id);
        }
    }

    /// <summary>The team that is lent at a node, as its cell says it.</summary>
    public static string Guests => string.Join(';', Enumerable.Range(1, GuideSaga.Guests.Length).Select(GuestOf));

    private static int GuestOf(int place) => GuestGroup * 100 + 10 + place;

    private static void WriteLesson(TableSet t, int id, int route, Lesson lesson, Dictionary<string, int> talks)
    {
        // What is ordered before the first step begins the lesson, what follows the last one ends it.
        List<string> begin = [], end = [], steps = [];
        Action<string>? endStep = null;
        int words = 0;
        foreach (LessonPart part in lesson.Parts)
        {
            if (part is LessonPart.Order order)
            {
                (steps.Count == 0 ? begin : end).Add(order.Text);
                continue;
            }
            if (end.Count > 0) endStep!(string.Join('|', end));
            end.Clear();
            int step = id * StepsOfLesson + steps.Count + 1;
            if (part is LessonPart.Words say)
            {
                steps.Add($"{(int)GuideStepType.GuideUI};{step}");
                bool goesOn = say.Fake != LessonPart.FakeButton.None;
                var row = new GuideForcedClickConfig
                {
                    ForcedID = step, GuideDescription = $"lesson-{lesson.Name}-{++words}", HeroExpression = (int)say.Face,
                    TargetType = (int)say.Kind, Target = say.Target, IfSkipOriginal = (int)say.Fake, IfHasNext = goesOn ? 1 : 0,
                    FairyPosition = (int)GuideFairyPosType.Left,
                };
                t.Add(row, step);
                endStep = orders => row.EndOperate = orders;
            }
            else if (part is LessonPart.Scene scene && talks.TryGetValue(scene.Name, out int talk))
            {
                steps.Add($"{(int)GuideStepType.GuideCompose};{step}");
                bool isStory = t.Rows<GuideSceneTalkConfig>().Any(line => line.TalkID == talk);
                IEnumerable<int> lines = isStory
                    ? t.Rows<GuideSceneTalkConfig>().Where(line => line.TalkID == talk).Select(line => line.ID)
                    : t.Rows<GuideStoryTalkConfig>().Where(line => line.TalkID == talk).Select(line => line.ID);
                var row = new GuideTalkComposeConfig
                {
                    ComposeID = step, TalkType = (int)(isStory ? GuideDialogueType.SceneDialogue : GuideDialogueType.PlotDialogue),
                    ComposeContent = string.Join('|', lines),
                    DelayAppearTime = lesson.When == GuideTriggerType.PveShowWinResult && steps.Count == 1 ? AfterResult : 0,
                };
                t.Add(row, step);
                endStep = orders => row.EndOperate = orders;
            }
            else t.Problems.Add($"The lesson {lesson.Name} has a part that doesn't exist: {part}");
        }
        t.Add(
            new GuideParagraphConfig
            {
                ID = id, ParagraphID = id, ParagraphRoute = route, Type = (int)lesson.When, Value1 = lesson.Value,
                IfDirectTrigger = "0", JumpPart = "0", GuideContent = string.Join('|', steps),
                StartOperate = string.Join('|', begin), EndOperate = string.Join('|', end),
            },
            id);
    }

    /// <summary>Where the narrator speaks too, people meet before a picture; else they stand over a page that fills with words.</summary>
    private static void WriteTalk(TableSet t, int talk, string name, Speaker[] lines)
    {
        bool isStory = lines.Any(line => line.Role == 0);
        int silent = lines.TakeWhile(line => line.Role == 0).Count();
        List<int> stood = [];
        for (int i = 0; i < lines.Length; i++)
        {
            int id = talk * LinesOfTalk + i + 1;
            (int role, GuideFace face) = (lines[i].Role, lines[i].Face);
            if (role != 0 && !stood.Contains(role)) stood.Add(role);
            var side = (GuideDialogueAppearanceType)(Math.Max(stood.IndexOf(role), 0) % 2);
            string text = $"saga-{name}-{i + 1}";
            if (!isStory)
            {
                t.Add(
                    new GuideStoryTalkConfig
                    {
                        ID = id, TalkID = talk, HeroID = role, AppearanceType = (int)side, HeroExpression = (int)face, TalkText = text,
                    },
                    id);
                continue;
            }
            // Several words of the narrator in a row come out of the dark.
            bool isDark = i == 0 && silent > 1;
            t.Add(
                new GuideSceneTalkConfig
                {
                    ID = id, TalkID = talk, SceneID = 1, HeroID = role, HeroZoom = 10, HeroExpression = (int)face,
                    AppearanceType = isDark ? 2 : (int)side,
                    TalkText = isDark ? string.Join('|', Enumerable.Range(1, silent).Select(line => $"saga-{name}-{line}")) : text,
                },
                id);
            if (isDark) i = silent - 1;
        }
    }
}
