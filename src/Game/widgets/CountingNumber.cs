namespace VelkGame;

/// <summary>A number that counts on to what it has become.</summary>
internal sealed class CountingNumber(Text text)
{
    private const double Seconds = 0.6f;

    private Tween? _count;
    private int _shown;

    /// <param name="counts">Whether it is still the number of the same thing.</param>
    public void Show(int value, bool counts)
    {
        if (counts && value == _shown) return;
        _count?.Dispose();
        if (counts && text.VisibleInTree) _count = text.AnimateNumber(_shown, value, Seconds);
        else text.Text = $"{value}";
        _shown = value;
    }
}
