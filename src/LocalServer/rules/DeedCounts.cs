namespace VelkGame.LocalServer;

public sealed partial class PlayerSave
{
    /// <summary>How much of each kind the player has done since the first day; of levels, the highest.</summary>
    public Dictionary<Deed, int> Deeds { get; set; } = [];
}

/// <summary>Counts what the player does, for tasks that ask for it.</summary>
internal static class DeedCounts
{
    /// <summary>Their amount is a level or a place, which doesn't add up.</summary>
    private static readonly HashSet<Deed> levels =
    [
        Deed.BuildingGrew, Deed.Researched, Deed.HeroLevel, Deed.HeroQuality, Deed.HeroStar, Deed.HeroSkill, Deed.DraugLevel,
        Deed.SoldierLevel, Deed.SoldierStar, Deed.ArenaGrade, Deed.PlayerLevel, Deed.VipLevel,
    ];

    public static void Register(RuleBook rules) => rules.Listen((game, happening) =>
    {
        int before = game.Save.Deeds.GetValueOrDefault(happening.Deed);
        game.Save.Deeds[happening.Deed] =
            levels.Contains(happening.Deed) ? Math.Max(before, happening.Amount)
            : happening.Deed == Deed.NodeWon ? before + 1
            : (int)Math.Min((long)before + happening.Amount, int.MaxValue);
    });
}
