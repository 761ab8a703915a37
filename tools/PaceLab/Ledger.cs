using System.Runtime.InteropServices;
using Common;
using VelkGame.LocalServer;
using static VelkGame.ItemBase;

namespace VelkGame.PaceLab;

/// <summary>Counts how much of each currency and item the player gains and spends with each type of request.</summary>
sealed class Ledger(GameSession game)
{
    private readonly Dictionary<(string Thing, bool IsGain, string Request), long> _flows = [];
    private Dictionary<string, long> _previousAmounts = [];

    /// <summary>
    /// Returns the amounts of all currencies and items, by name. Some items, such as books, count with their value.
    /// </summary>
    public Dictionary<string, long> GetAmounts()
    {
        var held = new Dictionary<string, long>();
        foreach ((CURRENCY_TYPE currency, int amount) in game.Save.Currencies)
            held[$"{currency}".Replace("CURRENCY_TYPE_", "").ToLowerInvariant()] = amount;
        foreach (Item item in game.Save.Items)
        {
            ItemListConfig row = game.Config.GetItemListConfig(item.configId)!;
            (string kind, long worth) = row switch
            {
                { HeroExp: > 0 } => ("books", row.HeroExp),
                { DraugExp: > 0 } => ("essences", row.DraugExp),
                { Type: (int)ItemType.EquipPart } => ("materials", row.Star),
                { Type: (int)ItemType.HeroPart } => ("fragments", 1),
                { Type: (int)EMPropType.CommonSpeedupProp } => ("minutes", long.Parse(row.Value) / 60),
                _ => (row.Icon, 1),
            };
            held[kind] = held.GetValueOrDefault(kind) + worth * item.count;
        }
        return held;
    }

    /// <summary>Records the changes since the previous request.</summary>
    public void RecordChanges(string request)
    {
        Dictionary<string, long> held = GetAmounts();
        foreach (string thing in held.Keys.Union(_previousAmounts.Keys))
        {
            long change = held.GetValueOrDefault(thing) - _previousAmounts.GetValueOrDefault(thing);
            if (change != 0) CollectionsMarshal.GetValueRefOrAddDefault(_flows, (thing, change > 0, request), out _) += change;
        }
        _previousAmounts = held;
    }

    public void Clear() => _flows.Clear();

    /// <summary>Prints daily income and expenses, with the requests that account for most of them.</summary>
    public void Print(double days)
    {
        const double small = 0.02;
        foreach (var side in _flows.GroupBy(flow => (flow.Key.Thing, flow.Key.IsGain)).OrderBy(side => side.Key))
        {
            double whole = side.Sum(flow => flow.Value);
            IEnumerable<string> parts = from flow in side
                where flow.Value / whole > small
                orderby flow.Value / whole descending
                select $"{flow.Key.Request} {flow.Value / whole:p0}";
            Console.WriteLine($"{side.Key.Thing,-16}{whole / days,14:n1}  {string.Join(", ", parts)}");
        }
    }
}
