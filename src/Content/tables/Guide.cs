namespace VelkGame.Content;

/// <summary>The tutorial's tables, made from its lessons and talks.</summary>
static class GuideTables
{
    private const int FirstLesson = 1001, FirstTalk = 101, GuestGroup = 2900;

    /// <summary>A lesson that has become part of the next one. Players' progress names the others by number.</summary>
    private const int Joined = 1007;

    private const int StepsOfLesson = 100, LinesOfTalk = 100;

    /// <summary>A victory is seen before people talk about it, and what the player has just done before Tuva goes on.</summary>
    private const int AfterResult = 2500, AfterSkill = 2000, AfterTap = 900;

    /// <summary>The second of two quick taps on the last words doesn't fall on what lies below.</summary>
    private const int AfterWords = 300;

    /// <summary>Lines to which Krumm the raven has something to say: 1 he greets, 2 he asks, 3 he laughs, 4 he warns.</summary>
    private static readonly Dictionary<string, int> Krumm = new()
    {
        ["lesson-arrival-1"] = 1, ["lesson-first-fight-5"] = 4, ["lesson-lucky-draw-3"] = 2, ["lesson-mail-1"] = 1,
        ["saga-after-2-3"] = 3, ["saga-after-4-2"] = 2, ["saga-ending-6"] = 1,
    };

    public static void Write(TableSet t)
    {
        WriteTuva(t);
        WriteGuests(t);
        Dictionary<string, Talk> talks = [];
        foreach ((string name, Speaker[] lines) in GuideSaga.Talks)
            talks[name] = WriteTalk(t, FirstTalk + talks.Count, name, lines);

        int id = FirstLesson, route = 0;
        foreach (Lesson lesson in GuideLessons.First)
        {
            if (id == Joined) id++;
            WriteLesson(t, id++, route, lesson, talks);
        }
        // Players' progress names lessons by number: new ones come last.
        foreach (Lesson lesson in (Lesson[])[.. GuideLessons.Later, .. Story(), .. GuideLessons.InFights])
            WriteLesson(t, id++, ++route, lesson, talks);
    }

    /// <summary>The talks of the saga begin when a fight of the campaign stands before the player, or is won.</summary>
    private static IEnumerable<Lesson> Story()
    {
        foreach (CampaignNode node in CampaignTables.Nodes)
        {
            string place = $"{(int)EMFightSource.WorldMap};{node.DungeonId};{node.Number}";
            int chapter = node.Chapter.Number;
            if (node is { Sort: 1, Number: 1 })
                yield return new(
                    $"chapter-{chapter}", GuideTriggerType.PveAfterLoad, place, LessonPart.Play($"chapter-{chapter}"));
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

    /// <summary>A talk as lessons play it: its screen, and the rows of its lines.</summary>
    private sealed record Talk(GuideDialogueType Kind, string Lines);

    private static void WriteLesson(TableSet t, int id, int route, Lesson lesson, Dictionary<string, Talk> talks)
    {
        // What is ordered before the first step begins the lesson, what follows the last one ends it.
        List<string> begin = [], end = [], steps = [], slides = [];
        Action<string> endStep = _ => { };
        GuideForcedClickConfig? before = null;
        int words = 0;
        foreach (LessonPart part in lesson.Parts)
        {
            if (part is LessonPart.Order order)
            {
                (steps.Count == 0 ? begin : end).Add(order.Text);
                continue;
            }
            endStep(string.Join('|', end));
            end.Clear();
            int step = id * StepsOfLesson + steps.Count + 1;
            int wait = lesson.When == GuideTriggerType.PveShowWinResult && steps.Count == 0 ? AfterResult : 0;
            if (part is LessonPart.Words say)
            {
                steps.Add($"{(int)GuideStepType.GuideUI};{step}");
                if (say.Slides) slides.Add(steps[^1]);
                GuideForcedClickConfig row = StepOf(say, step, $"lesson-{lesson.Name}-{++words}");
                row.DelayAppearTime = wait;
                if (say.Fake != LessonPart.FakeButton.None && before is { IfSkipOriginal: 0, DelayTime: 0 })
                    before.DelayTime = AfterTap;
                before = row;
                t.Add(row, step);
                endStep = orders => row.EndOperate = orders;
            }
            else if (part is LessonPart.Scene scene && talks.TryGetValue(scene.Name, out Talk? talk))
            {
                steps.Add($"{(int)GuideStepType.GuideCompose};{step}");
                var row = new GuideTalkComposeConfig
                {
                    ComposeID = step, TalkType = (int)talk.Kind, ComposeContent = talk.Lines, DelayAppearTime = wait,
                };
                t.Add(row, step);
                endStep = orders => row.EndOperate = orders;
            }
            else t.Problems.Add($"The lesson {lesson.Name} has a part that doesn't exist: {part}");
        }
        if (before is { IfSkipOriginal: not 0 }) before.DelayTime = AfterWords;
        t.Add(
            new GuideParagraphConfig
            {
                ID = id, ParagraphID = id, ParagraphRoute = route, Type = (int)lesson.When, Value1 = lesson.Value,
                IfDirectTrigger = "0", JumpPart = "0", GuideContent = string.Join('|', steps),
                GuideContent_ClickMode = slides.Count > 0 ? string.Join('|', steps.Except(slides)) : "",
                StartOperate = string.Join('|', begin), EndOperate = string.Join('|', end),
            },
            id);
    }

    /// <summary>While a move is asked for, no hasty tap can make another one, and no hint leads elsewhere.</summary>
    private static string OnlyStones(LessonPart.Words move)
    {
        string stones = string.Join(';', move.Target.Split('|')[2..].Chunk(2).Select(place => string.Join('_', place)));
        int limit = move.Slides ? 2 : 3;
        return $"{(int)GuideStepEndProcess.FightLimit};{limit};{stones}|{(int)GuideStepEndProcess.FightHint};{stones}";
    }

    private static GuideForcedClickConfig StepOf(LessonPart.Words say, int step, string text) => new()
    {
        ForcedID = step, GuideDescription = text, AudioID = Krumm.GetValueOrDefault(text),
        ForcedType = (int)(say.Slides ? GuideForceType.Slide : GuideForceType.Click),
        HeroExpression = (int)say.Face, TargetType = (int)say.Kind, Target = say.Target,
        IfSkipOriginal = (int)say.Fake, IfHasNext = say.Fake == LessonPart.FakeButton.None ? 0 : 1,
        FairyPosition = (int)GuideFairyPosType.Left, DescriptionPosition = say.Top > 0 ? $"0;{say.Top}" : "",
        StartOperate = say.Kind == GuideUITargetType.ChessItem ? OnlyStones(say) : "",
        DelayTime = say.Kind == GuideUITargetType.ChessItem ? AfterTap
            : say.Target.StartsWith("HeroIdx", StringComparison.Ordinal) ? AfterSkill
            : 0,
    };

    /// <summary>
    /// Where the narrator speaks too, people meet before a picture; else they stand over a page that fills with words.
    /// </summary>
    private static Talk WriteTalk(TableSet t, int talk, string name, Speaker[] lines)
    {
        bool isScene = lines.Any(line => line.Role == 0);
        // Several words of the narrator in a row come out of the dark.
        int dark = lines.TakeWhile(line => line.Role == 0).Count() is var silent && silent > 1 ? silent : 0;
        List<int> stood = [], ids = [];
        if (dark > 0)
        {
            string text = string.Join('|', Enumerable.Range(1, dark).Select(TextOf));
            Add(1, new GuideSceneTalkConfig { SceneID = 1, HeroZoom = 10, AppearanceType = 2, TalkText = text });
        }
        for (int line = dark + 1; line <= lines.Length; line++)
        {
            (int role, GuideFace face) = (lines[line - 1].Role, lines[line - 1].Face);
            if (role != 0 && !stood.Contains(role)) stood.Add(role);
            int side = Math.Max(stood.IndexOf(role), 0) % 2;
            if (isScene) Add(line, new GuideSceneTalkConfig
            {
                SceneID = 1, HeroID = role, HeroZoom = 10, HeroExpression = (int)face, AppearanceType = side,
                TalkText = TextOf(line), AudioID = $"{Krumm.GetValueOrDefault(TextOf(line))}",
            });
            else Add(line, new GuideStoryTalkConfig
            {
                HeroID = role, AppearanceType = side, HeroExpression = (int)face, TalkText = TextOf(line),
                AudioID = $"{Krumm.GetValueOrDefault(TextOf(line))}",
            });
        }
        return new(isScene ? GuideDialogueType.SceneDialogue : GuideDialogueType.PlotDialogue, string.Join('|', ids));

        string TextOf(int line) => $"saga-{name}-{line}";

        void Add(int line, object row)
        {
            int id = talk * LinesOfTalk + line;
            ids.Add(id);
            if (row is GuideSceneTalkConfig scene) (scene.ID, scene.TalkID) = (id, talk);
            if (row is GuideStoryTalkConfig story) (story.ID, story.TalkID) = (id, talk);
            t.Add(row, id);
        }
    }
}
