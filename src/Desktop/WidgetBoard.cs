/*
 * Builds a panel in its constructor and wires its widgets to sound and animation. Put places each
 * direct child in the panel's own coordinates, and handlers do the rest: the slider sets the music
 * volume, the check button drives the board's music channel, and the bell moves the whole board.
 * The sound channel is requested before the constructor's body runs, so App.Current must be ready
 * by then.
 */
using SkiaSharp;
using VelkGame.Engine;

namespace VelkGame.Desktop;

/// <summary>A panel over the first scene with the widgets of the kit at work.</summary>
internal sealed class WidgetBoard : Component
{
    private readonly SoundChannel _music = App.Current.Sound.AddChannel(music: true, loops: true);

    public WidgetBoard()
    {
        Style = Theme.Get("panel");
        SetSize(702, 424);
        // Needs the Height from SetSize. The board keeps 24 units to the left and bottom edges.
        SetPosition(24, App.CanvasHeight - Height - 24);
        var title = new Text { Text = "VelkGame", Look = Theme.Text("title"), Align = TextAlign.Centre, Fit = TextFit.Wrap };
        Put(title, 24, 16, 654, 48);

        var list = Put(new List { Layout = ListLayout.Row, ColumnGap = 8 }, 24, 80, 654, 104);
        foreach (string name in Pictures.Names.Where(name => name.StartsWith("icon-")))
        {
            var cell = new Button { Style = Theme.Get("cell-blue"), Width = 104, Height = 104, Icon = name, Sound = "ui_item" };
            // Each pass of the loop has its own cell, so only the clicked one shakes.
            cell.Clicked.Add(() => cell.Shake(0.3, 6));
            list.Add(cell);
        }

        var bar = Put(new ProgressBar { TitleKind = BarTitle.Percent }, 24, 208, 316, 28);
        Tween.To(0, 100, 3, value => bar.Value = value).Loops(-1, LoopKind.Yoyo).OwnedBy(Scope);
        var volume = Put(new Slider { Value = 60 }, 362, 208, 316, 28);
        // Converts percent to a fraction: 60 becomes 0.6.
        volume.Changed.Add(() => App.Current.Sound.MusicVolume = (float)volume.Value / 100);

        Put(new TextInput { Prompt = "Your name" }, 24, 256, 316, 64);
        var music = new Button { Mode = ButtonMode.Check, Style = Theme.Get("button-blue"), Text = "Music" };
        music.SelectedTitle = "Silence";
        Put(music, 362, 256, 316, 64);
        music.Changed.Add(() => _music.Play(music.Selected ? "mu-ui_castle" : "", 1));

        var bell = new Button { Style = Theme.Get("button-gold"), Text = "Ring the bell", Sound = "ui_ok" };
        Put(bell, 190, 336, 322, 72);
        bell.Clicked.Add(() => this.PunchPlace(0, -12, 0.5));
        // From makes CanvasHeight the start of the move, so the board rises from below the canvas
        // to the position set above.
        this.MoveYTo(App.CanvasHeight, 0.4).Ease(Ease.OutBack).From();
    }

    private T Put<T>(T node, float x, float y, float width, float height) where T : Node
    {
        node.SetPosition(x, y);
        node.SetSize(width, height);
        Add(node);
        return node;
    }
}
