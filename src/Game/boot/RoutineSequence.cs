using System.Collections;
using System.Diagnostics;

namespace VelkGame;

/// <summary>
/// A named step of a sequence. Log messages are indented while it's running, and its duration is logged at the end.
/// </summary>
public sealed class RoutineItem(string name, IEnumerator? routine)
{
    public string name { get; } = name;
    public bool isDone { get; private set; }

    public IEnumerator Run()
    {
        var watch = Stopwatch.StartNew();
        Logger.AddIndent();
        try
        {
            yield return routine;
            isDone = true;
        }
        finally
        {
            Logger.DecIndent();
        }
        Debug.Log($"{name}: {watch.ElapsedMilliseconds} ms");
    }
}

/// <summary>Steps that run one after another. If one fails or never ends, the next ones don't start.</summary>
public sealed class RoutineSequence(string name)
{
    private readonly List<RoutineItem> _routines = [];

    public string name { get; } = name;
    public bool isDone { get; private set; }

    public void AddRoutine(RoutineItem routine) => _routines.Add(routine);

    public IEnumerator Run()
    {
        foreach (RoutineItem routine in _routines) yield return routine.Run();
        isDone = true;
    }
}
