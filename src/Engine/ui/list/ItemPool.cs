/*
 * Hands out list items by address, preferring a returned one over creating another, and holds
 * returned items until they're taken again or disposed with the pool.
 */
namespace VelkGame.Engine;

/// <summary>Keeps the rows that were removed from a list, so that they can be reused.</summary>
internal sealed class ItemPool : IDisposable
{
    private readonly Dictionary<string, Stack<Node>> _free = [];

    public Node Take(string address)
    {
        if (_free.TryGetValue(address, out Stack<Node>? free) && free.Count > 0) return free.Pop();
        if (Layouts.Create(address) is { } created) return created;
        EngineLog.Warn($"A list's item {address} doesn't exist");
        // Keeps the address, so that Return files this component under the requested key and Take
        // can reuse it.
        return new Component { Address = address };
    }

    public void Return(Node item)
    {
        string address = (item as Component)?.Address ?? "";
        if (!_free.TryGetValue(address, out Stack<Node>? free)) _free[address] = free = [];
        free.Push(item);
    }

    public void Dispose()
    {
        foreach (Stack<Node> free in _free.Values)
            foreach (Node item in free) item.Dispose();
        _free.Clear();
    }
}
