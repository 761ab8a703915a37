using System.Xml;
using System.Xml.Linq;

namespace VelkGame.Engine;

/// <summary>Creates components from the layouts in content/ui.</summary>
public static class Layouts
{
    private const string Scheme = "ui://";

    /// <summary>Length of a package's ID. In an address, the component's ID follows right after it.</summary>
    private const int PackageIdLength = 8;

    /// <summary>Addresses without "ui://", such as "UIPrefab/Canvas_Formation", belong to this package.</summary>
    private const string PathPackage = "UIPrefab";

    private static readonly Dictionary<string, LayoutPackage> ByName = [], ById = [];
    private static readonly Dictionary<string, string> FullAddresses = [];

    private static bool _usesDrafts;

    public static string Folder { get; private set; } = Path.Combine(AppContext.BaseDirectory, "content", "ui");

    public static IReadOnlyCollection<string> Packages => ByName.Keys;

    /// <summary>
    /// Switches to the layouts in this folder, which are still being edited. They may lack parts that the code expects.
    /// </summary>
    public static void UseDrafts(string folder)
    {
        Folder = folder;
        _usesDrafts = true;
    }

    /// <summary>
    /// Creates a substitute for a part that's missing in a layout. Throws an exception instead unless layouts are being edited.
    /// </summary>
    internal static T CreateSubstitute<T>(string message) where T : Node
    {
        if (!_usesDrafts) throw new InvalidOperationException(message);
        EngineLog.Warn(message);
        return typeof(T).GetMethod("CreateInstance")?.Invoke(null, null) as T ?? Activator.CreateInstance<T>();
    }

    /// <summary>Registers a package of layouts. Its files are read when its first component is created.</summary>
    /// <param name="id">A short ID that addresses can use instead of the name; empty if there's none.</param>
    /// <param name="createEmpty">Creates an empty component of a layout's class, or returns null if there's no class.</param>
    public static void Register(string package, string id, Func<string, Component?> createEmpty)
    {
        bool isNew = ByName.TryAdd(package, new LayoutPackage(package, createEmpty));
        if (isNew && id != "") ById[id] = ByName[package];
    }

    /// <summary>
    /// Creates a component from its address: "ui://Common/ItemCell", "ui://" with the IDs of the package and the component, or a
    /// path such as "UIPrefab/Canvas_Formation". Returns null if there's no such component.
    /// </summary>
    public static Component? Create(string address)
    {
        if (!address.StartsWith(Scheme, StringComparison.Ordinal))
        {
            string name = address[(address.LastIndexOf('/') + 1)..];
            return Create(PathPackage, name);
        }

        string path = address[Scheme.Length..];
        int slash = path.IndexOf('/');
        if (slash > 0) return Create(path[..slash], path[(slash + 1)..]);
        return FindPackageById(path)?.Create(path[PackageIdLength..]);
    }

    /// <summary>Replaces the IDs in an address with names. Other addresses are returned unchanged.</summary>
    internal static string GetFullAddress(string address)
    {
        bool hasIds = address.StartsWith(Scheme, StringComparison.Ordinal) && address.IndexOf('/', Scheme.Length) < 0;
        if (!hasIds) return address;
        if (FullAddresses.TryGetValue(address, out string? fullAddress)) return fullAddress;

        string path = address[Scheme.Length..];
        fullAddress = FindPackageById(path)?.GetAddress(path[PackageIdLength..]) ?? address;
        FullAddresses[address] = fullAddress;
        return fullAddress;
    }

    public static Component? Create(string package, string name) => ByName.GetValueOrDefault(package)?.Create(name);

    /// <summary>Returns whether an address is just a name or belongs to an existing package.</summary>
    internal static bool HasPackageFor(string address)
    {
        if (!address.StartsWith(Scheme, StringComparison.Ordinal)) return true;
        string package = address[Scheme.Length..].Split('/')[0];
        return ByName.ContainsKey(package);
    }

    /// <summary>
    /// Returns the names of a package's components in the order of its files. Can be called on any thread to read the files ahead
    /// of time.
    /// </summary>
    public static IEnumerable<string> GetComponentNames(string package) => ByName.GetValueOrDefault(package)?.Names ?? [];

    private static LayoutPackage? FindPackageById(string path) =>
        path.Length > PackageIdLength ? ById.GetValueOrDefault(path[..PackageIdLength]) : null;

    private sealed class LayoutPackage(string package, Func<string, Component?> createEmpty)
    {
        private readonly Dictionary<string, LayoutComponent> _layouts = [];
        private readonly Lock _reading = new();
        private Dictionary<string, (XElement Element, LayoutReader Reader)> _elements = [];

        // Elements with an ID are listed twice, by name and by ID, so leave out the IDs.
        public IEnumerable<string> Names =>
            from entry in Elements where (string?)entry.Value.Element.Attribute("name") == entry.Key select entry.Key;

        private Dictionary<string, (XElement Element, LayoutReader Reader)> Elements
        {
            get
            {
                lock (_reading)
                {
                    // If no files were found, look for them again the next time.
                    if (_elements.Count == 0) _elements = LoadElements(package);
                    return _elements;
                }
            }
        }

        public Component? Create(string name)
        {
            if (!_layouts.TryGetValue(name, out LayoutComponent? layout))
            {
                if (!Elements.TryGetValue(name, out var found)) return null;
                layout = new LayoutComponent(found.Element, found.Reader);
                _layouts[name] = layout;
            }

            // Not every layout has a class of its own.
            Component component = createEmpty(layout.Name) ?? layout.CreateUntyped();
            component.Address = GetAddress(layout.Name)!;
            layout.Build(component);
            return component;
        }

        public string? GetAddress(string name)
        {
            if (!Elements.TryGetValue(name, out var found)) return null;
            return $"{Scheme}{package}/{(string?)found.Element.Attribute("name")}";
        }

        private static Dictionary<string, (XElement, LayoutReader)> LoadElements(string package)
        {
            var elements = new Dictionary<string, (XElement, LayoutReader)>();
            // Without options, file patterns follow special rules on Windows, which some versions of Wine don't support.
            var files = Directory.EnumerateFiles(Folder, package + ".*", new EnumerationOptions());
            foreach (string file in files.Order(StringComparer.Ordinal))
            {
                var reader = new LayoutReader(package, file);
                foreach (XElement element in ReadElements(file))
                {
                    if ((string?)element.Attribute("name") is { } name) elements[name] = (element, reader);
                    if ((string?)element.Attribute("id") is { } id) elements[id] = (element, reader);
                }
            }
            return elements;
        }

        private static IEnumerable<XElement> ReadElements(string file)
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
