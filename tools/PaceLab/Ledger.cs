using Common;
using VelkGame.LocalServer;
using static VelkGame.ItemBase;

namespace VelkGame.PaceLab;

/// <summary>Counts how much of each currency and item the player gains and spends with each type of request.</summary>
sealed class Ledger(GameSession game)
{
    private readonly Dictionary<(string Item, bool IsIncome, string Request), long> _flows = [];
    private Dictionary<string, long> _previousAmounts = [];

    /// <summary>
    /// Returns the amounts of all currencies and items, by name. Some items are counted by what they give. For example, books of
    /// all sizes are counted by their total experience.
    /// </summary>
    public Dictionary<string, long> GetAmounts()
    {
        var amounts = new Dictionary<string, long>();
        foreach ((CURRENCY_TYPE currency, int amount) in game.Save.Currencies)
        {
            string name = $"{currency}".Replace("CURRENCY_TYPE_", "").ToLowerInvariant();
            amounts[name] = amount;
        }
        foreach (Item item in game.Save.Items)
        {
            (string name, long value) = GetNameAndValue(game.Config.GetItemListConfig(item.configId)!);
            amounts[name] = amounts.GetValueOrDefault(name) + value * item.count;
        }
        return amounts;
    }

    /// <summary>Returns the name under which an item is counted, and how much a single one adds.</summary>
    private static (string Name, long Value) GetNameAndValue(ItemListConfig item) => item switch
    {
        { HeroExp: > 0 } => ("books", item.HeroExp),
        { DraugExp: > 0 } => ("essences", item.DraugExp),
        { Type: (int)ItemType.EquipPart } => ("materials", item.Star),
        { Type: (int)ItemType.HeroPart } => ("fragments", 1),
        { Type: (int)EMPropType.CommonSpeedupProp } => ("minutes", long.Parse(item.Value) / 60),
        _ => (item.Icon, 1),
    };

    /// <summary>Records how the player's currencies and items have changed since the previous request.</summary>
    public void RecordChanges(string request)
    {
        Dictionary<string, long> amounts = GetAmounts();
        foreach (string item in amounts.Keys.Union(_previousAmounts.Keys))
        {
            long change = amounts.GetValueOrDefault(item) - _previousAmounts.GetValueOrDefault(item);
            if (change == 0) continue;

            (string, bool, string) flow = (item, change > 0, request);
            _flows[flow] = _flows.GetValueOrDefault(flow) + change;
        }
        _previousAmounts = amounts;
    }

    public void Clear() => _flows.Clear();

    /// <summary>Prints daily income and expenses, with the requests that account for most of them.</summary>
    public void Print(double days)
    {
        const double minShare = 0.02;
        foreach (var flows in _flows.GroupBy(flow => (flow.Key.Item, flow.Key.IsIncome)).OrderBy(flows => flows.Key))
        {
            double total = flows.Sum(flow => flow.Value);
            IEnumerable<string> shares = from flow in flows
                let share = flow.Value / total
                where share > minShare
                orderby share descending
                select $"{flow.Key.Request} {share:p0}";
            Console.WriteLine($"{flows.Key.Item,-16}{total / days,14:n1}  {string.Join(", ", shares)}");
        }
    }
}
