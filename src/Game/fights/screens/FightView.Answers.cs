using VelkGame;

namespace UIPrefab;

// What the things of a fight say about themselves when they are tapped.
public partial class UI_FightView
{
    private static readonly Dictionary<string, string> obstacles = new()
    {
        ["ice"] = Texts.FightTapIce, ["vines"] = Texts.FightTapVines, ["chain"] = Texts.FightTapChain,
        ["crate"] = Texts.FightTapCrate,
        ["rock"] = Texts.FightTapRock,
    };

    /// <summary>Answers a tap with a sentence, unless a lesson is talking.</summary>
    internal void Explain(string text)
    {
        if (GuideManager.Instance.HasWorkingGuide()) return;
        m_Answer.m_PromptText.Text = text;
        m_answer.Play();
    }

    /// <summary>What the player uses all the time is explained when he does it first.</summary>
    private void ExplainOnce(string text)
    {
        if (!GuideManager.Instance.HasWorkingGuide() && FightUtil.Session.ShownHints.Add(text)) Explain(text);
    }

    private void ExplainSpecial(EMElementType type)
    {
        string? text = type switch
        {
            EMElementType.Bomb => Texts.FightTapBomb,
            EMElementType.RocketRow or EMElementType.RocketColumn => Texts.FightTapRocket,
            EMElementType.Element => Texts.FightTapOrb,
            _ => null,
        };
        if (text == null || GuideManager.Instance.HasWorkingGuide()) return;
        ExplainOnce(text);
        GuideManager.Instance.SkipTutorialFor(Texts.LessonSpecialStones);
    }

    /// <summary>Tells why a piece stays: what it is, or what lies on it.</summary>
    private void ExplainRefused(ItemSnapshot item)
    {
        string obstacle = (item.CoverIcon != "" ? item.CoverIcon : item.Icon).Split('-')[0];
        if (obstacles.TryGetValue(obstacle, out string? text)) Explain(text);
        else ExplainOnce(Texts.FightTapAlone);
    }
}
