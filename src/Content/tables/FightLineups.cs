using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

/// <summary>Fighters' positions, the elements' strengths and weaknesses, and the bonuses from the player's stances.</summary>
static class FightLineups
{
    /// <summary>
    /// Positions of the fighters in each formation. Formations 1 to 5 are for one to five monsters. In formation 12, the player
    /// has three fighters in front, and in formation 13, two.
    /// </summary>
    private static readonly Dictionary<int, Place[]> Formations = new()
    {
        [1] = [new(0, 4, 0, 0, 8)],
        [2] = [new(0, 2, 0, 0, 4), new(0, 6, 0, 4, 8)],
        [3] = [new(0, 1, 0, 0, 2), new(0, 4, 0, 2, 6), new(0, 7, 0, 6, 8)],
        [4] = [new(0, 2, 0, 0, 4), new(0, 6, 0, 4, 8), new(1, 1, -1, 0, 3), new(1, 8, -1, 5, 8)],
        [5] = [new(0, 1, 0, 0, 2), new(0, 4, 0, 3, 5), new(0, 7, 0, 6, 8), new(1, 3, -1, 0, 4), new(1, 6, -1, 4, 8)],
        [12] = [new(0, 1, 0, 0, 2), new(0, 4, 0, 3, 5), new(0, 7, 0, 6, 8), new(1, 3, -1, 0, 4), new(1, 6, -1, 4, 8)],
        [13] = [new(0, 3, -1, 0, 4), new(0, 6, -1, 4, 8), new(1, 1, 0, 0, 2), new(1, 4, 0, 3, 5), new(1, 7, 0, 6, 8)],
    };

    public static void Write(TableSet tables)
    {
        WriteFormations(tables);
        WriteElementAdvantages(tables);
        WriteStances(tables);
    }

    private static void WriteFormations(TableSet tables)
    {
        foreach ((int formation, Place[] places) in Formations)
        {
            for (int number = 1; number <= places.Length; number++)
            {
                Place place = places[number - 1];
                IEnumerable<int> columns = Enumerable.Range(place.First, place.Last - place.First + 1);
                tables.Add(
                    new FormationCoordinateConfig
                    {
                        FormationID = formation,
                        PositionSort = number,
                        Coordinate = $"{place.Row};{place.Column}",
                        PositionSkewing = place.Skewing,
                        SufferAttackRange = string.Join('|', columns),
                        // Rounds until the fighter's first attack, and between later ones. The back row starts later.
                        ReadyTurns = place.Row == 0 ? "2|2" : "3|2",
                    },
                    formation, number);
            }
        }
    }

    /// <summary>
    /// Writes how much damage the elements deal to each other. Flame beats leaf, leaf beats drop, and drop beats flame. Rune and
    /// sun beat each other.
    /// </summary>
    private static void WriteElementAdvantages(TableSet tables)
    {
        const int normalDamage = 10000, strongDamage = 12500, weakDamage = 8000;
        const int flame = 1, rune = 2, leaf = 3, sun = 4, drop = 5;
        HashSet<(int Attacker, int Target)> advantages = [(flame, leaf), (leaf, drop), (drop, flame), (rune, sun), (sun, rune)];
        for (int attacker = 1; attacker <= Elements.Count; attacker++)
        {
            for (int target = 1; target <= Elements.Count; target++)
            {
                int damageRatio = GetDamageRatio(attacker, target);
                tables.Add(
                    new ElementRestrainConfig
                    {
                        Active = attacker,
                        Passivity = target,
                        RestrainType = Math.Sign(damageRatio - normalDamage),
                        HarmRatio = damageRatio,
                    },
                    attacker, target);
            }
        }

        int GetDamageRatio(int attacker, int target)
        {
            if (advantages.Contains((attacker, target))) return strongDamage;
            return advantages.Contains((target, attacker)) ? weakDamage : normalDamage;
        }
    }

    /// <summary>
    /// Writes the player's stances. Each has an academy technology that unlocks its levels. The first stance is available from
    /// the start.
    /// </summary>
    private static void WriteStances(TableSet tables)
    {
        AddStance(1, layout: 12, technology: 1, firstLevel: 0,
            [(Attack, 0.05), (Attack, 0.05), (Attack, 0.05), (Life, 0.05), (Life, 0.05)]);
        AddStance(2, layout: 13, technology: 2, firstLevel: 2,
            [(Defense, 0.08), (Defense, 0.08), (Attack, 0.06), (Attack, 0.06), (Attack, 0.06)]);
        AddStance(3, layout: 12, technology: 3, firstLevel: 2,
            [(Life, 0.1), (Defense, 0.1), (Life, 0.1), (Attack, 0.04), (Attack, 0.04)]);

        void AddStance(int id, int layout, int technology, int firstLevel, (FightPropertyType Property, double Rate)[] bonuses)
        {
            int science = CityTechnologyTables.GetId(EMResearchType.Military, technology);
            for (int level = 1; level <= 4; level++)
            {
                double factor = 0.6 + 0.4 * level;
                string[] cells = [.. bonuses.Select(bonus => Cell.Rate(bonus.Property, bonus.Rate * factor))];
                int technologyLevel = firstLevel + 2 * (level - 1);
                tables.Add(
                    new EmbattleEffectConfig
                    {
                        EmbattleID = id,
                        Level = level,
                        Unlock = $"0;{science};{technologyLevel}",
                        Name = $"StanceName{id}",
                        Describe = $"StanceDescribe{id}",
                        FormationID = layout,
                        Attribute1 = cells[0],
                        Attribute2 = cells[1],
                        Attribute3 = cells[2],
                        Attribute4 = cells[3],
                        Attribute5 = cells[4],
                    },
                    id, level);
            }
        }
    }

    /// <summary>A fighter's position in a formation.</summary>
    /// <param name="Skewing">Offset from the column, in half columns.</param>
    /// <param name="First">First board column whose soldiers reach the fighter.</param>
    /// <param name="Last">Last board column whose soldiers reach the fighter.</param>
    private readonly record struct Place(int Row, int Column, int Skewing, int First, int Last);
}
