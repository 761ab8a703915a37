using System.Collections;

namespace VelkGame;

/// <summary>Loads the layouts of the first screens in the background.</summary>
public sealed class ProLoadPrefabMgr : Singleton<ProLoadPrefabMgr>
{
    private static readonly string[] Packages = ["UIPrefab", "Common", "MainUI"];

    private Task<bool> _reading = Read();

    public bool ProLoadBasePrefabIsAllReady => _reading is { IsCompletedSuccessfully: true, Result: true };

    /// <summary>Waits until all layouts have been loaded.</summary>
    public IEnumerator ProLoadBasePrefabRes(Action<int, string>? notify)
    {
        notify?.Invoke(75, Texts.ProLoadBasePrefab);
        return Retry.Until(
            () => ProLoadBasePrefabIsAllReady, () => _reading.IsCompleted ? Texts.StartLevelMissing : null,
            () => _reading = Read());
    }

    private static Task<bool> Read() => Task.Run(() => Packages.All(package => Layouts.GetComponentNames(package).Any()));
}
