namespace VelkGame.Content;

/// <summary>Where fighters stand, which elements beat which, and what the player's stances are worth.</summary>
static class BattleLineups
{
    /// <summary>Places of one to five monsters; the player's two layouts have three or two fighters in front.</summary>
    private static readonly Dictionary<int, Place[]> Layouts = new()
    {
        [1] = [new(0, 4, 0, 0, 8)],
        [2] = [new(0, 2, 0, 0, 4), new(0, 6, 0, 4, 8)],
        [3] = [new(0, 1, 0, 0, 2), new(0, 4, 0, 2, 6), new(0, 7, 0, 6, 8)],
        [4] = [new(0, 2, 0, 0, 4), new(0, 6, 0, 4, 8), new(1, 1, -1, 0, 3), new(1, 8, -1, 5, 8)],
        [5] = [new(0, 1, 0, 0, 2), new(0, 4, 0, 3, 5), new(0, 7, 0, 6, 8), new(1, 3, -1, 0, 4), new(1, 6, -1, 4, 8)],
        [12] = [new(0, 1, 0, 0, 2), new(0, 4, 0, 3, 5), new(0, 7, 0, 6, 8), new(1, 3, -1, 0, 4), new(1, 6, -1, 4, 8)],
        [13] = [new(0, 3, -1, 0, 4), new(0, 6, -1, 4, 8), new(1, 1, 0, 0, 2), new(1, 4, 0, 3, 5), new(1, 7, 0, 6, 8)],
    };

    public static void Write(TableSet t)
    {
        WritePlaces(t);
        WriteRestraints(t);
        WriteStances(t);
    }

    private static void WritePlaces(TableSet t)
    {
        foreach ((int layout, Place[] places) in Layouts)
        {
            for (int i = 0; i < places.Length; i++)
            {
                Place place = places[i];
                t.Add(
                    new FormationCoordinateConfig
                    {
                        FormationID = layout, PositionSort = i + 1, Coordinate = $"{place.Row};{place.Column}",
                        PositionSkewing = place.Skewing,
                        SufferAttackRange = string.Join('|', Enumerable.Range(place.First, place.Last - place.First + 1)),
                        ReadyTurns = place.Row == 0 ? "2|2" : "3|2",
                    },
                    layout, i + 1);
            }
        }
    }

    /// <summary>Flame beats leaf, leaf beats drop, drop beats flame; rune and sun beat each other.</summary>
    private static void WriteRestraints(TableSet t)
    {
        HashSet<(int, int)> strong = [(1, 3), (3, 5), (5, 1), (2, 4), (4, 2)];
        for (int active = 1; active <= 5; active++)
        {
            for (int passive = 1; passive <= 5; passive++)
            {
                int ratio = strong.Contains((active, passive)) ? 12500 : strong.Contains((passive, active)) ? 8000 : 10000;
                t.Add(
                    new ElementRestrainConfig
                    {
                        Active = active, Passivity = passive, RestrainType = Math.Sign(ratio - 10000), HarmRatio = ratio,
                    },
                    active, passive);
            }
        }
    }

    /// <summary>Stance 1 is known to all; the others are learned at the academy and grow with their research.</summary>
    private static void WriteStances(TableSet t)
    {
        const int attack = 1, defense = 2, life = 3;
        Stance(1, layout: 12, [(attack, 0.05f), (attack, 0.05f), (attack, 0.05f), (life, 0.05f), (life, 0.05f)], research: 0);
        Stance(2, layout: 13, [(defense, 0.08f), (defense, 0.08f), (attack, 0.06f), (attack, 0.06f), (attack, 0.06f)], research: 0);
        Stance(3, layout: 12, [(life, 0.1f), (defense, 0.1f), (life, 0.1f), (attack, 0.04f), (attack, 0.04f)], research: 0);

        void Stance(int id, int layout, (int Property, float Rate)[] bonuses, int research)
        {
            string[] cells = [.. bonuses.Select(bonus => FormattableString.Invariant($"{bonus.Property};1;{bonus.Rate}"))];
            t.Add(
                new EmbattleEffectConfig
                {
                    EmbattleID = id, Level = 1, Unlock = $"0;{research};0", Name = $"StanceName{id}", Describe = $"StanceDescribe{id}",
                    FormationID = layout, Attribute1 = cells[0], Attribute2 = cells[1], Attribute3 = cells[2],
                    Attribute4 = cells[3], Attribute5 = cells[4],
                },
                id, 1);
        }
    }

    /// <summary>A square of the formation and the board columns from which soldiers reach it.</summary>
    private readonly record struct Place(int Row, int Column, int Skewing, int First, int Last);
}
