using System.Text;

namespace VelkGame;

/// <summary>Information about the computer that the game is running on.</summary>
public static class DeviceInfo
{
    private static AppHost Host => App.Current.Host;

    /// <summary>Returns a description of the computer for the log.</summary>
    public static string GetDeviceInfo()
    {
        var report = new StringBuilder("Device Info:").AppendLine();
        AppendSection("Device:",
            ("Device Name", Host.DeviceName),
            ("System Memory(MB)", Host.MemoryMegabytes),
            ("OS", Host.SystemName),
            ("Device Identifier", Host.DeviceId));
        AppendSection("CPU:",
            ("CPU Type", Host.ProcessorName),
            ("CPU Count", Environment.ProcessorCount));
        AppendSection("GPU:",
            ("GPU Name", Host.GraphicsName),
            ("GPU Memory(MB)", Host.GraphicsMegabytes));
        return report.ToString();

        void AppendSection(string name, params (string Label, object Value)[] details)
        {
            report.AppendLine(name);
            foreach ((string label, object value) in details) report.AppendLine($"  {label}:{value}");
        }
    }

    /// <summary>Returns the description of the computer that's sent to the game server with each login.</summary>
    public static Client.DeviceInfo CreateMessage() => new()
    {
        deviceModel = Host.DeviceName,
        cpuType = Host.ProcessorName,
        cpuCoreNum = Environment.ProcessorCount,
        cpuFrequency = Host.ProcessorMegahertz,
        systemMemory = Host.MemoryMegabytes,
        gpuName = Host.GraphicsName,
        gpuType = Host.GraphicsInterface,
        gpuMemory = Host.GraphicsMegabytes,
        maxTextureSize = Host.MaxTextureSize,
    };
}
