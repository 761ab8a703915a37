namespace VelkGame.Engine;

/// <summary>
/// The content files, found by their path with or without extension, whatever the letters' case. Loaded things are answered
/// on the main thread, always after the asking call has returned.
/// </summary>
public sealed class Assets(string folder, Action<Action> post)
{
    private readonly Lazy<Dictionary<string, string>> _files = new(() => Index(folder));

    public string Folder => folder;

    /// <summary>The full path of a file; null if there is none.</summary>
    public string? Find(string path) => _files.Value.GetValueOrDefault(Normal(path));

    /// <summary>Reads a file on another thread; null comes back when there is none.</summary>
    /// <returns>Disposing it forgets the request.</returns>
    public IDisposable Load(string path, Action<byte[]?> done, Scope? owner = null)
    {
        var request = new Request(done, owner);
        owner?.Own(request);
        Task.Run(() =>
        {
            byte[]? bytes = null;
            try
            {
                if (Find(path) is { } file) bytes = File.ReadAllBytes(file);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineLog.Error($"{path} can't be read", e);
            }
            post(() => request.Answer(bytes));
        });
        return request;
    }

    private static Dictionary<string, string> Index(string folder)
    {
        var files = new Dictionary<string, string>();
        if (!Directory.Exists(folder)) return files;
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            string path = Normal(Path.GetRelativePath(folder, file));
            files[path] = file;
            files.TryAdd(Path.ChangeExtension(path, null), file);
        }
        return files;
    }

    private static string Normal(string path) => path.Replace('\\', '/').Trim('/').ToLowerInvariant();

    private sealed class Request(Action<byte[]?> done, Scope? owner) : IDisposable
    {
        private bool _ended;

        public void Answer(byte[]? bytes)
        {
            if (_ended) return;
            Dispose();
            done(bytes);
        }

        public void Dispose()
        {
            if (_ended) return;
            _ended = true;
            owner?.Release(this);
        }
    }
}
