/*
 * Parses a transition's keyframes, labels, sounds and links to other transitions, and builds a
 * playable Transition from them for a given component. The constructor groups keyframes into
 * tracks through ReadKeys and GetOrAddKeys. Build binds the tracks to that component's nodes,
 * turns the rest into timed actions and may subscribe to a controller, so that a page change
 * starts the transition.
 */
using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>A transition in a layout, with its keyframes, labels and sounds, and the other transitions that it starts.</summary>
internal sealed class LayoutTransition
{
    private readonly string _name;
    private readonly bool _autoPlay, _callsBackWhenReplaced;
    private readonly int _times = 1;
    private readonly double _totalTime;
    // The page change that starts the transition: a controller, its previous page and its new page. Layouts write it as
    // "state=open>claimed".
    private readonly (string Controller, string From, string To)? _trigger;
    /// <summary>
    /// Holds one entry per pair of path and property, with its keys in order of time.
    /// </summary>
    private readonly List<(string Node, Property Property, List<Keyframe> Keys)> _tracks = [];
    private readonly List<(double Time, string Label)> _labels = [];
    private readonly List<(double Time, string Sound)> _sounds = [];
    private readonly List<(double Time, string Node, string Transition)> _plays = [];

    public LayoutTransition(XElement element, LayoutReader reader)
    {
        _name = (string)element.Attribute("name")!;
        _autoPlay = (bool?)element.Attribute("auto") ?? false;
        _callsBackWhenReplaced = (bool?)element.Attribute("finishes") ?? false;
        _times = (int?)element.Attribute("times") ?? 1;
        _totalTime = (double?)element.Attribute("seconds") ?? 0;
        string[] trigger = ((string?)element.Attribute("when") ?? "").Split('=', '>');
        // "state=open>claimed" splits into three parts. A missing attribute gives a single empty
        // part, so there's no trigger, and other forms are ignored too.
        if (trigger.Length == 3) _trigger = (trigger[0], trigger[1], trigger[2]);

        foreach (XElement child in element.Elements())
        {
            double time = (double?)child.Attribute("t") ?? 0;
            // The duration stretches to the latest child: with seconds="1" and a key at 1.5, it
            // becomes 1.5. This lets the transition reach that key.
            _totalTime = Math.Max(_totalTime, time);
            string path = (string?)child.Attribute("of") ?? "";

            switch (child.Name.LocalName)
            {
                case "key": ReadKeys(child, reader, path, time); break;
                case "label": _labels.Add((time, (string)child.Attribute("name")!)); break;
                case "sound": _sounds.Add((time, (string)child.Attribute("name")!)); break;
                // Here the path names the component that has the other transition, not a node to
                // animate.
                case "play": _plays.Add((time, path, (string)child.Attribute("name")!)); break;
            }
        }
    }

    public Transition Build(Component component)
    {
        var transition = new Transition(_name, component.Scope)
        {
            TotalTime = _totalTime,
            AutoPlay = _autoPlay,
            AutoTimes = _times,
            CallsBackWhenReplaced = _callsBackWhenReplaced
        };

        // A track whose node isn't found is left out, and the rest of the transition still works.
        foreach ((string path, Property property, List<Keyframe> keys) in _tracks)
            if (FindNode(component, path) is { } node) transition.Add(property.CreateTrack(node, keys));
        // AddCue puts an action behind those with the same time, so the order of these loops
        // counts: at equal times, labels run first, then sounds, then other transitions. Playing
        // backward reverses this.
        foreach ((double time, string label) in _labels) transition.AddLabel(time, label);
        foreach ((double time, string sound) in _sounds) transition.AddCue(time, () => App.Current.Sound.Play(sound));
        // The other transition is looked up when the cue runs. It may not exist yet at this point,
        // because the component's transitions are built and added one after another.
        foreach ((double time, string path, string name) in _plays)
            transition.AddCue(time, () => PlayOtherTransition(component, path, name));

        // Some transitions start automatically when a controller changes from one page to another.
        if (_trigger is { } trigger && component.FindController(trigger.Controller) is { } controller)
        {
            controller.PageApplied += () =>
            {
                // Both pages must match: with "open>claimed", reaching "claimed" from a third page
                // doesn't start the transition.
                bool isTriggered = controller.PreviousIndex == controller.IndexOf(trigger.From)
                    && controller.SelectedIndex == controller.IndexOf(trigger.To);
                if (isTriggered) transition.Play();
            };
        }
        return transition;
    }

    private static void PlayOtherTransition(Component component, string path, string transition)
    {
        // Does nothing if the path leads to no node or to one that isn't a component, or if that
        // component lacks the transition.
        var target = FindNode(component, path) as Component;
        target?.FindTransition(transition)?.Play();
    }

    /// <summary>
    /// An empty path, which is what a missing "of" becomes, means the component itself.
    /// </summary>
    private static Node? FindNode(Component component, string path) => path == "" ? component : component.Find(path);

    /// <summary>
    /// Splits a key element into one keyframe per property, all with the same time and ease. An
    /// element that sets two properties therefore adds to two tracks.
    /// </summary>
    private void ReadKeys(XElement element, LayoutReader reader, string path, double time)
    {
        XAttribute? easeAttribute = element.Attribute("ease");
        Ease ease = easeAttribute == null ? Ease.OutQuad : reader.Read(easeAttribute, AttributeParser.ParseEnum<Ease>);

        // Except for "t" (the time), "of" (the node) and "ease" (the curve), all attributes are properties to animate.
        var settings = new List<Setting>();
        foreach (XAttribute attribute in element.Attributes())
            if (attribute.Name.LocalName is not ("t" or "of" or "ease")) reader.AddSetting(settings, attribute);

        // Keep the keyframes sorted by time.
        foreach (Setting setting in settings)
        {
            List<Keyframe> keys = GetOrAddKeys(path, setting.Property);
            // With keys at 0 and 0.5, a new one at 0.2 is inserted at index 1. One at 0.5 finds no
            // later key, so it's appended behind its equal. Elements can therefore appear in any
            // order in the layout.
            int nextKey = keys.FindIndex(key => key.Time > time);
            keys.Insert(nextKey < 0 ? keys.Count : nextKey, new Keyframe(time, setting, ease));
        }
    }

    /// <summary>
    /// Returns the list stored in the track itself, not a copy, so the caller's insertions change
    /// the track.
    /// </summary>
    private List<Keyframe> GetOrAddKeys(string path, Property property)
    {
        int index = _tracks.FindIndex(track => track.Node == path && track.Property == property);
        if (index >= 0) return _tracks[index].Keys;

        var keys = new List<Keyframe>();
        _tracks.Add((path, property, keys));
        return keys;
    }

    /// <param name="Ease">Easing from the previous keyframe to this one.</param>
    internal sealed record Keyframe(double Time, Setting Setting, Ease Ease);
}
