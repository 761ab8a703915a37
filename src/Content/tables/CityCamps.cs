using static VelkGame.EMResourcesType;

namespace VelkGame.Content;

/// <summary>What the camps train, and what the skald's stage gives.</summary>
static class CityCampTables
{
    /// <summary>The outputs of the skald's stage.</summary>
    public const int StageOutput = 400;

    public static void Write(TableSet t)
    {
        AddOutput(t, StageOutput, 1, (int)Coin, 2000, 5000, 40);
        AddOutput(t, StageOutput, 2, (int)Foodstuff, 2000, 6000, 30);
        AddOutput(t, StageOutput, 3, (int)Mineral, 2000, 6000, 30);
        AddOutput(t, StageOutput, 4, (int)Diamond, 5, 20, 10);
    }

    private static void AddOutput(TableSet t, int output, int sort, int item, int least, int most, int weight) =>
        t.Add(new CommonItemOutputConfig
        {
            ItemOutputID = output,
            Sort = sort,
            ItemNumber = $"{item};{least};{most}",
            Weight = weight,
            IsMain = 1,
        }, output, sort);
}
