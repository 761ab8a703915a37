/*
 * Queries the layouts of a few packages on a background thread once the singleton is created, and
 * lets a coroutine wait for success through Retry.
 */
using System.Collections;

namespace VelkGame;

/// <summary>Loads the layouts of the first screens in the background.</summary>
public sealed class ProLoadPrefabMgr : Singleton<ProLoadPrefabMgr>
{
    private static readonly string[] Packages = ["UIPrefab", "Common", "MainUI"];

    private Task<bool> _loading = LoadLayouts();

    /// <summary>
    /// Checking completion first keeps Result from blocking the frame or rethrowing a loading
    /// exception.
    /// </summary>
    public bool ProLoadBasePrefabIsAllReady => _loading is { IsCompletedSuccessfully: true, Result: true };

    /// <summary>Waits until all layouts have been loaded.</summary>
    public IEnumerator ProLoadBasePrefabRes(Action<int, string>? notify)
    {
        notify?.Invoke(75, Texts.ProLoadBasePrefab);
        // An exception and a package without components both end the task unready, which counts as
        // the problem.
        return Retry.Until(
            () => ProLoadBasePrefabIsAllReady,
            getProblem: () => _loading.IsCompleted ? Texts.StartLevelMissing : null,
            retry: () => _loading = LoadLayouts());
    }

    /// <summary>
    /// Stops at the first package without components.
    /// </summary>
    private static Task<bool> LoadLayouts() => Task.Run(() => Packages.All(package => Layouts.GetComponentNames(package).Any()));
}
