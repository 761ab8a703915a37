using System.Numerics;

namespace UIPrefab;

/// <summary>A chapter's title, its lock, and the flag that marks the player's farthest chapter.</summary>
public partial class UI_Chapter
{
    private const double FadeSeconds = 0.8;

    private Tween? _fade;

    public void Refresh(Chapter chapter, bool isFarthest)
    {
        string name = WorldMap.GetChapterNameByConfig(chapter.config);
        m_Lock.Visible = !chapter.unlocked;
        m_Flag.Visible = isFarthest;
        m_Title.m_titleBtn.Visible = m_Title.m_titleSort.Visible = chapter.unlocked;
        // Disabling this button gives the chapter's number a different background, which marks the farthest chapter.
        m_Title.m_titleBtn.Enabled = !isFarthest;
        m_Title.m_titleSort.Text = $"{chapter.config.Sort}";
        m_Title.m_titleName.Text = chapter.unlocked ? name : $"{chapter.config.Sort}.{name}";
    }

    /// <summary>Centers the control on a point of the canvas.</summary>
    public void CenterOn(Vector2 position) => SetPosition(position.X - Width / 2, position.Y - Height / 2);

    public void SetShown(bool shown, bool instantly)
    {
        _fade?.Dispose();
        float alpha = shown ? 1 : 0;
        if (instantly)
            Alpha = alpha;
        else
            _fade = Tween.To(Alpha, alpha, FadeSeconds, value => Alpha = value).Ease(Ease.OutQuad).OwnedBy(Scope);
    }
}
