/*
 * Plays transitions that are built from XML layouts and checks which values, labels and callbacks
 * they produce over time. The constructor builds a component with the one-second transition "move"
 * and hooks its labels so that each writes its name to a shared log. Tests add the end callback to
 * the same log, advance the time with Step and compare the order of the entries. Nothing moves
 * between steps, so starting values can be checked right after a transition is played.
 */
using System.Xml.Linq;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class TransitionTests : IDisposable
{
    private readonly HeadlessApp _app = new();
    private readonly Component _component;
    private readonly Transition _move;
    private readonly List<string> _log = [];

    public TransitionTests()
    {
        // Keys and labels are deliberately usable only by their times, not their order in the
        // layout: the key at 1 precedes the one at 0.5, and "late" precedes "early". The box moves
        // by 100 over the whole second but is opaque after half of it.
        _component = Build("""
            <component name="Test" size="100 100">
              <image name="Box" at="10 10 20 20"/>
              <transition name="move">
                <key t="0" of="Box" dx="0" alpha="0"/>
                <key t="1" of="Box" dx="100" ease="linear"/>
                <key t="0.5" of="Box" alpha="1" ease="linear"/>
                <label t="0" name="start"/>
                <label t="0.6" name="late"/>
                <label t="0.4" name="early"/>
              </transition>
            </component>
            """);
        _app.App.Root.Add(_component);
        _move = _component.FindTransition("move")!;
        foreach (string label in (string[])["start", "early", "late"]) _move.SetHook(label, () => _log.Add(label));
    }

    private Node Box => _component.Child("Box")!;

    public void Dispose() => _app.Dispose();

    /// <summary>
    /// Fills an empty component from the layout and returns it outside the node tree, so the caller
    /// has to add it to the root. The parser keeps line information on the XML elements.
    /// </summary>
    internal static Component Build(string layout)
    {
        var component = new Component { Address = "test" };
        new LayoutComponent(XElement.Parse(layout, LoadOptions.SetLineInfo), new LayoutReader("Common", "test")).Build(component);
        return component;
    }

    [Fact]
    public void Transition_moves_its_parts_and_triggers_its_labels_in_order()
    {
        _move.Play(() => _log.Add("end"));
        // The first keys apply as soon as Play is called, before any frame.
        Assert.Equal(0, Box.Alpha);

        // Half of the linear move is 50, and the fade is just complete. The tolerances allow for
        // frames that do not hit 0.5 exactly.
        _app.Step(0.5);
        Assert.Equal(50, Box.OffsetX, 1f);
        Assert.Equal(1, Box.Alpha, 0.05f);

        _app.Step(1);
        Assert.Equal(["start", "early", "late", "end"], _log);
        Assert.Equal(100, Box.OffsetX);
        Assert.False(_move.Playing);
    }

    [Fact]
    public void Length_and_label_times_of_a_transition_come_from_the_layout()
    {
        Assert.Equal(1, _move.TotalTime);
        Assert.Equal(0.6, _move.GetLabelTime("late"));
    }

    [Fact]
    public void Animation_started_at_the_end_of_a_transition_begins_in_the_same_frame()
    {
        // Starts at 1 so that the tween's first value is noticeable. The transition ends within
        // this step, and a tween that waited for the next frame would leave 1 here.
        float alpha = 1;
        _move.Play(() => Tween.To(0, 1, 1, value => alpha = value));
        _app.Step(1);
        Assert.Equal(0, alpha);
    }

    [Fact]
    public void Playing_a_transition_backward_triggers_its_labels_in_reverse_order()
    {
        _move.PlayReverse(() => _log.Add("end"));
        // Playing backward first jumps to the final state. The label at time 0 is therefore
        // reached last, just before the callback.
        Assert.Equal(100, Box.OffsetX);

        _app.Step(2);
        Assert.Equal(["late", "early", "start", "end"], _log);
        Assert.Equal(0, Box.OffsetX);
    }

    [Fact]
    public void Transition_without_duration_ends_immediately()
    {
        // The range is empty, so the final state and the callback must come before PlayBetween
        // returns. No step is run, and no label is triggered.
        _move.PlayBetween(1, 1, () => _log.Add("end"));
        Assert.Equal(100, Box.OffsetX);
        Assert.Equal(["end"], _log);
    }

    [Fact]
    public void Transition_continues_while_hidden_but_ends_when_its_component_is_disposed()
    {
        _component.Visible = false;
        _move.Play(() => _log.Add("end"));
        _app.Step(2);
        Assert.Contains("end", _log);

        // Removes the "end" of the first run, which would otherwise hide whether disposing the
        // component suppresses the second one.
        _log.Clear();
        _move.Play(() => _log.Add("end"));
        _component.Dispose();
        _app.Step(2);
        Assert.DoesNotContain("end", _log);
    }

    [Fact]
    public void Automatic_transition_can_start_another_transition()
    {
        // "first" starts without a call to Play and starts "second" at 0.5, which then ends at
        // 1.5, within the two seconds below. One moves x and the other y, so both results can be
        // seen on the same box.
        Component component = Build("""
            <component name="Test" size="100 100">
              <image name="Box" at="0 0 20 20"/>
              <transition name="first" auto="true">
                <key t="0" of="Box" dx="0"/><key t="1" of="Box" dx="100"/><play t="0.5" name="second"/>
              </transition>
              <transition name="second"><key t="0" of="Box" dy="0"/><key t="1" of="Box" dy="50"/></transition>
            </component>
            """);
        _app.App.Root.Add(component);
        _app.Step(2);

        Node box = component.Child("Box")!;
        Assert.Equal((100, 50), (box.OffsetX, box.OffsetY));
    }

    [Fact]
    public void Transition_with_a_delay_can_be_repeated_and_paused()
    {
        // The delay applies once, so the runs last from 0.5 to 1.5 and from 1.5 to 2.5. At 0.4 +
        // 1.8 = 2.2 the second run has passed "late" at 2.1 but has not ended. The paused five
        // seconds do not count, and another 0.5 reaches the end.
        _move.Play(() => _log.Add("end"), times: 2, delay: 0.5);
        _app.Step(0.4);
        Assert.Empty(_log);

        _app.Step(1.8);
        _move.Paused = true;
        _app.Step(5);
        Assert.Equal(["start", "early", "late", "start", "early", "late"], _log);

        _move.Paused = false;
        _app.Step(0.5);
        Assert.Equal("end", _log[^1]);
    }

    [Fact]
    public void Endless_transition_repeats_until_it_is_stopped()
    {
        // A count of -1 repeats without end. After 10.5 seconds the box is halfway through a run,
        // so the 100 below comes from Stop, which jumps to the final state and calls back on
        // request.
        _move.Play(() => _log.Add("end"), times: -1);
        _app.Step(10.5);
        Assert.True(_move.Playing);

        _move.Stop(callBack: true);
        Assert.Equal(100, Box.OffsetX);
        Assert.Equal("end", _log[^1]);
    }

    [Fact]
    public void Label_handler_can_play_the_transition_backward()
    {
        _move.SetHook("early", () =>
        {
            // The backward run passes "early" again. Without removing the hook first, it would
            // restart there each time and never reach "start".
            _move.SetHook("early", null);
            _move.PlayReverse(() => _log.Add("reverse end"));
        });
        _move.Play(() => _log.Add("end"));

        _app.Step(3);
        // "early" is missing because its logging hook was replaced, and "end" because the backward
        // run drops the callback of the forward one.
        Assert.Equal(["start", "late", "start", "reverse end"], _log);
    }
}
