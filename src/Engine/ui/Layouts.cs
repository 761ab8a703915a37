namespace VelkGame.Engine;

/// <summary>Builds components from the layouts in content/ui.</summary>
public static class Layouts
{
    private static readonly Dictionary<string, Func<Component>> Classes = [];

    /// <summary>Names the class that is made for an address.</summary>
    public static void Register(string address, Func<Component> make) => Classes[address] = make;

    public static Component? Create(string address)
    {
        if (!Classes.TryGetValue(address, out Func<Component>? make)) return null;
        Component component = make();
        component.Address = address;
        component.OnBuilt();
        return component;
    }
}
