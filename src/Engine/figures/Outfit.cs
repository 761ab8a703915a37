namespace VelkGame.Engine;

/// <summary>
/// The look, clothes and weapons of a figure, in groups of parts that move together. Each part is drawn on top of the ones before
/// it.
/// </summary>
internal sealed class Outfit
{
    private static readonly string[] Elements = ["red", "purple", "green", "yellow", "blue"];
    private static readonly string[] AllColors =
    [
        .. Elements, "fair", "tan", "brown", "undead", "frost", "moss", "copper", "golden", "black", "walnut", "white", "grey",
        "iron", "bronze", "steel"
    ];
    private static readonly string[] Weapons = ["sword", "axe", "hammer", "spear", "bow", "staff", "dagger"];
    private static readonly string[] BackKinds = ["hair-long-back", "cape", "quiver"];
    private static readonly string[] BodyKinds = ["legs", "torso"];
    private static readonly string[] OffHandKinds = ["shield", "harp", "lantern"];
    private static readonly string[] HeadKinds =
    [
        "scarf", "fur", "head", "face", "patch", "beard", "moustache", "hair", "braids", "circlet", "crown", "helm", "hood",
        "cap", "pelt", "antlers"
    ];

    /// <param name="words">
    /// Colors, a build and parts, in any order, such as "blue fair copper iron slim legs torso-robe staff".
    /// </param>
    public Outfit(string words)
    {
        string[] all = words.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        Words = words;
        Colors = string.Join(' ', all.Where(AllColors.Contains));
        if (all.Contains("slim")) WidthScale = .88f;
        else if (all.Contains("stout")) WidthScale = 1.2f;

        Back = SelectParts(all, BackKinds);
        Body = SelectParts(all, BodyKinds);
        OffHand = SelectParts(all, OffHandKinds);
        Head = SelectParts(all, HeadKinds);
        Weapon = [.. all.Where(Weapons.Contains)];
        Arm = all.FirstOrDefault(word => word.StartsWith("arm-")) ?? GetDefaultArm(Body.LastOrDefault());
    }

    public string Words { get; }

    /// <summary>Classes that set the colors of clothes, skin, hair and metal, such as "blue fair copper iron".</summary>
    public string Colors { get; }
    public string Element => Array.Find(Elements, Colors.Contains) ?? "blue";

    /// <summary>Horizontal scale of the body; 1 is normal.</summary>
    public float WidthScale { get; } = 1;
    public string[] Back { get; }
    public string[] Body { get; }
    public string[] OffHand { get; }
    public string[] Weapon { get; }
    public string[] Head { get; }
    public string Arm { get; }

    /// <summary>The pictures of the outfit's parts. All figures with this outfit share them.</summary>
    public FigureParts Parts => field ??= new FigureParts(this);

    /// <summary>The parts of the head with a pained expression, unless the face can't show pain.</summary>
    public string[] HurtHead => [.. Head.Where(part => part != "patch").Select(GetHurtPart)];

    /// <summary>Returns the same outfit in the colors of another element.</summary>
    public Outfit WithElement(string element)
    {
        IEnumerable<string> otherWords = Words.Split(' ').Where(word => !Elements.Contains(word));
        return new Outfit(string.Join(' ', otherWords.Append(element)));
    }

    /// <summary>
    /// Returns the color of the element in a name, such as "red" for a name that contains "red" or "flame". Returns null if the
    /// name doesn't contain an element.
    /// </summary>
    public static string? FindElement(string name)
    {
        string[] symbols = ["flame", "rune", "leaf", "sun", "drop"];
        string[] words = name.Split('-', '_');
        for (int i = 0; i < Elements.Length; i++)
            if (words.Contains(Elements[i]) || words.Contains(symbols[i])) return Elements[i];
        return null;
    }

    private static string GetHurtPart(string part)
    {
        bool canShowPain = part.StartsWith("face-") && part != "face-void";
        return canShowPain ? "face-hurt" : part;
    }

    /// <summary>
    /// Returns the words for parts of these kinds, such as "torso-robe" for "torso", in the order of the kinds.
    /// </summary>
    private static string[] SelectParts(string[] words, string[] kinds) =>
        [.. words.Where(word => FindKindIndex(word, kinds) >= 0).OrderBy(word => FindKindIndex(word, kinds))];

    private static int FindKindIndex(string word, string[] kinds)
    {
        // "hair-long-back" belongs to the back, but all other hair to the head.
        if (kinds != BackKinds && BackKinds.Contains(word)) return -1;
        return Array.FindIndex(kinds, kind => word == kind || word.StartsWith(kind + "-"));
    }

    private static string GetDefaultArm(string? torso) => torso switch
    {
        "torso-plate" or "torso-mail" => "arm-plate",
        "torso-robe" => "arm-robe",
        "torso-pelt" => "arm-bare",
        "torso-rags" or "torso-shroud" => "arm-bone",
        "torso-brute" => "arm-brute",
        "torso-titan" => "arm-titan",
        _ => "arm-sleeve"
    };
}
