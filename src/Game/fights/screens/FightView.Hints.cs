using VelkGame;

namespace UIPrefab;

// Shows hints that explain items, fighters and buttons when they're tapped.
public partial class UI_FightView
{
    private static readonly Dictionary<string, string> obstacleHints = new()
    {
        ["ice"] = Texts.FightTapIce,
        ["vines"] = Texts.FightTapVines,
        ["chain"] = Texts.FightTapChain,
        ["crate"] = Texts.FightTapCrate,
        ["rock"] = Texts.FightTapRock,
    };

    /// <summary>Shows a hint, unless a tutorial is running.</summary>
    internal void ShowHint(string text)
    {
        if (GuideManager.Instance.HasWorkingGuide()) return;

        m_Answer.m_PromptText.Text = text;
        m_answer.Play();
    }

    /// <summary>Shows a hint only the first time, for actions that players repeat often.</summary>
    private void ShowHintOnce(string text)
    {
        if (GuideManager.Instance.HasWorkingGuide()) return;

        bool isNew = FightUtil.Session.ShownHints.Add(text);
        if (isNew) ShowHint(text);
    }

    private void ExplainSpecialItem(EMElementType type)
    {
        string? text = type switch
        {
            EMElementType.Bomb => Texts.FightTapBomb,
            EMElementType.RocketRow or EMElementType.RocketColumn => Texts.FightTapRocket,
            EMElementType.Element => Texts.FightTapOrb,
            _ => null,
        };
        if (text == null || GuideManager.Instance.HasWorkingGuide()) return;

        ShowHintOnce(text);
        GuideManager.Instance.SkipTutorialFor(Texts.LessonSpecialStones);
    }

    /// <summary>Explains why an item can't be cleared.</summary>
    private void ExplainRefusal(ItemSnapshot item)
    {
        // Icons of damaged obstacles have a suffix, such as "ice-cracked".
        string icon = item.CoverIcon != "" ? item.CoverIcon : item.Icon;
        string obstacle = icon.Split('-')[0];
        if (obstacleHints.TryGetValue(obstacle, out string? text))
            ShowHint(text);
        else
            ShowHintOnce(Texts.FightTapAlone);
    }
}
