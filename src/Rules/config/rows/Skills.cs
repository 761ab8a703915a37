/*
 * Defines plain row types for skills, buffs and the cost of raising a skill. They store the
 * numbers and text but don't calculate damage, chances or effects. Growth is split into base
 * values, steps and spans, which the reader has to combine. Lists, conditions and effects are kept
 * as text, and an unset one is an empty string. Numbers start at 0, including the spans, which
 * matters to any code that divides by them.
 */
namespace VelkGame;

public class RoleSkillListConfig
{
    public int ID { get; set; }
    /// <summary>
    /// Kept apart from ID, so a search for a skill has to compare the property that its caller
    /// really has a value for.
    /// </summary>
    public int SkillID { get; set; }
    public int Type { get; set; }
    public string Name { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Icon { get; set; } = "";
    public string Motion { get; set; } = "";
    public int Speed { get; set; }
    public int HarmNode { get; set; }
    public string BuffList { get; set; } = "";
    public string BaseAttribute { get; set; } = "";
    public string UpAttribute { get; set; } = "";
    public string TargetRange { get; set; } = "";
    public string TargetType { get; set; } = "";
    /// <summary>
    /// The ratio, the flat value and the fighting score below each have a base, a step and an
    /// awakened step. Ratios and flat values are fractional, while the fighting scores are whole
    /// numbers.
    /// </summary>
    public float BaseHurtRatio { get; set; }
    public float UpHurtRatio { get; set; }
    /// <summary>
    /// A new row has 0 here. An integer division by it would throw an exception, so a reader that
    /// divides must rule out 0 first.
    /// </summary>
    public int LevelSpan { get; set; }
    public float AwakenUpHurtRatio { get; set; }
    public int AwakenLevelSpan { get; set; }
    public float BaseHurtValue { get; set; }
    public float UpHurtValue { get; set; }
    public float AwakenUpHurtValue { get; set; }
    public int BaseFighting { get; set; }
    public int UpFighting { get; set; }
    public int AwakenUpFighting { get; set; }
    public string StartEffect { get; set; } = "";
    public string StartSound { get; set; } = "";
    public int StartTime { get; set; }
    public int ActionTime { get; set; }
    public string FlightEffect { get; set; } = "";
    public string MirrorSkew { get; set; } = "";
    public string FlightSound { get; set; } = "";
    public int FlightTime { get; set; }
    public int IsMove { get; set; }
    public int IsAlone { get; set; }
    public string HitEffect { get; set; } = "";
    public string EffectLink { get; set; } = "";
    public int ShakeDelay { get; set; }
    public string Shake { get; set; } = "";
    public string HitEffect2D { get; set; } = "";
    public string HitPos { get; set; } = "";
    public string HitSound { get; set; } = "";
    public int HitTime { get; set; }
    public int HitShake { get; set; }
    public string AwakenName { get; set; } = "";
    public string AwakenDescribe { get; set; } = "";
}

public class NewBuffListConfig
{
    public int ID { get; set; }
    public int BuffID { get; set; }
    public int Classify { get; set; }
    public int IsRepetition { get; set; }
    public string Mark { get; set; } = "";
    public string Describe { get; set; } = "";
    public string Icon { get; set; } = "";
    public int IsUseful { get; set; }
    public int IsControl { get; set; }
    public int IsDispel { get; set; }
    public int IsShare { get; set; }
    public string ProUpTips { get; set; } = "";
    /// <summary>
    /// Shares its name with the enum Buff_MouObj, whose values run from 0 (FriendlySelf) to 8
    /// (TriggerMan). An int accepts numbers outside that range too.
    /// </summary>
    public int MouObj { get; set; }
    public string MouCon { get; set; } = "";
    public float BasePro { get; set; }
    public float LvUpPro { get; set; }
    /// <summary>
    /// A whole number, while AwaProSpan below is a float. With an integer level of 5 and a span of
    /// 2, division gives 2 here but 2.5 there, so the same formula can round differently.
    /// </summary>
    public int LvProSpan { get; set; }
    public float AwaUpPro { get; set; }
    public float AwaProSpan { get; set; }
    public int MouBout { get; set; }
    public string ValUpTips { get; set; } = "";
    /// <summary>
    /// Spelled like the enum Buff_Fuction. It's text, so it can't be cast to that enum directly.
    /// </summary>
    public string Fuction { get; set; } = "";
    public string TriCon { get; set; } = "";
    public string TriEff2D { get; set; } = "";
    public string TriEff3D { get; set; } = "";
    public string ValType { get; set; } = "";
    public float BaseVal { get; set; }
    public float LvUpVal { get; set; }
    public int LvValSpan { get; set; }
    public float AwaUpVal { get; set; }
    public int AwaValSpan { get; set; }
    public string MouEff2D { get; set; } = "";
    public string MouEff3D { get; set; } = "";
    public string EffectLink { get; set; } = "";
    public string BuffPos { get; set; } = "";
}

public class RoleSkillUpConfig
{
    public int ID { get; set; }
    public int RoleRating { get; set; }
    public int SkillType { get; set; }
    /// <summary>
    /// One of three columns, with RoleRating and SkillType, that describe which upgrade a row is
    /// about. A search by level alone can match several rows.
    /// </summary>
    public int SkillLevel { get; set; }
    public string ConsumeList { get; set; } = "";
    public int UpCurrency { get; set; }
    public int TotalCurrency { get; set; }
}
