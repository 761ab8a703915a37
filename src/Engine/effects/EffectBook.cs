/*
 * Maps free-form effect names to looks by searching them for known words. The constructor of
 * Effect calls FindLook, which goes through an ordered table and calls the function of the first
 * matching entry. The looks themselves come from EffectLooks, whose members are imported
 * statically. Some entries pass on the hue found in the name, while others ignore it and have a
 * fixed look. The order of the table is part of its meaning, so moving an entry can change the
 * look of existing names.
 */
using static VelkGame.Engine.EffectLooks;

namespace VelkGame.Engine;

/// <summary>Chooses the look of an effect based on words in its name.</summary>
internal static class EffectBook
{
    /// <summary>
    /// The look for each group of words. The first entry with a word that occurs in the effect's name is used, so specific words
    /// have to come before general ones.
    /// </summary>
    private static readonly (string[] Words, Func<Hue, EffectLook> Look)[] Looks =
    [
        // This has to come before "special", which also occurs in these names.
        (["specialitem"], hue => CreateAura(hue, 66)),

        // City
        (["zzz", "sleep"], _ => Sleep),
        (["build_working", "inbuilding", "scaffold"], _ => Building),
        (["build_workfinish", "upgradefinish", "build_lvlup", "build_build"], _ => Finished),
        (["expedite", "increas", "boost"], _ => Boost),
        (["build_move", "fx_move", "land"], _ => Landing),
        (["buildingchoose", "panel_building"], hue => CreateFrame(hue)),
        (["building_build", "special"], _ => Embers),
        (["collect", "ziyuan", "itemget", "huodedaoju"], _ => Collected),
        (["unlock", "door"], hue => CreateUnlock(hue)),

        // Weather on battlefields
        (["mist"], _ => Mist),
        (["snowfall"], _ => Snowfall),
        (["embers"], _ => FlyingEmbers),
        (["leaffall"], _ => Leaffall),

        // Fights
        (["clear_biscuits", "piece-clear"], hue => CreateCrumble(hue)),
        (["ice-break"], _ => CreateCrumble(Hue.Blue)),
        (["vines-break"], _ => CreateCrumble(Hue.Green)),
        (["crate-break", "rock-break", "chain-break"], _ => Splinters),
        (["itemglow"], hue => CreateAura(hue, 44)),
        (["feibiao_01", "rocket-row"], hue => CreateRockets(hue, 0)),
        (["feibiao_02", "rocket-column"], hue => CreateRockets(hue, 90)),
        (["superboom", "rocket_bomb", "boom", "bomb", "explo"], _ => Explosion),
        (["doubleelemix", "superelemix", "_mix", "fuse"], hue => CreateFusion(hue)),
        (["doubleflash", "flash", "saoguang", "liuguang", "shine"], _ => Gleam),
        (["_line", "bolt", "bullet", "flight", "trail"], hue => CreateBolt(hue)),
        (["book_impact", "xiaobing_impact", "burst"], hue => CreateBurst(hue)),
        (["book", "orb"], hue => CreateVortex(hue)),
        (["smoke", "dust"], _ => Smoke),
        (["killed", "death"], _ => Soul),
        (["halo"], hue => CreateHalo(hue)),
        (["fireready", "fire", "burn"], _ => Fire),
        (["mpmax"], hue => CreateBurst(hue)),
        (["mp_max", "energy"], hue => CreateCharge(hue)),
        (["cure", "heal", "regenerat"], _ => Healing),
        (["curse", "poison", "weak", "debuff"], _ => Curse),
        (["bless", "buff"], _ => Blessing),
        (["hero_ex", "cast", "juqi", "ready"], hue => CreateGathering(hue)),
        (["hit", "impact", "blow", "strike"], hue => CreateHit(hue)),

        // Screens
        (["levelexpmax", "vip_01"], _ => Gleam),
        (["congratulations", "confetti", "victory", "win"], _ => Confetti),
        (["hero_upgrade", "lvlup", "levelup", "shengjie2", "soldierlvlup"], hue => CreateLevelUp(hue)),
        (["openbox", "chouka_10", "chouka10"], _ => Opened),
        (["baoxiang", "boxglow", "jjcglow", "glow", "card_lv", "card_2", "cark", "shengjie", "lucky", "godsmiracle"],
            hue => CreateRadiance(hue)),
        (["choukadaoju"], hue => CreateFrame(hue)),
        (["chuanchen3"], _ => Starlight),
        (["chouka", "chuanchen", "card"], hue => CreateVortex(hue)),
        (["zhuangbei", "skillicon", "draugicon", "shibing", "jjc", "equip"], hue => CreateFlare(hue)),
        (["star01"], _ => Awaited),
        (["star_idle"], _ => Sparkle),
        (["star"], _ => Stars),
        (["firstpay"], _ => Treasure),
        (["vip_anniu", "instang"], hue => CreateTwinkle(hue)),
        (["circle", "anniu", "help", "instant", "max", "everyday", "activity", "shop", "vip", "free"],
            hue => CreateFrame(hue))
    ];

    /// <summary>
    /// Callers can pass these words back to FindLook as names. For that to give the entry's own
    /// look, its first word mustn't contain a word of an earlier entry.
    /// </summary>
    public static IEnumerable<string> Names => Looks.Select(look => look.Words[0]);

    /// <summary>
    /// A word matches anywhere in the name, even inside a longer word: "land" also matches
    /// "island". That's why "debuff" must be found as a curse before the later entry for blessings,
    /// whose word "buff" it contains. Likewise, "star_idle" would get the look for "star" if that
    /// entry came first. Check a new word against the entries both above and below it.
    /// </summary>
    public static EffectLook FindLook(string name)
    {
        // The search is case-sensitive, so the words in the table have to be lowercase to match.
        string lowerName = name.ToLowerInvariant();
        Hue hue = Hue.FromName(lowerName);
        // The position of the entry decides, not that of the word in the name or the length of the
        // match. Within an entry, the order of words doesn't affect the look. Only the chosen
        // entry's function is called.
        foreach ((string[] words, Func<Hue, EffectLook> createLook) in Looks)
            if (words.Any(lowerName.Contains)) return createLook(hue);
        // An unknown name still gets a visible effect, and nothing is logged here, so a misspelled
        // name shows up only as a burst.
        return CreateBurst(hue);
    }
}
