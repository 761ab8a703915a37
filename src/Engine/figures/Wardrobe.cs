/*
 * Turns a figure's name into an outfit, which is a list of words for parts and colors. GetOutfit
 * looks in a cache first, then in the entries of figures.txt, then for a listed figure whose name
 * lacks only the element at the end, and finally generates an outfit. Generated outfits come from
 * Dice, which is seeded with the name, so a figure looks the same each time without being stored.
 * The file is read once, when an outfit or the list of names is first needed.
 */
using System.Collections.Concurrent;

namespace VelkGame.Engine;

/// <summary>Finds the outfits of figures. Figures that aren't listed in the art files get one based on their name.</summary>
internal static class Wardrobe
{
    private static readonly string[] Kinds = ["hero", "soldier", "monster", "draug", "portrait"];
    private static readonly Lazy<Dictionary<string, Outfit>> ListedOutfits = new(ReadListedOutfits);
    /// <summary>
    /// Keys are in lower case. Threads that ask for the same new name at once may both create an
    /// outfit, but only one is stored and returned to both.
    /// </summary>
    private static readonly ConcurrentDictionary<string, Outfit> KnownOutfits = new();

    /// <summary>Returns whether this is the name of a figure.</summary>
    public static bool IsFigureName(string name)
    {
        // Without a separator, this is the whole name. The word has to match exactly and in lower
        // case: "monster_wolf" counts, but "monsters" doesn't.
        string firstWord = name.Split('-', '_')[0];
        return Kinds.Contains(firstWord);
    }

    public static IEnumerable<string> Names => ListedOutfits.Value.Keys;

    /// <summary>
    /// Because the name is converted to lower case, an entry in figures.txt is only found if its
    /// key is in lower case.
    /// </summary>
    public static Outfit GetOutfit(string name) => KnownOutfits.GetOrAdd(name.ToLowerInvariant(), FindOrGenerateOutfit);

    private static Outfit FindOrGenerateOutfit(string name)
    {
        Dictionary<string, Outfit> outfits = ListedOutfits.Value;
        // A complete match comes first, so that a colored variant can have its own entry.
        if (outfits.TryGetValue(name, out Outfit? outfit)) return outfit;

        // "monster-wolf-blue" is a "monster-wolf" in blue.
        string? element = Outfit.FindElement(name);
        int dash = name.LastIndexOf('-');
        if (element != null && dash > 0 && outfits.TryGetValue(name[..dash], out outfit)) return outfit.WithElement(element);

        // Keeps an element that was found in the name, even if there's no listed figure to
        // recolor.
        return GenerateOutfit(name, element);
    }

    /// <summary>
    /// Each Pick advances the dice, so adding, removing or reordering picks or choices changes the
    /// looks of figures that aren't listed.
    /// </summary>
    private static Outfit GenerateOutfit(string name, string? element)
    {
        var dice = new Dice(name);
        element ??= dice.Pick("red", "purple", "green", "yellow", "blue");
        if (name.StartsWith("monster"))
        {
            string monster = dice.Pick("monster-wolf", "monster-draug", "monster-wraith", "monster-troll");
            // Monsters aren't put together from parts but recolor a listed one. The four names
            // above have to be in figures.txt, because the indexer throws if a key is missing.
            return ListedOutfits.Value[monster].WithElement(element);
        }

        bool isSoldier = name.StartsWith("soldier");
        string torso = isSoldier
            ? dice.Pick("tunic", "leather", "mail")
            : dice.Pick("tunic", "leather", "mail", "plate", "robe", "pelt");
        string legs = PickLegs(dice, torso);
        string weapon = torso == "robe" ? "staff" : dice.Pick("sword", "axe", "hammer", "spear", "bow", "dagger");
        string offHand = PickOffHand(dice, torso, weapon);
        // The empty choice is there twice to make it likelier: 2 of 8 picks leave the head bare.
        // Soldiers always wear something.
        string headgear = isSoldier
            ? dice.Pick("helm-nasal", "helm-horned", "cap-fur")
            : dice.Pick("", "", "circlet", "crown", "antlers", "helm-winged", "hood", "pelt-wolf");

        bool hasBeard = dice.Pick("yes", "no") == "yes";
        string hair = PickHair(dice, headgear, hasBeard);
        string head = hasBeard
            ? dice.Pick("beard-short", "beard-full", "beard-long", "beard-braided", "moustache") + " head-square"
            : "head-oval";
        string skinColor = dice.Pick("fair", "tan", "brown");
        string hairColor = dice.Pick("copper", "golden", "black", "walnut", "white");
        string metal = dice.Pick("iron", "bronze", "steel");
        string build = hasBeard ? dice.Pick("strong", "stout") : "slim";
        string back = weapon == "bow" ? "quiver" : dice.Pick("cape", "");
        string collar = dice.Pick("fur", "scarf", "");
        string face = dice.Pick("face-bold", "face-bright", "face-calm", "face-fierce", "face-merry");

        // The torso gets its prefix only here, because the checks above compare the bare word.
        // Parts that are "" leave extra spaces between the words.
        return new Outfit(string.Join(' ', element, skinColor, hairColor, metal, build, legs, "torso-" + torso, weapon, offHand,
            back, collar, head, face, hair, headgear));
    }

    private static string PickLegs(Dice dice, string torso) => torso switch
    {
        "robe" => "",
        "pelt" => "legs-fur",
        _ => dice.Pick("legs", "legs", "legs-fur")
    };

    private static string PickOffHand(Dice dice, string torso, string weapon)
    {
        // Bows and hammers need both hands.
        if (weapon is "bow" or "hammer") return "";
        // A robe always comes with a staff, so the far hand gets a lantern or nothing, but no
        // shield.
        if (torso == "robe") return dice.Pick("lantern", "");
        return dice.Pick("shield-round", "shield-kite", "shield-tower", "");
    }

    /// <summary>Returns the hair that's visible with this headgear. Figures with a beard never have braids.</summary>
    private static string PickHair(Dice dice, string headgear, bool hasBeard)
    {
        if (headgear == "")
        {
            // "hair-parted braids" combines two parts.
            return hasBeard
                ? dice.Pick("hair-swept", "hair-crest", "hair-curls")
                : dice.Pick("hair-parted", "hair-bun", "hair-curls", "hair-parted braids");
        }

        // These don't cover the hair, but only flat hair fits under them.
        if (headgear is "crown" or "circlet" or "antlers") return hasBeard ? "hair-swept" : "hair-parted";

        // Helmets and caps cover everything except for braids. A hood covers those, too.
        bool showsBraids = !hasBeard && headgear != "hood";
        return showsBraids ? "braids" : "";
    }

    /// <summary>
    /// Returns an empty dictionary if there's no file. If a name is listed twice, the last line
    /// wins.
    /// </summary>
    private static Dictionary<string, Outfit> ReadListedOutfits()
    {
        var outfits = new Dictionary<string, Outfit>();
        string file = Path.Combine(ArtLibrary.Folder, "figures.txt");
        if (!File.Exists(file)) return outfits;
        foreach ((string name, string words) in ArtNames.ReadLines(file)) outfits[name] = new Outfit(words);
        return outfits;
    }

    /// <summary>Makes random choices that are always the same for the same name.</summary>
    private sealed class Dice(string name)
    {
        /// <summary>
        /// Needs a hash that's the same in each run; string.GetHashCode in .NET differs between
        /// runs.
        /// </summary>
        private uint _seed = ArtNames.GetStableHash(name);

        public string Pick(params string[] choices)
        {
            // A linear congruential generator, which relies on uint overflow wrapping around. Its
            // low bits repeat quickly (the lowest just alternates), so the choice uses the upper
            // 16. A seed of 0 becomes 1013904223, whose upper bits are 15470; with five choices,
            // that's index 0. There has to be at least one choice.
            _seed = _seed * 1664525 + 1013904223;
            return choices[(_seed >> 16) % choices.Length];
        }
    }
}
