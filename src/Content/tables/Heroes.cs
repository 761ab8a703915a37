using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>The heroes. Their attributes and skills are calculated from their element, role and rating.</summary>
static class HeroTables
{
    public const int MaxStar = 7;

    private const int FirstHero = 2001;
    private const int FragmentOffset = 1000;
    private const int Male = 1;
    private const int Female = 2;

    /// <summary>The heroes' genders. Each line is for one role, and contains a hero for each element.</summary>
    private static readonly int[] Genders =
    [
        Male, Female, Male, Female, Female,
        Male, Male, Male, Female, Male,
        Female, Female, Female, Female, Female,
        Male, Male, Male, Female, Female,
    ];

    public static IReadOnlyList<Hero> Heroes { get; } = [.. Genders.Select(CreateHero)];

    public static void Write(TableSet tables)
    {
        foreach (Hero hero in Heroes)
        {
            WriteRole(tables, hero);
            WriteItems(tables, hero);
            HeroGrowth.Write(tables, hero);
        }
        HeroGrowth.WriteLevels(tables);
        DraugTables.Write(tables);
        BondTables.Write(tables);
    }

    /// <summary>
    /// Creates the hero for an entry in <see cref="Genders"/>. The ratings are distributed so that every element has a hero with
    /// each rating.
    /// </summary>
    private static Hero CreateHero(int gender, int index)
    {
        const int ratings = 4;
        int role = index / Elements.Count;
        int element = index % Elements.Count;
        // The five heroes of the first role have the ratings 2, 3, 4, 1 and 2, those of the second role 3, 4, 1, 2 and 3.
        int rating = 1 + (role + element + 1) % ratings;
        return new Hero(FirstHero + index, element + 1, (HeroRole)role, rating, gender);
    }

    private static void WriteRole(TableSet tables, Hero hero)
    {
        tables.Add(
            new RoleListConfig
            {
                RoleID = hero.Id,
                FragmentID = hero.Fragment,
                Type = ProgressionRules.CollectableHero,
                ModelID = hero.Id,
                Rating = hero.Rating,
                InitialStar = hero.FirstStar,
                TopStar = MaxStar,
                profession = hero.Profession,
                MagnaFragment = 1,
                Gender = hero.Gender,
                Element = hero.Element,
                Head = hero.Figure,
                NormalAttack = hero.GetSkillId(1),
                ProactiveSkill = hero.GetSkillId(2),
                // Passive skills, each with the number of stars that unlocks it.
                AutoSkillList = Cell.List(
                    Cell.Pair(hero.FirstStar, hero.GetSkillId(3)), Cell.Pair(hero.FirstStar + 2, hero.GetSkillId(4))),
                RelationList = Cell.Numbers(BondTables.GetIds(hero)),
                Attribute = Cell.List(
                    Cell.Flat(Attack, hero.Attack), Cell.Flat(Defense, hero.Defense), Cell.Flat(Life, hero.Life),
                    hero.ElementBonus),
                DraugID = Cell.List(DraugTables.GetSlots(hero)),
            },
            hero.Id);
        tables.Add(
            new ModelListConfig
            {
                ModelID = hero.Id,
                Resource = hero.Figure,
                ResourceUI = hero.Figure,
                UIPlatform = "0",
                Pos = "0;0;0",
                ShowVoice = $"vo_{Elements.GetName(hero.Element)}",
            },
            hero.Id);
    }

    private static void WriteItems(TableSet tables, Hero hero)
    {
        new Item(hero.Id, ItemBase.ItemType.Hero, hero.Figure)
        {
            Star = hero.FirstStar,
            Bag = ItemBase.BagType.Hero,
            Sources = [Item.HeroCamp, Item.Draw],
        }.AddTo(tables);
        new Item(hero.Fragment, ItemBase.ItemType.HeroPart, hero.Figure)
        {
            Name = Item.GetNameKey(hero.Id),
            Describe = "FragmentDescribe",
            Value = $"{hero.Id}",
            Star = hero.Rating,
            IsFragment = true,
            Price = 100,
            Sources = [Item.HeroCamp, Item.Draw, Item.Shop, Item.Campaign],
        }.AddTo(tables);
    }

    public sealed record Hero(int Id, int Element, HeroRole Role, int Rating, int Gender)
    {
        public int Fragment => Id + FragmentOffset;
        public int FirstStar => Math.Min(Rating, 3);

        /// <summary>Profession in fights: 1 for attackers, 2 for guardians, and 3 for healers and controllers.</summary>
        public int Profession => Math.Min((int)Role + 1, 3);

        public string Figure => $"hero-{Id}";

        public double Attack =>
            RatingFactor * (Role switch { HeroRole.Attacker => 130, HeroRole.Controller => 110, HeroRole.Healer => 95, _ => 85 });
        public double Defense => RatingFactor * (Role == HeroRole.Guardian ? 50 : 32);
        public double Life => RatingFactor * (Role switch { HeroRole.Guardian => 1500, HeroRole.Healer => 1150, _ => 1000 });

        /// <summary>
        /// Initial bonus, which is the same for all heroes of an element. Elements 2 and 4 have passive skills that need critical
        /// hits or blocks.
        /// </summary>
        public string ElementBonus => Element switch
        {
            1 => Cell.Rate(ToAllHarmStrength, 0.02),
            2 => Cell.Flat(Crit, 1000),
            3 => Cell.Flat(DrainLifeStrength, 300),
            4 => Cell.Flat(Block, 1500),
            _ => Cell.Flat(ReboundStrength, 100),
        };

        private double RatingFactor => 0.9 + 0.1 * Rating;

        public int GetSkillId(int slot) => Id * 10 + slot;
    }
}
