using System.Globalization;
using MiniExcelLibs;

namespace VelkGame.FightLab;

/// <summary>Plays seeded fights on all cores and writes what happened in them.</summary>
static class Lab
{
    private const double LongestFight = 3600;

    private static readonly string[] Columns =
        ["累计回合", "累计士兵", "本回合生成士兵数", "累计消除", "士兵平均数", "消除平均数", "服务端难度", "当前难度"];

    public static FightModelBase[] Play(FightEnterData data, EmOperation mode, int count, int firstSeed, bool isHuman)
    {
        FightTables tables = ConfigDataMgr.Instance.FightTables;
        var fights = new FightModelBase[count];
        Parallel.For(0, count, i =>
        {
            FightModelBase fight = mode == EmOperation.Click ? new FightModel(tables) : new FightModel2(tables);
            fight.Enter(data, firstSeed + i);
            HumanPlayer? human = isHuman ? new HumanPlayer(fight) : null;
            if (!isHuman) fight.SetFightWay(EmAutoFightWay.All);
            while (fight.gridType != EMGridType.ClearIng)
            {
                human?.Update();
                fight.Tick();
                if (fight.Clock.Now > LongestFight)
                    throw new InvalidOperationException($"The fight with seed {firstSeed + i} doesn't end.");
            }
            fights[i] = fight;
        });
        return fights;
    }

    /// <summary>One line for each bout, all values as text, with the totals and averages up to it.</summary>
    public static void WriteStatistics(
        string file, IEnumerable<(FightEnterData Data, FightModelBase Fight)> played, int serverDifficulty)
    {
        List<Dictionary<string, object>> lines = [];
        int soldiers = 0, clears = 0;
        foreach ((FightEnterData data, FightModelBase fight) in played)
        {
            foreach ((int made, int cleared) in fight.BoutCounts)
            {
                soldiers += made;
                clears += cleared;
                int bouts = lines.Count + 1;
                object[] values =
                [
                    bouts, soldiers, made, clears, MathF.Round((float)soldiers / bouts, 2), MathF.Round((float)clears / bouts, 2),
                    serverDifficulty, data.Difficulty,
                ];
                lines.Add(Columns.Zip(values).ToDictionary(
                    cell => cell.First, object (cell) => Convert.ToString(cell.Second, CultureInfo.InvariantCulture)!));
            }
        }
        MiniExcel.SaveAs(file, lines, sheetName: "Sheet1", overwriteFile: true);
        Console.WriteLine($"{lines.Count} bouts written to {file}");
    }
}
