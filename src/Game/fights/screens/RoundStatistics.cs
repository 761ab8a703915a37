/*
 * Turns the soldier and clear counts of each round into running totals and averages and saves them
 * as one sheet. GetRoundRows yields the numbers lazily, and Write labels and converts them while
 * MiniExcel enumerates the rows, so the fights are read during the save.
 */
using System.Globalization;
using MiniExcelLibs;

namespace VelkGame;

/// <summary>Exports statistics of each round as an Excel workbook, for balancing.</summary>
public static class RoundStatistics
{
    /// <summary>
    /// The order must match the values that GetRoundRows yields, because headings and values are
    /// paired by index.
    /// </summary>
    private static readonly string[] Columns =
        ["累计回合", "累计士兵", "本回合生成士兵数", "累计消除", "士兵平均数", "消除平均数", "服务端难度", "当前难度"];

    /// <summary>
    /// Writes one row for each round, with totals and averages up to that round. All values are stored as text.
    /// </summary>
    public static void Write(string file, IEnumerable<FightModelBase> fights, int serverDifficulty)
    {
        IEnumerable<Dictionary<string, object>> rows = GetRoundRows(fights, serverDifficulty).Select(CreateTableRow);
        MiniExcel.SaveAs(file, rows, sheetName: "Sheet1", overwriteFile: true);

        static Dictionary<string, object> CreateTableRow(object[] values)
        {
            Dictionary<string, object> row = [];
            for (int i = 0; i < Columns.Length; i++)
                row[Columns[i]] = Convert.ToString(values[i], CultureInfo.InvariantCulture)!;
            return row;
        }
    }

    internal static IEnumerable<object[]> GetRoundRows(IEnumerable<FightModelBase> fights, int serverDifficulty)
    {
        int rounds = 0;
        int soldiers = 0;
        int clears = 0;
        foreach (FightModelBase fight in fights)
        {
            foreach ((int newSoldiers, int newClears) in fight.RoundCounts)
            {
                rounds++;
                soldiers += newSoldiers;
                clears += newClears;
                // Totals run on across fights. If the first two rounds bring 3 and 4 soldiers, the
                // second row shows 7 / 2 = 3.5. The cast prevents integer division, and rounds is
                // at least 1 here.
                float averageSoldiers = MathF.Round((float)soldiers / rounds, 2);
                float averageClears = MathF.Round((float)clears / rounds, 2);
                yield return
                [
                    rounds, soldiers, newSoldiers, clears, averageSoldiers, averageClears,
                    serverDifficulty, fight.enterData!.Difficulty,
                ];
            }
        }
    }
}
