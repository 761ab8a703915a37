using System.Globalization;
using MiniExcelLibs;

namespace VelkGame;

/// <summary>Exports statistics of each round as an Excel workbook, for balancing.</summary>
public static class RoundStatistics
{
    private static readonly string[] Columns =
        ["累计回合", "累计士兵", "本回合生成士兵数", "累计消除", "士兵平均数", "消除平均数", "服务端难度", "当前难度"];

    /// <summary>
    /// Writes one row for each round, with totals and averages up to that round. All values are stored as text.
    /// </summary>
    public static void Write(string file, IEnumerable<FightModelBase> fights, int serverDifficulty)
    {
        IEnumerable<Dictionary<string, object>> lines = GetRows(fights, serverDifficulty).Select(values =>
            Columns.Zip(values).ToDictionary(
                cell => cell.First, object (cell) => Convert.ToString(cell.Second, CultureInfo.InvariantCulture)!));
        MiniExcel.SaveAs(file, lines, sheetName: "Sheet1", overwriteFile: true);
    }

    internal static IEnumerable<object[]> GetRows(IEnumerable<FightModelBase> fights, int serverDifficulty)
    {
        int rounds = 0, soldiers = 0, clears = 0;
        foreach (FightModelBase fight in fights)
        {
            foreach ((int newSoldiers, int newClears) in fight.RoundCounts)
            {
                rounds++;
                soldiers += newSoldiers;
                clears += newClears;
                yield return
                [
                    rounds, soldiers, newSoldiers, clears, MathF.Round((float)soldiers / rounds, 2), MathF.Round((float)clears / rounds, 2),
                    serverDifficulty, fight.enterData!.Difficulty,
                ];
            }
        }
    }
}
