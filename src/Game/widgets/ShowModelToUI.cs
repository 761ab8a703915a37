global using ShowModelToUI = UIPrefab.UI_ShowModelToUI;

using SkiaSharp;

namespace UIPrefab;

/// <summary>Shows a hero, a soldier or the Titan on a stage. The player can turn the figure by dragging.</summary>
public partial class UI_ShowModelToUI
{
    private const float DefaultScale = 2, AvatarScaleUnit = 1_000_000, SpaceForCard = 60, MinWidth = 0.12f;
    private const double TurnSeconds = 0.25;

    /// <summary>Name of the default base below a figure, as it's written in tables.</summary>
    private const string DefaultBaseName = "Base_Normal";

    private static readonly SKColor GlowColor = new(0xBF, 0xE4, 0xFF);

    private Figure? _model;
    private Effect? _effect;
    private Tween? _turnAnimation;
    private float _angle, _dragX, _baseY, _scale;
    private int _lastModelId = -1;
    private string _defaultBackground = "", _defaultBase = "";

    protected override void OnBuilt()
    {
        // Some figures replace these defaults.
        _baseY = m_Base.Y;
        _defaultBackground = m_Background.Icon;
        _defaultBase = m_Base.Icon;

        m_RawImage.TouchBegan.Add(e =>
        {
            _turnAnimation?.Dispose();
            _dragX = e.X;
        });
        m_RawImage.TouchMoved.Add(e =>
        {
            float distance = e.X - _dragX;
            _dragX = e.X;
            TurnTo(_angle - distance);
        });
        m_RawImage.TouchEnded.Add(TurnToNearestSide);
    }

    /// <summary>Shows a figure on a stage. The table can replace the default background and the base below the figure.</summary>
    /// <param name="isLucyCard">Whether to leave room for a card below.</param>
    /// <param name="bIdle">Whether to skip the figure's animation and voice.</param>
    public void ShowModel(ModelListConfig config, bool isLucyCard = false, Action<Figure>? onLoadEnd = null, bool bIdle = false)
    {
        bool hasOwnBackground = config.UIBG is not ("" or "0");
        bool hasOwnBase = config.UIPlatform is not ("" or "0" or DefaultBaseName);
        m_Background.Icon = hasOwnBackground ? config.UIBG : _defaultBackground;
        m_Base.Icon = hasOwnBase ? config.UIPlatform : _defaultBase;
        m_Base.Y = isLucyCard ? _baseY - SpaceForCard : _baseY;
        m_ModelParent.Y = m_Base.Y + m_Base.Height / 2;

        if (_model == null || _lastModelId != config.ModelID) ReplaceFigure(config);
        if (!bIdle)
        {
            _model!.Play("Ui");
            SoundManager.Instance.PlayVO(config.ShowVoice);
        }
        onLoadEnd?.Invoke(_model!);
    }

    /// <summary>Plays an effect on the figure, and ends the previous one.</summary>
    public void ShowEffectOnModel(string name)
    {
        FXManager.Instance.RecycleEffect(_effect);
        _effect = FXManager.Instance.GetEffect(name, m_Effects, scale: 2);
    }

    protected override void OnHidden()
    {
        base.OnHidden();
        SoundManager.Instance.StopVOSound();
    }

    private void ReplaceFigure(ModelListConfig config)
    {
        _model?.Dispose();
        // The effect is for the previous figure.
        FXManager.Instance.RecycleEffect(_effect);
        _effect = null;
        _model = AddFigure(config.ResourceUI);
        _lastModelId = config.ModelID;
        _scale = config.AvatarScaleUI > 0 ? DefaultScale * config.AvatarScaleUI / AvatarScaleUnit : DefaultScale;
        TurnTo(0);
    }

    private Figure AddFigure(string name)
    {
        var figure = new Figure(name);
        m_ModelParent.Add(figure);
        Node? body = figure.Child("Parts");
        if (body != null) figure.AddAt(new ModelBloom(body, GlowColor), figure.IndexOf(body));
        return figure;
    }

    /// <summary>Turns the figure until its front or back faces the player.</summary>
    private void TurnToNearestSide()
    {
        float nearestSide = MathF.Round(_angle / 180) * 180;
        _turnAnimation = Tween.To(_angle, nearestSide, TurnSeconds, TurnTo).OwnedBy(Scope);
    }

    // The figure is flat, so it turns like a card. It keeps a minimum width, so that it never disappears.
    private void TurnTo(float angle)
    {
        _angle = angle;
        float width = MathF.Cos(angle * MathF.PI / 180);
        if (MathF.Abs(width) < MinWidth) width = width < 0 ? -MinWidth : MinWidth;
        _model?.SetScale(width * _scale, _scale);
    }
}
