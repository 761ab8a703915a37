namespace VelkGame;

/// <summary>A number that counts up or down when it changes.</summary>
internal sealed class AnimatedNumber(Text text)
{
    private const double Duration = 0.6f;

    private Tween? _animation;
    private int _shown;

    /// <param name="isSameObject">
    /// Whether the number still belongs to the same object, such as the same hero. Otherwise, the new number appears without an
    /// animation.
    /// </param>
    public void Show(int value, bool isSameObject)
    {
        if (isSameObject && value == _shown) return;

        _animation?.Dispose();
        bool isAnimated = isSameObject && text.VisibleInTree;
        if (isAnimated)
            _animation = text.AnimateNumber(_shown, value, Duration);
        else
            text.Text = $"{value}";
        _shown = value;
    }
}
