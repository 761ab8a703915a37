/*
 * Holds the rows that script the player's guide: paragraphs, forced clicks, scene talks, story
 * talks and composed talks. A paragraph, click or talk has its own number besides the row's ID, so
 * a lookup must use the one that the referring text means. Operations and content are kept as
 * strings and do nothing until other code interprets them. Strings start empty, so a reader can
 * test for an operation without a null check as long as nobody assigns null.
 */
namespace VelkGame;

public class GuideParagraphConfig
{
    public int ID { get; set; }
    public int ParagraphID { get; set; }
    public int ParagraphRoute { get; set; }
    public int Type { get; set; }
    public string Value1 { get; set; } = "";
    /// <summary>
    /// The _ClickMode properties are independent of their plain namesakes: setting one doesn't fill
    /// the other, and an empty one doesn't fall back by itself.
    /// </summary>
    public string Value_ClickMode { get; set; } = "";
    /// <summary>
    /// A string, although IfSkipOriginal is an int, so the two flags can't be tested in the same
    /// way.
    /// </summary>
    public string IfDirectTrigger { get; set; } = "";
    public string JumpPart { get; set; } = "";
    public string StartOperate { get; set; } = "";
    public string EndOperate { get; set; } = "";
    public string GuideContent { get; set; } = "";
    public string EndOperate_ClickMode { get; set; } = "";
    public string GuideContent_ClickMode { get; set; } = "";
    public int IfSkipOriginal { get; set; }
}

/// <summary>
/// DelayAppearTime and DelayTime are separate ints, as are the operations at start, appearance,
/// opening and end, so changing one leaves the others alone.
/// </summary>
public class GuideForcedClickConfig
{
    public int ID { get; set; }
    public int ForcedID { get; set; }
    public string GuideDescription { get; set; } = "";
    public int HeroExpression { get; set; }
    public int TargetType { get; set; }
    public string Target { get; set; } = "";
    public int ForcedType { get; set; }
    public string TargetArea { get; set; } = "";
    public string ClickOperate { get; set; } = "";
    public int IfSkipOriginal { get; set; }
    public string StartOperate { get; set; } = "";
    public int SpecialDelayType { get; set; }
    public int DelayAppearTime { get; set; }
    public string DelayAppearOperate { get; set; } = "";
    public string UIOpenOperate { get; set; } = "";
    public int DelayTime { get; set; }
    public string EndOperate { get; set; } = "";
    public int IndicatingPosition { get; set; }
    public string DescriptionPosition { get; set; } = "";
    public int FairyPosition { get; set; }
    public int IfHasNext { get; set; }
    /// <summary>
    /// An int here but a string on both talk rows, so shared audio code has to convert one of them.
    /// </summary>
    public int AudioID { get; set; }
}

/// <summary>
/// Similar to GuideStoryTalkConfig but not related by type: only this row has SceneID, operations
/// and IfShock, while the story row has IfReversal and IfHeroShake. A property needed by both has
/// to be added twice.
/// </summary>
public class GuideSceneTalkConfig
{
    public int ID { get; set; }
    public int TalkID { get; set; }
    public int SceneID { get; set; }
    public int HeroID { get; set; }
    public int AppearanceType { get; set; }
    public int HeroZoom { get; set; }
    public int HeroExpression { get; set; }
    public string StartOperate { get; set; } = "";
    public string EndOperate { get; set; } = "";
    public string TalkText { get; set; } = "";
    public string AudioID { get; set; } = "";
    public int IfShock { get; set; }
}

public class GuideStoryTalkConfig
{
    public int ID { get; set; }
    public int TalkID { get; set; }
    public int HeroID { get; set; }
    public int AppearanceType { get; set; }
    public int IfReversal { get; set; }
    public int HeroZoom { get; set; }
    public int HeroExpression { get; set; }
    public int IfHeroShake { get; set; }
    public string TalkText { get; set; } = "";
    public string AudioID { get; set; } = "";
}

/// <summary>
/// Joins talk by number and text only; TalkType and ComposeContent have to be read together, since
/// the content doesn't carry a type of its own.
/// </summary>
public class GuideTalkComposeConfig
{
    public int ID { get; set; }
    public int ComposeID { get; set; }
    public int TalkType { get; set; }
    public string ComposeContent { get; set; } = "";
    public int DelayAppearTime { get; set; }
    public string EndOperate { get; set; } = "";
    public int IfCloseSelf { get; set; }
}
