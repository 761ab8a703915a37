using SkiaSharp;

namespace VelkGame.Engine;

/// <summary>What the frame loop asks of the top of the node tree.</summary>
public interface IStage
{
    /// <summary>Sends touches, keys and typed text to the nodes.</summary>
    void TakeInput(Input input);

    /// <summary>Runs the nodes' own per-frame work and transitions.</summary>
    void Update(float seconds);

    void Layout();

    /// <summary>Draws in canvas units.</summary>
    void Draw(SKCanvas canvas, float pixelsPerUnit);
}
