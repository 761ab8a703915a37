namespace VelkGame.Engine;

/// <summary>Text with links that can be clicked.</summary>
public class RichText : Text
{
    public RichText() => Clicked.Add(RaiseLinkClicked);

    /// <summary>Raised with the link's address in <see cref="PointerEvent.Link"/>.</summary>
    public Listeners<PointerEvent> LinkClicked { get; } = new("A LinkClicked handler");

    protected override bool AcceptsTouch(float x, float y) => LinkAt(x, y) != null;

    private void RaiseLinkClicked(PointerEvent e)
    {
        var (x, y) = GlobalToLocal(e.X, e.Y);
        if (LinkAt(x, y) is not { } link) return;
        e.Link = link;
        e.Sender = this;
        LinkClicked.Raise(e);
    }

    private string? LinkAt(float x, float y) => Block.LinkAt(x - Origin.X, y - Origin.Y);
}
