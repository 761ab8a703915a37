namespace VelkGame.Content;

/// <summary>The tutorial's tables, which are generated from its lessons and dialogues.</summary>
static class GuideTables
{
    private const int FirstLesson = 1001, FirstDialogue = 101, GuestGroup = 2900;

    /// <summary>
    /// ID of a lesson that became a part of the next one. It must not be used again, because saved games refer to lessons by ID.
    /// </summary>
    private const int RetiredLesson = 1007;

    private const int MaxStepsPerLesson = 100, MaxLinesPerDialogue = 100;

    /// <summary>
    /// Delays in milliseconds, so that players see the result of a victory, a skill or another tap before the tutorial continues.
    /// </summary>
    private const int DelayAfterResult = 2500, DelayAfterSkill = 2000, DelayAfterTap = 900;

    /// <summary>
    /// Delay after the last words of a lesson, in milliseconds. If the player taps twice, the second tap shouldn't hit anything
    /// below.
    /// </summary>
    private const int DelayAfterLastWords = 300;

    /// <summary>Sounds of Krumm the raven for certain lines: 1 greets, 2 asks, 3 laughs, 4 warns.</summary>
    private static readonly Dictionary<string, int> KrummSounds = new()
    {
        ["lesson-arrival-1"] = 1, ["lesson-first-fight-5"] = 4, ["lesson-lucky-draw-3"] = 2, ["lesson-mail-1"] = 1,
        ["saga-after-2-3"] = 3, ["saga-after-4-2"] = 2, ["saga-ending-6"] = 1,
    };

    public static void Write(TableSet tables)
    {
        WriteTuva(tables);
        WriteGuests(tables);
        Dictionary<string, Dialogue> talks = [];
        foreach ((string name, Speaker[] lines) in GuideSaga.Dialogues)
            talks[name] = WriteDialogue(tables, FirstDialogue + talks.Count, name, lines);

        int id = FirstLesson, route = 0;
        foreach (Lesson lesson in GuideLessons.FirstSteps)
        {
            if (id == RetiredLesson) id++;
            WriteLesson(tables, id++, route, lesson, talks);
        }
        // New lessons must come last, because saved games refer to lessons by ID.
        foreach (Lesson lesson in (Lesson[])[.. GuideLessons.Later, .. CreateStoryLessons(), .. GuideLessons.InFights])
            WriteLesson(tables, id++, ++route, lesson, talks);
    }

    /// <summary>Returns lessons that play the saga's dialogues before and after fights in the campaign.</summary>
    private static IEnumerable<Lesson> CreateStoryLessons()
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

    private static void WriteTuva(TableSet tables)
    {
        const int id = GuideSaga.TuvaRole;
        tables.Add(new ItemListConfig { ItemID = id, Type = 10500, Icon = "tuva-tell", Name = "GuideName", Describe = "0" }, id);
        tables.Add(new ModelListConfig { ModelID = id, Resource = "tuva-tell", AvatarScale = 10000, Pos = "0;0;0" }, id);
        tables.Add(new RoleListConfig { RoleID = id, ModelID = id, Element = 1, Head = "tuva-tell", AutoSkillList = "0" }, id);
    }

    /// <summary>
    /// Writes the heroes that the player borrows for the very first fight. They do little damage, so that there's time to show
    /// everything, and they can't be defeated.
    /// </summary>
    private static void WriteGuests(TableSet tables)
    {
        for (int place = 1; place <= GuideSaga.Guests.Length; place++)
        {
            int id = GetGuestId(place);
            tables.Add(
                new SceneDungeonMonsterConfig
                {
                    ID = id, MonsterGroupID = GuestGroup, Wave = 1, FormationID = 5, PositionSort = place,
                    MonsterID = GuideSaga.Guests[place - 1].Role, AvatarScale = 10000, SkillLv = 1, ReadyTurns = "1", BUFF = "0",
                    Attribute = "1;60|2;200|3;4000",
                },
                id);
        }
    }

    /// <summary>The borrowed team, in the format of a node's cell.</summary>
    public static string GuestTeam => string.Join(';', Enumerable.Range(1, GuideSaga.Guests.Length).Select(GetGuestId));

    private static int GetGuestId(int place) => GuestGroup * 100 + 10 + place;

    /// <summary>A dialogue that lessons can play: the type of its screen and the IDs of its lines.</summary>
    private sealed record Dialogue(GuideDialogueType Kind, string Lines);

    private static void WriteLesson(TableSet tables, int id, int route, Lesson lesson, Dictionary<string, Dialogue> talks)
    {
        // Commands before the first step run when the lesson starts, and those after the last step when it ends.
        List<string> begin = [], end = [], steps = [], slides = [];
        Action<string> endStep = _ => { };
        GuideForcedClickConfig? before = null;
        int words = 0;
        foreach (LessonPart part in lesson.Parts)
        {
            if (part is LessonPart.Command order)
            {
                (steps.Count == 0 ? begin : end).Add(order.Text);
                continue;
            }
            endStep(string.Join('|', end));
            end.Clear();
            int step = id * MaxStepsPerLesson + steps.Count + 1;
            int wait = lesson.Trigger == GuideTriggerType.PveShowWinResult && steps.Count == 0 ? DelayAfterResult : 0;
            if (part is LessonPart.Speech say)
            {
                steps.Add($"{(int)GuideStepType.GuideUI};{step}");
                if (say.Slides) slides.Add(steps[^1]);
                GuideForcedClickConfig row = CreateStep(say, step, $"lesson-{lesson.Name}-{++words}");
                row.DelayAppearTime = wait;
                if (say.Continue != LessonPart.ContinueArea.None && before is { IfSkipOriginal: 0, DelayTime: 0 })
                    before.DelayTime = DelayAfterTap;
                before = row;
                tables.Add(row, step);
                endStep = orders => row.EndOperate = orders;
            }
            else if (part is LessonPart.Scene scene && talks.TryGetValue(scene.Name, out Dialogue? talk))
            {
                steps.Add($"{(int)GuideStepType.GuideCompose};{step}");
                var row = new GuideTalkComposeConfig
                {
                    ComposeID = step, TalkType = (int)talk.Kind, ComposeContent = talk.Lines, DelayAppearTime = wait,
                };
                tables.Add(row, step);
                endStep = orders => row.EndOperate = orders;
            }
            else tables.Problems.Add($"The lesson {lesson.Name} has a part that doesn't exist: {part}");
        }
        if (before is { IfSkipOriginal: not 0 }) before.DelayTime = DelayAfterLastWords;
        tables.Add(
            new GuideParagraphConfig
            {
                ID = id, ParagraphID = id, ParagraphRoute = route, Type = (int)lesson.Trigger, Value1 = lesson.Value,
                IfDirectTrigger = "0", JumpPart = "0", GuideContent = string.Join('|', steps),
                GuideContent_ClickMode = slides.Count > 0 ? string.Join('|', steps.Except(slides)) : "",
                StartOperate = string.Join('|', begin), EndOperate = string.Join('|', end),
            },
            id);
    }

    /// <summary>
    /// Returns commands that allow only this move, so that a hasty tap can't do anything else, and that show hints for it.
    /// </summary>
    private static string AllowOnly(LessonPart.Speech move)
    {
        string stones = string.Join(';', move.Target.Split('|')[2..].Chunk(2).Select(place => string.Join('_', place)));
        int limit = move.Slides ? 2 : 3;
        return $"{(int)GuideStepEndProcess.FightLimit};{limit};{stones}|{(int)GuideStepEndProcess.FightHint};{stones}";
    }

    private static GuideForcedClickConfig CreateStep(LessonPart.Speech say, int step, string text) => new()
    {
        ForcedID = step, GuideDescription = text, AudioID = KrummSounds.GetValueOrDefault(text),
        ForcedType = (int)(say.Slides ? GuideForceType.Slide : GuideForceType.Click),
        HeroExpression = (int)say.Face, TargetType = (int)say.Kind, Target = say.Target,
        IfSkipOriginal = (int)say.Continue, IfHasNext = say.Continue == LessonPart.ContinueArea.None ? 0 : 1,
        FairyPosition = (int)GuideFairyPosType.Left, DescriptionPosition = say.Top > 0 ? $"0;{say.Top}" : "",
        StartOperate = say.Kind == GuideUITargetType.ChessItem ? AllowOnly(say) : "",
        DelayTime = say.Kind == GuideUITargetType.ChessItem ? DelayAfterTap
            : say.Target.StartsWith("HeroIdx", StringComparison.Ordinal) ? DelayAfterSkill
            : 0,
    };

    /// <summary>
    /// Writes a dialogue. If the narrator speaks, the people stand in front of a picture. Otherwise, they stand above a page that
    /// fills with text.
    /// </summary>
    private static Dialogue WriteDialogue(TableSet tables, int talk, string name, Speaker[] lines)
    {
        bool isScene = lines.Any(line => line.Role == 0);
        // If a dialogue starts with several lines by the narrator, they appear on a dark screen.
        int dark = lines.TakeWhile(line => line.Role == 0).Count() is var silent && silent > 1 ? silent : 0;
        List<int> stood = [], ids = [];
        if (dark > 0)
        {
            string text = string.Join('|', Enumerable.Range(1, dark).Select(GetTextKey));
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
                TalkText = GetTextKey(line), AudioID = $"{KrummSounds.GetValueOrDefault(GetTextKey(line))}",
            });
            else Add(line, new GuideStoryTalkConfig
            {
                HeroID = role, AppearanceType = side, HeroExpression = (int)face, TalkText = GetTextKey(line),
                AudioID = $"{KrummSounds.GetValueOrDefault(GetTextKey(line))}",
            });
        }
        return new(isScene ? GuideDialogueType.SceneDialogue : GuideDialogueType.PlotDialogue, string.Join('|', ids));

        string GetTextKey(int line) => $"saga-{name}-{line}";

        void Add(int line, object row)
        {
            int id = talk * MaxLinesPerDialogue + line;
            ids.Add(id);
            if (row is GuideSceneTalkConfig scene) (scene.ID, scene.TalkID) = (id, talk);
            if (row is GuideStoryTalkConfig story) (story.ID, story.TalkID) = (id, talk);
            tables.Add(row, id);
        }
    }
}
