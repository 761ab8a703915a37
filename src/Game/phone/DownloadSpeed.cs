using System.Globalization;
using System.Text.RegularExpressions;

namespace VelkGame;

/// <summary>Measures the speed of a download. The total size is at the end of the updater's description.</summary>
internal sealed partial class DownloadSpeed
{
    private const int Samples = 5;
    private const double SampleSeconds = 0.5, Unbelievable = 20_000_000;
    private const string Unknown = "D";

    private static readonly string[] Units = ["B", "K", "M"];

    private readonly Queue<(double Time, double Bytes)> _samples = [];
    private double? _total;
    private string _last = Unknown;

    public string DescribeProgress(float progress, string description)
    {
        double now = App.Current.Clock.FrameTime;
        if (_total == null)
        {
            if (TotalSize().Match(description) is { Success: true } size)
                _total = double.Parse(size.Groups[1].Value, CultureInfo.InvariantCulture)
                    * (size.Groups[2].Value == "K" ? 1 << 10 : 1 << 20);
            _samples.Clear();
            _samples.Enqueue((now, 0));
        }
        if (_total is not { } total || now - _samples.Last().Time <= SampleSeconds) return _last;
        _samples.Enqueue((now, total * progress));
        if (_samples.Count > Samples) _samples.Dequeue();
        (double since, double before) = _samples.Peek();
        return _last = Format((total * progress - before) / (now - since));
    }

    /// <summary>Formats a number of bytes per second, in a suitable unit.</summary>
    internal static string Format(double speed)
    {
        if (speed > Unbelievable) return Unknown;
        int unit = 0;
        for (; speed > 1024 && unit < Units.Length - 1; unit++) speed /= 1024;
        return $" {speed:0.0}{Units[unit]}/s";
    }

    [GeneratedRegex(@"(\d+(?:\.\d+)?)([KM])B\s*$")]
    private static partial Regex TotalSize();
}
