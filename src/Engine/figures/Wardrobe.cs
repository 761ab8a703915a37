using System.Collections.Concurrent;

namespace VelkGame.Engine;

/// <summary>Finds the outfits of figures. Figures that aren't listed in the art files get one based on their name.</summary>
internal static class Wardrobe
{
    private static readonly string[] Kinds = ["hero", "soldier", "monster", "draug", "portrait"];
    private static readonly Lazy<Dictionary<string, Outfit>> ListedOutfits = new(ReadListedOutfits);
    private static readonly ConcurrentDictionary<string, Outfit> KnownOutfits = new();

    /// <summary>Returns whether this is the name of a figure.</summary>
    public static bool HasOutfit(string name) =>
        Kinds.Any(kind => name.StartsWith(kind) && (name.Length == kind.Length || name[kind.Length] is '-' or '_'));

    public static IEnumerable<string> Names => ListedOutfits.Value.Keys;

    public static Outfit GetOutfit(string name) => KnownOutfits.GetOrAdd(name.ToLowerInvariant(), FindOrGenerate);

    private static Outfit FindOrGenerate(string name)
    {
        if (ListedOutfits.Value.TryGetValue(name, out Outfit? outfit)) return outfit;
        string? element = Outfit.FindElement(name);
        int end = name.LastIndexOf('-');
        if (element != null && end > 0 && ListedOutfits.Value.TryGetValue(name[..end], out outfit)) return outfit.WithElement(element);
        return Generate(name, element);
    }

    private static Outfit Generate(string name, string? element)
    {
        uint seed = ArtNames.Hash(name);
        string Pick(params string[] choices)
        {
            seed = seed * 1664525 + 1013904223;
            return choices[(seed >> 16) % choices.Length];
        }

        element ??= Pick("red", "purple", "green", "yellow", "blue");
        if (name.StartsWith("monster"))
            return ListedOutfits.Value[Pick("monster-wolf", "monster-draug", "monster-wraith", "monster-troll")].WithElement(element);

        bool soldier = name.StartsWith("soldier");
        string torso = soldier ? Pick("tunic", "leather", "mail") : Pick("tunic", "leather", "mail", "plate", "robe", "pelt");
        string legs = torso switch { "robe" => "", "pelt" => "legs-fur", _ => Pick("legs", "legs", "legs-fur") };
        string weapon = torso == "robe" ? "staff" : Pick("sword", "axe", "hammer", "spear", "bow", "dagger");
        // A bow and a hammer need both hands.
        string held = weapon is "bow" or "hammer" ? "" : torso == "robe" ? Pick("lantern", "")
            : Pick("shield-round", "shield-kite", "shield-tower", "");
        string gear = soldier ? Pick("helm-nasal", "helm-horned", "cap-fur")
            : Pick("", "", "circlet", "crown", "antlers", "helm-winged", "hood", "pelt-wolf");
        bool bearded = Pick("yes", "no") == "yes";
        string hair = gear switch
        {
            "crown" or "circlet" or "antlers" => bearded ? "hair-swept" : "hair-parted",
            "" => bearded ? Pick("hair-swept", "hair-crest", "hair-curls")
                : Pick("hair-parted", "hair-bun", "hair-curls", "hair-parted braids"),
            _ => bearded || gear == "hood" ? "" : "braids"
        };
        string face = bearded ? Pick("beard-short", "beard-full", "beard-long", "beard-braided", "moustache") + " head-square"
            : "head-oval";
        return new Outfit(string.Join(' ', element, Pick("fair", "tan", "brown"),
            Pick("copper", "golden", "black", "walnut", "white"),
            Pick("iron", "bronze", "steel"), bearded ? Pick("strong", "stout") : "slim", legs, "torso-" + torso, weapon, held,
            weapon == "bow" ? "quiver" : Pick("cape", ""), Pick("fur", "scarf", ""), face,
            Pick("face-bold", "face-bright", "face-calm", "face-fierce", "face-merry"), hair, gear));
    }

    private static Dictionary<string, Outfit> ReadListedOutfits()
    {
        var outfits = new Dictionary<string, Outfit>();
        string file = Path.Combine(ArtLibrary.Folder, "figures.txt");
        if (!File.Exists(file)) return outfits;
        foreach ((string name, string words) in ArtNames.ReadLines(file)) outfits[name] = new Outfit(words);
        return outfits;
    }
}
