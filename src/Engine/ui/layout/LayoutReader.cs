using System.Xml;
using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>Reads the attributes in a layout file. Invalid attributes are logged with their line numbers and skipped.</summary>
internal sealed class LayoutReader(string package, string file)
{
    /// <summary>
    /// Returns the full address of a component. Layouts refer to it as "ItemCell" if it's in the same package, otherwise as
    /// "Common.ItemCell".
    /// </summary>
    public string GetFullAddress(string component)
    {
        int dot = component.IndexOf('.');
        return dot < 0 ? $"ui://{package}/{component}" : $"ui://{component[..dot]}/{component[(dot + 1)..]}";
    }

    public void AddSetting(List<Setting> settings, XAttribute attribute)
    {
        if (Properties.Find(attribute.Name.LocalName) is not { } property) LogWarning(attribute, "There is no attribute");
        else if (Read(attribute, property.ParseSetting) is { } setting) settings.Add(setting);
    }

    public T? Read<T>(XAttribute attribute, Func<string, T> read)
    {
        try { return read(attribute.Value); }
        catch (Exception e) when (e is FormatException or OverflowException or ArgumentException or IndexOutOfRangeException)
        {
            LogWarning(attribute, "Can't read");
            return default;
        }
    }

    private void LogWarning(XAttribute attribute, string problem) =>
        EngineLog.Warn($"{file}({((IXmlLineInfo)attribute).LineNumber}): {problem} {attribute}");
}
