using System.Globalization;
using System.Text;
using System.Text.Json;

namespace VelkGame;

/// <summary>Sends exceptions to the crash log. Exceptions with the same stack trace are only sent once.</summary>
public sealed class Report
{
    private const int MaxReports = 100;
    private const string ExceptionRoute = "add", CrashRoute = "ios";

    private readonly string url, version;
    private readonly HashSet<string> reportedDic = [];

    private Report(string url, string version)
    {
        this.url = url;
        this.version = version;
    }

    private static string LastCrashFile => Path.Combine(App.Current.Host.DataFolder, "crash.txt");

    /// <summary>Starts reporting exceptions. If the game crashed last time, this also reports that crash.</summary>
    public static void Init(string url, string version)
    {
        var report = new Report(url, version);
        // Subscribe to the engine's log, because the login site can turn off the game's own.
        EngineLog.Sink += report.OnEngineMessage;
        // The game must start even if the file about the last crash can't be read.
        if (File.Exists(LastCrashFile)) Guard.Call(report.ReportLastCrash, "The last crash");
    }

    /// <summary>Saves a crash for the next run, because this one can't send anything anymore.</summary>
    public static void SaveCrash(object crash) => SafeFile.Write(LastCrashFile, Encoding.UTF8.GetBytes($"{crash}"));

    private void ReportLastCrash()
    {
        string crash = $"Last Crash Time: {File.GetLastWriteTime(LastCrashFile)}\n{File.ReadAllText(LastCrashFile)}\n";
        Debug.Log(crash);
        ReportError(crash, CrashRoute);
        File.Delete(LastCrashFile);
    }

    private void OnEngineMessage(string message, Exception? exception)
    {
        if (exception != null) ReportException(exception);
    }

    private void ReportException(Exception exception)
    {
        string trace = exception.StackTrace ?? "";
        lock (reportedDic)
        {
            if (reportedDic.Count >= MaxReports) return;

            bool isNew = reportedDic.Add(trace);
            if (!isNew) return;
        }

        string content = exception.Message == "" ? trace : $"{exception.Message}\n{trace}";
        if (content != "") ReportError(content, ExceptionRoute);
    }

    private void ReportError(string message, string route)
    {
        if (!App.IsRunning) return;

        const string notReported = "NULL";
        string report = JsonSerializer.Serialize(new
        {
            version,
            platform = PlatformTools.PlatformName,
            device_id = App.Current.Host.DeviceId,
            user_id = notReported,
            user_name = notReported,
            report_time = DateTime.Now.ToString(CultureInfo.CurrentCulture),
            content = message,
            inbattle = "0",
        });
        Web.PostForm(url + route, new KeyValuePair<string, string>("msg", report));
    }
}
