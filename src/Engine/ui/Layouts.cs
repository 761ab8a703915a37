using System.Xml;
using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>Builds components from the packages of layouts in content/ui.</summary>
public static class Layouts
{
    private const string Scheme = "ui://";

    /// <summary>The package of the view templates, which code knows by their paths.</summary>
    private const string Views = "UIPrefab";

    private static readonly Dictionary<string, LayoutPackage> ByName = [], ById = [];
    private static readonly Dictionary<string, string> FullAddresses = [];

    private static bool _areDrafts;

    /// <summary>Where the files lie.</summary>
    public static string Folder { get; private set; } = Path.Combine(AppContext.BaseDirectory, "content", "ui");

    public static IReadOnlyCollection<string> Packages => ByName.Keys;

    /// <summary>Reads layouts where they are being written. They may lack parts that the code was built with.</summary>
    public static void UseDrafts(string folder) => (Folder, _areDrafts) = (folder, true);

    /// <summary>Takes the place of a part that a layout lacks: a fault, except while layouts are being written.</summary>
    internal static T StandIn<T>(string complaint) where T : Node
    {
        if (!_areDrafts) throw new InvalidOperationException(complaint);
        EngineLog.Warn(complaint);
        return typeof(T).GetMethod("CreateInstance")?.Invoke(null, null) as T ?? Activator.CreateInstance<T>();
    }

    /// <summary>Announces a package. Its files are read when the first of its components is built.</summary>
    /// <param name="id">The short name that addresses may use.</param>
    /// <param name="make">Makes an empty component of the class that belongs to a name; null when it has none.</param>
    public static void Register(string package, string id, Func<string, Component?> make)
    {
        if (ByName.TryAdd(package, new LayoutPackage(package, make)) && id != "") ById[id] = ByName[package];
    }

    /// <summary>
    /// Builds what an address names: "ui://Common/ItemCell", "ui://" with the ids of package and component, or the path of a view
    /// template, such as "UIPrefab/Canvas_Formation". Null if there is no such thing.
    /// </summary>
    public static Component? Create(string address)
    {
        if (!address.StartsWith(Scheme, StringComparison.Ordinal))
            return Create(Views, address[(address.LastIndexOf('/') + 1)..]);
        string path = address[Scheme.Length..];
        int slash = path.IndexOf('/');
        if (slash > 0) return ByName.GetValueOrDefault(path[..slash])?.Create(path[(slash + 1)..]);
        return path.Length > 8 ? ById.GetValueOrDefault(path[..8])?.Create(path[8..]) : null;
    }

    /// <summary>An address by names, as components carry it, for one that may be written with ids.</summary>
    internal static string FullAddress(string address)
    {
        if (!address.StartsWith(Scheme, StringComparison.Ordinal) || address.IndexOf('/', Scheme.Length) > 0) return address;
        if (!FullAddresses.TryGetValue(address, out string? full))
        {
            string path = address[Scheme.Length..];
            full = path.Length > 8 ? ById.GetValueOrDefault(path[..8])?.AddressOf(path[8..]) : null;
            FullAddresses[address] = full ??= address;
        }
        return full;
    }

    public static Component? Create(string package, string name) => ByName.GetValueOrDefault(package)?.Create(name);

    /// <summary>Whether an address is a plain name or lies in a package that exists.</summary>
    internal static bool Knows(string address) =>
        !address.StartsWith(Scheme, StringComparison.Ordinal) || ByName.ContainsKey(address[Scheme.Length..].Split('/')[0]);

    /// <summary>
    /// The names of a package's components, in the order of its files. Any thread may ask, to read the files ahead.
    /// </summary>
    public static IEnumerable<string> GetComponentNames(string package) => ByName.GetValueOrDefault(package)?.Names ?? [];

    private sealed class LayoutPackage(string package, Func<string, Component?> make)
    {
        private readonly Dictionary<string, LayoutComponent> _layouts = [];
        private readonly Lock _reading = new();
        private Dictionary<string, (XElement Element, LayoutReader Reader)> _elements = [];

        public IEnumerable<string> Names =>
            from entry in Elements where (string?)entry.Value.Element.Attribute("name") == entry.Key select entry.Key;

        // Files that are missing may be there the next time.
        private Dictionary<string, (XElement Element, LayoutReader Reader)> Elements
        {
            get
            {
                lock (_reading) return _elements.Count > 0 ? _elements : _elements = Load(package);
            }
        }

        public Component? Create(string name)
        {
            if (!_layouts.TryGetValue(name, out LayoutComponent? layout))
            {
                if (!Elements.TryGetValue(name, out var found)) return null;
                layout = _layouts[name] = new LayoutComponent(found.Element, found.Reader);
            }
            Component component = make(layout.Name) ?? layout.MakePlain();
            component.Address = AddressOf(layout.Name)!;
            layout.Build(component);
            return component;
        }

        public string? AddressOf(string name) =>
            Elements.TryGetValue(name, out var found) ? $"{Scheme}{package}/{(string?)found.Element.Attribute("name")}" : null;

        private static Dictionary<string, (XElement, LayoutReader)> Load(string package)
        {
            var elements = new Dictionary<string, (XElement, LayoutReader)>();
            // Without options a pattern has a meaning of its own on Windows, which not every Wine knows.
            var files = Directory.EnumerateFiles(Folder, package + ".*", new EnumerationOptions());
            foreach (string file in files.Order(StringComparer.Ordinal))
            {
                var reader = new LayoutReader(package, file);
                foreach (XElement element in ReadFile(file))
                {
                    if ((string?)element.Attribute("name") is { } name) elements[name] = (element, reader);
                    if ((string?)element.Attribute("id") is { } id) elements[id] = (element, reader);
                }
            }
            return elements;
        }

        private static IEnumerable<XElement> ReadFile(string file)
        {
            try { return XDocument.Load(file, LoadOptions.SetLineInfo).Root!.Elements(); }
            catch (Exception e) when (e is IOException or XmlException)
            {
                EngineLog.Error($"{file} can't be read", e);
                return [];
            }
        }
    }
}
