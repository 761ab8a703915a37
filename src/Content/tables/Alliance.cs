namespace VelkGame.Content;

/// <summary>What an alliance can choose for its flag and ask of those who want to join.</summary>
static class AllianceTables
{
    private const int Grounds = 10, Signs = 14;

    public static void Write(TableSet t)
    {
        WriteFlags(t);
        WriteConditions(t);
    }

    private static void WriteFlags(TableSet t)
    {
        const int ground = 1, sign = 2;
        for (int i = 1; i <= Grounds; i++) Add(ground, i, $"alliance-ground-{i}");
        // A flag may stay without a sign.
        Add(sign, 0, "0");
        for (int i = 1; i <= Signs; i++) Add(sign, i, $"alliance-sign-{i}");

        void Add(int type, int sort, string icon) => t.Add(
            new AllianceHeadListConfig { ID = 100 * type + sort, Type = type, Sort = sort, Icon = icon }, type, sort);
    }

    /// <summary>The first choice of each kind asks for nothing.</summary>
    private static void WriteConditions(TableSet t)
    {
        const int cups = 1, level = 2, joining = 3;
        Add(cups, [0, 200, 500, 800, 1200, 1600, 2200, 3000]);
        Add(level, [0, 10, 15, 20, 25, 30, 40, 50]);
        Add(joining, [(int)Common.ALLIANCE_JOIN_TYPE.PUBLIC_JOIN, (int)Common.ALLIANCE_JOIN_TYPE.PRIVATE_JOIN]);

        void Add(int type, int[] values)
        {
            for (int i = 0; i < values.Length; i++)
                t.Add(
                    new AllianceJoinConditionConfig { ID = 100 * type + i + 1, Type = type, Sort = i + 1, Value = values[i] },
                    type, i + 1);
        }
    }
}
