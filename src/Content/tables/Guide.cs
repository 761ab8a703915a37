namespace VelkGame.Content;

/// <summary>The tutorial's tables, which are generated from its lessons and dialogues.</summary>
static class GuideTables
{
    private const int FirstLesson = 1001, FirstDialogue = 101, GuestGroup = 2900;

    /// <summary>
    /// ID of a lesson that was merged into the next one. It must not be used again, because saved games refer to lessons by ID.
    /// </summary>
    private const int RetiredLesson = 1007;

    private const int MaxStepsPerLesson = 100, MaxLinesPerDialogue = 100;

    /// <summary>
    /// Delays in milliseconds after a victory, a skill and a tap, so that players see the result before the tutorial continues.
    /// </summary>
    private const int DelayAfterResult = 2500, DelayAfterSkill = 2000, DelayAfterTap = 900;

    /// <summary>
    /// Delay in milliseconds before a dialogue in the city. Otherwise, a player who returns from a fight would only see the city
    /// flash.
    /// </summary>
    private const int DelayInCity = 600;

    /// <summary>
    /// Delay in milliseconds after the last text of a lesson. It prevents the second tap of a double tap from hitting anything
    /// below the text.
    /// </summary>
    private const int DelayAfterLastWords = 300;

    /// <summary>
    /// Sounds that Krumm the raven makes during certain texts: 1 for a greeting, 2 for a question, 3 for a laugh, 4 for a
    /// warning.
    /// </summary>
    private static readonly Dictionary<string, int> KrummSounds = new()
    {
        ["lesson-arrival-1"] = 1, ["lesson-first-fight-5"] = 4, ["lesson-lucky-draw-3"] = 2, ["lesson-mail-1"] = 1,
        ["saga-after-2-3"] = 3, ["saga-after-4-2"] = 2, ["saga-ending-6"] = 1,
    };

    public static void Write(TableSet tables)
    {
        WriteTuva(tables);
        WriteGuestHeroes(tables);
        Dictionary<string, Dialogue> dialogues = [];
        foreach ((string name, Speaker[] lines) in GuideSaga.Dialogues)
            dialogues[name] = WriteDialogue(tables, FirstDialogue + dialogues.Count, name, lines);

        // The first lessons form a route, in which each one follows the previous one. All others have a route of their own.
        int id = FirstLesson;
        foreach (Lesson lesson in GuideLessons.FirstSteps)
        {
            // Skip the ID of a lesson that no longer exists.
            if (id == RetiredLesson) id++;
            WriteLesson(tables, id, route: 0, lesson, dialogues);
            id++;
        }

        // New lessons must come last, because saved games refer to lessons by ID.
        Lesson[] independentLessons = [.. GuideLessons.Later, .. CreateStoryLessons(), .. GuideLessons.InFights];
        for (int i = 0; i < independentLessons.Length; i++)
            WriteLesson(tables, id + i, route: i + 1, independentLessons[i], dialogues);
    }

    /// <summary>Returns lessons that play the saga's dialogues before and after fights in the campaign.</summary>
    private static IEnumerable<Lesson> CreateStoryLessons()
    {
        foreach (CampaignNode node in CampaignTables.Nodes)
        {
            string place = $"{(int)EMFightSource.WorldMap};{node.DungeonId};{node.Number}";
            int chapter = node.Chapter.Number;
            bool isFirstOfChapter = node is { Sort: 1, Number: 1 };
            if (isFirstOfChapter) yield return CreateLesson($"chapter-{chapter}", GuideTriggerType.PveAfterLoad, place);
            if (!node.IsBoss) continue;

            yield return CreateLesson($"boss-{chapter}", GuideTriggerType.PveAfterLoad, place);
            bool isEndOfSaga = node.Chapter == CampaignChapter.All[^1];
            LessonPart[] ending = isEndOfSaga ? [LessonPart.PlayDialogue("ending")] : [];
            yield return CreateLesson($"after-{chapter}", GuideTriggerType.PveShowWinResult, place, ending);
        }

        static Lesson CreateLesson(string dialogue, GuideTriggerType trigger, string place, params LessonPart[] moreParts) =>
            new(dialogue, trigger, place, [LessonPart.PlayDialogue(dialogue), .. moreParts]);
    }

    /// <summary>Writes Tuva, the character who guides the player through the tutorial.</summary>
    private static void WriteTuva(TableSet tables)
    {
        const int id = GuideSaga.TuvaRole;
        tables.Add(new ItemListConfig { ItemID = id, Type = 10500, Icon = "tuva-tell", Name = "GuideName", Describe = "0" }, id);
        tables.Add(new ModelListConfig { ModelID = id, Resource = "tuva-tell", AvatarScale = 10000, Pos = "0;0;0" }, id);
        tables.Add(new RoleListConfig { RoleID = id, ModelID = id, Element = 1, Head = "tuva-tell", AutoSkillList = "0" }, id);
    }

    /// <summary>
    /// Writes the heroes that the player borrows for the very first fight. They do little damage, so that there's time to show
    /// everything, and have so much life that they can't be defeated.
    /// </summary>
    private static void WriteGuestHeroes(TableSet tables)
    {
        const int attack = 60, defense = 200, life = 4000;
        for (int place = 1; place <= GuideSaga.Guests.Length; place++)
        {
            int id = GetGuestId(place);
            tables.Add(
                new SceneDungeonMonsterConfig
                {
                    ID = id,
                    MonsterGroupID = GuestGroup,
                    Wave = 1,
                    FormationID = 5,
                    PositionSort = place,
                    MonsterID = GuideSaga.Guests[place - 1].Role,
                    AvatarScale = 10000,
                    SkillLv = 1,
                    ReadyTurns = "1",
                    BUFF = "0",
                    Attribute = $"1;{attack}|2;{defense}|3;{life}",
                },
                id);
        }
    }

    /// <summary>IDs of the heroes that the player borrows for the very first fight, formatted for the campaign's table.</summary>
    public static string GuestTeam => string.Join(';', Enumerable.Range(1, GuideSaga.Guests.Length).Select(GetGuestId));

    private static int GetGuestId(int place) => GuestGroup * 100 + 10 + place;

    /// <summary>A dialogue that lessons can play: the type of its screen and the IDs of its lines.</summary>
    private sealed record Dialogue(GuideDialogueType Kind, string Lines);

    private static void WriteLesson(TableSet tables, int id, int route, Lesson lesson, Dictionary<string, Dialogue> dialogues)
    {
        List<string> steps = [], tapModeSteps = [];
        int speechCount = 0;
        int lastStep = Array.FindLastIndex(lesson.Parts, part => part is not LessonPart.Command);
        for (int i = 0; i <= lastStep; i++)
        {
            if (lesson.Parts[i] is LessonPart.Command) continue;

            int step = id * MaxStepsPerLesson + steps.Count + 1;
            bool isFirst = steps.Count == 0;
            int appearanceDelay = lesson.Trigger switch
            {
                GuideTriggerType.PveShowWinResult when isFirst => DelayAfterResult,
                GuideTriggerType.MainUIShowCityLv when isFirst && lesson.Parts[i] is LessonPart.DialogueStep => DelayInCity,
                _ => 0,
            };

            // Commands run when the step before them ends. Commands after the last step run when the lesson ends.
            LessonPart[] nextParts = lesson.Parts[(i + 1)..];
            string endCommands = i == lastStep ? "" : JoinLeadingCommands(nextParts);

            switch (lesson.Parts[i])
            {
                case LessonPart.Speech speech:
                    speechCount++;
                    GuideForcedClickConfig row = CreateStep(speech, step, $"lesson-{lesson.Name}-{speechCount}");
                    row.DelayAppearTime = appearanceDelay;
                    row.DelayTime = GetDelay(speech, nextParts.OfType<LessonPart.Speech>().FirstOrDefault());
                    row.EndOperate = endCommands;
                    tables.Add(row, step);
                    steps.Add($"{(int)GuideStepType.GuideUI};{step}");
                    if (!speech.IsSwap) tapModeSteps.Add(steps[^1]);
                    break;

                case LessonPart.DialogueStep part when dialogues.TryGetValue(part.Name, out Dialogue? dialogue):
                    tables.Add(
                        new GuideTalkComposeConfig
                        {
                            ComposeID = step,
                            TalkType = (int)dialogue.Kind,
                            ComposeContent = dialogue.Lines,
                            DelayAppearTime = appearanceDelay,
                            EndOperate = endCommands,
                        },
                        step);
                    steps.Add($"{(int)GuideStepType.GuideCompose};{step}");
                    tapModeSteps.Add(steps[^1]);
                    break;

                default:
                    tables.Problems.Add($"The lesson {lesson.Name} has a part that doesn't exist: {lesson.Parts[i]}");
                    break;
            }
        }

        bool differsInTapMode = tapModeSteps.Count < steps.Count;
        tables.Add(
            new GuideParagraphConfig
            {
                ID = id,
                ParagraphID = id,
                ParagraphRoute = route,
                Type = (int)lesson.Trigger,
                Value1 = lesson.Value,
                IfDirectTrigger = "0",
                JumpPart = "0",
                GuideContent = Cell.List(steps),
                GuideContent_ClickMode = differsInTapMode ? Cell.List(tapModeSteps) : "",
                StartOperate = JoinLeadingCommands(lesson.Parts),
                EndOperate = JoinLeadingCommands(lesson.Parts[(lastStep + 1)..]),
            },
            id);
    }

    /// <summary>Joins the commands at the beginning of a list of lesson parts, up to the first step.</summary>
    private static string JoinLeadingCommands(LessonPart[] parts) =>
        Cell.List(parts.TakeWhile(part => part is LessonPart.Command).Select(part => ((LessonPart.Command)part).Text));

    /// <summary>Returns the delay after a step, in milliseconds.</summary>
    private static int GetDelay(LessonPart.Speech speech, LessonPart.Speech? next)
    {
        bool isOnlyText = speech.Continue != LessonPart.ContinueArea.None;
        if (isOnlyText && next == null) return DelayAfterLastWords;

        bool isTapOnBoard = speech.Kind == GuideUITargetType.ChessItem;
        if (isTapOnBoard) return DelayAfterTap;
        bool isTapOnHero = speech.Target.StartsWith("HeroIdx", StringComparison.Ordinal);
        if (isTapOnHero) return DelayAfterSkill;

        bool isNextOnlyText = next != null && next.Continue != LessonPart.ContinueArea.None;
        return !isOnlyText && isNextOnlyText ? DelayAfterTap : 0;
    }

    /// <summary>
    /// Returns commands that show a hint for the given move on the board and don't allow any other, so that a hasty tap can't do
    /// any harm.
    /// </summary>
    private static string GetMoveCommands(LessonPart.Speech move)
    {
        const int onlySwap = 2, onlyTaps = 3;

        // Skip the first two values of the target. The others are the row and column of each item.
        IEnumerable<string[]> rowsAndColumns = move.Target.Split('|')[2..].Chunk(2);
        string items = string.Join(';', rowsAndColumns.Select(item => string.Join('_', item)));
        int limit = move.IsSwap ? onlySwap : onlyTaps;
        return $"{(int)GuideStepEndProcess.FightLimit};{limit};{items}|{(int)GuideStepEndProcess.FightHint};{items}";
    }

    private static GuideForcedClickConfig CreateStep(LessonPart.Speech speech, int step, string text) => new()
    {
        ForcedID = step,
        GuideDescription = text,
        AudioID = KrummSounds.GetValueOrDefault(text),
        ForcedType = (int)(speech.IsSwap ? GuideForceType.Slide : GuideForceType.Click),
        HeroExpression = (int)speech.Face,
        TargetType = (int)speech.Kind,
        Target = speech.Target,
        IfSkipOriginal = (int)speech.Continue,
        IfHasNext = speech.Continue == LessonPart.ContinueArea.None ? 0 : 1,
        FairyPosition = (int)GuideFairyPosType.Left,
        DescriptionPosition = speech.Top > 0 ? $"0;{speech.Top}" : "",
        StartOperate = speech.Kind == GuideUITargetType.ChessItem ? GetMoveCommands(speech) : "",
    };

    /// <summary>
    /// Writes a dialogue. With a narrator, the speakers appear in front of a picture. Without one, they appear above a page that
    /// fills with text.
    /// </summary>
    private static Dialogue WriteDialogue(TableSet tables, int id, string name, Speaker[] lines)
    {
        const int narrator = 0, darkScreen = 2;
        List<int> lineIds = [];
        int firstLine = 1;

        // If a dialogue starts with several lines by the narrator, they appear together on a dark screen.
        int narratedLines = lines.TakeWhile(line => line.Role == narrator).Count();
        if (narratedLines > 1)
        {
            string text = Cell.List(Enumerable.Range(1, narratedLines).Select(GetTextKey));
            AddSceneLine(firstLine, new() { AppearanceType = darkScreen, TalkText = text });
            firstLine = narratedLines + 1;
        }

        bool isScene = lines.Any(line => line.Role == narrator);
        List<int> people = [.. lines.Select(line => line.Role).Where(role => role != narrator).Distinct()];
        for (int line = firstLine; line <= lines.Length; line++)
        {
            (int role, GuideFace face) = lines[line - 1];

            // The first speaker stands on the left, the second on the right, the third on the left again, and so on.
            int side = role == narrator ? 0 : people.IndexOf(role) % 2;
            string text = GetTextKey(line);
            string sound = $"{KrummSounds.GetValueOrDefault(text)}";
            if (isScene)
            {
                AddSceneLine(line, new()
                {
                    HeroID = role,
                    HeroExpression = (int)face,
                    AppearanceType = side,
                    TalkText = text,
                    AudioID = sound,
                });
            }
            else
            {
                AddStoryLine(line, new()
                {
                    HeroID = role,
                    HeroExpression = (int)face,
                    AppearanceType = side,
                    TalkText = text,
                    AudioID = sound,
                });
            }
        }
        return new(isScene ? GuideDialogueType.SceneDialogue : GuideDialogueType.PlotDialogue, string.Join('|', lineIds));

        string GetTextKey(int line) => $"saga-{name}-{line}";

        void AddSceneLine(int line, GuideSceneTalkConfig row)
        {
            row.ID = id * MaxLinesPerDialogue + line;
            row.TalkID = id;
            row.SceneID = 1;
            row.HeroZoom = 10;
            tables.Add(row, row.ID);
            lineIds.Add(row.ID);
        }

        void AddStoryLine(int line, GuideStoryTalkConfig row)
        {
            row.ID = id * MaxLinesPerDialogue + line;
            row.TalkID = id;
            tables.Add(row, row.ID);
            lineIds.Add(row.ID);
        }
    }
}
