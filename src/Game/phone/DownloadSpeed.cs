using System.Globalization;
using System.Text.RegularExpressions;

namespace VelkGame;

/// <summary>Measures the speed of a download. The total size is at the end of the updater's description.</summary>
internal sealed partial class DownloadSpeed
{
    private const int MaxSamples = 5;
    private const double SampleInterval = 0.5, MaxPlausibleSpeed = 20_000_000;
    private const string Unknown = "D";

    private static readonly string[] Units = ["B", "K", "M"];

    private readonly Queue<(double Time, double Bytes)> _samples = [];
    private double? _totalBytes;
    private string _lastResult = Unknown;

    public string DescribeProgress(float progress, string description)
    {
        double now = App.Current.Clock.FrameTime;
        if (_totalBytes == null)
        {
            if (TotalSize().Match(description) is { Success: true } size)
                _totalBytes = double.Parse(size.Groups[1].Value, CultureInfo.InvariantCulture)
                    * (size.Groups[2].Value == "K" ? 1 << 10 : 1 << 20);
            _samples.Clear();
            _samples.Enqueue((now, 0));
        }
        if (_totalBytes is not { } total || now - _samples.Last().Time <= SampleInterval) return _lastResult;
        _samples.Enqueue((now, total * progress));
        if (_samples.Count > MaxSamples) _samples.Dequeue();
        (double since, double before) = _samples.Peek();
        return _lastResult = Format((total * progress - before) / (now - since));
    }

    /// <summary>Formats a number of bytes per second, in a suitable unit.</summary>
    internal static string Format(double speed)
    {
        if (speed > MaxPlausibleSpeed) return Unknown;
        int unit = 0;
        for (; speed > 1024 && unit < Units.Length - 1; unit++) speed /= 1024;
        return $" {speed:0.0}{Units[unit]}/s";
    }

    [GeneratedRegex(@"(\d+(?:\.\d+)?)([KM])B\s*$")]
    private static partial Regex TotalSize();
}
