using System.Globalization;
using System.Text.RegularExpressions;

namespace VelkGame;

/// <summary>
/// Measures the speed of a download. The total size is read from the end of the updater's status text, such as "1M/2MB".
/// </summary>
internal sealed partial class DownloadSpeed
{
    private const int MaxSamples = 5;
    private const double SampleInterval = 0.5, MaxPlausibleSpeed = 20_000_000;
    private const string Unknown = "D";

    private static readonly string[] Units = ["B", "K", "M"];

    private readonly Queue<(double Time, double Bytes)> _samples = [];
    private double? _totalBytes;
    private string _lastResult = Unknown;

    /// <summary>Returns the speed as text, or "D" if it isn't known yet.</summary>
    public string DescribeSpeed(float progress, string description)
    {
        double now = App.Current.Clock.FrameTime;
        if (_totalBytes == null)
        {
            // The description ends with the total size, such as "1M/2MB".
            _totalBytes = ReadTotalBytes(description);
            _samples.Clear();
            _samples.Enqueue((now, 0));
        }

        bool isSampleDue = now - _samples.Last().Time > SampleInterval;
        if (_totalBytes == null || !isSampleDue) return _lastResult;

        double bytes = _totalBytes.Value * progress;
        _samples.Enqueue((now, bytes));
        if (_samples.Count > MaxSamples) _samples.Dequeue();

        // Calculate the average speed since the oldest sample.
        (double firstTime, double firstBytes) = _samples.Peek();
        _lastResult = FormatSpeed((bytes - firstBytes) / (now - firstTime));
        return _lastResult;
    }

    /// <summary>Formats a speed in bytes per second, using a suitable unit.</summary>
    internal static string FormatSpeed(double speed)
    {
        if (speed > MaxPlausibleSpeed) return Unknown;

        int unit = 0;
        while (speed > 1024 && unit < Units.Length - 1)
        {
            speed /= 1024;
            unit++;
        }
        return $" {speed:0.0}{Units[unit]}/s";
    }

    private static double? ReadTotalBytes(string description)
    {
        Match size = TotalSizePattern().Match(description);
        if (!size.Success) return null;

        int unit = size.Groups[2].Value == "K" ? 1 << 10 : 1 << 20;
        return double.Parse(size.Groups[1].Value, CultureInfo.InvariantCulture) * unit;
    }

    [GeneratedRegex(@"(\d+(?:\.\d+)?)([KM])B\s*$")]
    private static partial Regex TotalSizePattern();
}
