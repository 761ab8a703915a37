using Common;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>The player's standing in the arena.</summary>
    public sealed class ArenaData
    {
        /// <summary>Whether a season is in progress; false between seasons, while the results are being settled.</summary>
        public bool seasoning { get; set; } = true;

        /// <summary>Server time at which the season's results are final and the next season starts, in seconds.</summary>
        public int resultEndtime { get; set; }

        /// <summary>Server time at which the season ends, in seconds; 0 until the arena data is loaded.</summary>
        public int Endtime { get; private set; }

        public string SeasonId { get; private set; } = "";

        /// <summary>Whether to show the arena's notification badge.</summary>
        public bool isRed { get; set; }

        /// <summary>Whether there's a daily gift that hasn't been shown yet.</summary>
        public bool hasLevelReward { get; set; }

        /// <summary>Whether the battle log has unread entries.</summary>
        public bool hasNewLog { get; set; }

        /// <summary>Whether grade protection has limited the loss of cups in the last fight.</summary>
        public GRADESAFE gradeSafe { get; set; }

        /// <summary>Current grade, starting at 1; 0 if the player has none.</summary>
        public int Grade { get; set; } = 1;

        public int Score { get; set; }

        /// <summary>Cups won in the last fight; 0 after a defeat.</summary>
        public int WinScore { get; set; }

        /// <summary>Cups lost in the last fight, as a negative number; 0 after a victory.</summary>
        public int LoseScore { get; set; }

        /// <summary>World rank; 0 if unranked.</summary>
        public int GlobalRank { get; set; }

        /// <summary>Whether the player has a world rank, and enough cups for it to be shown.</summary>
        public bool IsRanked => GlobalRank > 0 && ArenaRanks.HasEnoughCups(Score);

        internal void UpdateFrom(User user)
        {
            // The server sends negative numbers for values that haven't changed.
            if (user.rank >= 0)
                GlobalRank = user.rank;
            bool haveCupsChanged = user.cup >= 0 && user.cup != Score;
            // Keep the grade if the cups are the same, because grade protection may have preserved a higher grade after a defeat.
            if (!haveCupsChanged) return;

            Score = user.cup;
            Grade = ArenaRanks.GetGrade(ConfigDataMgr.Instance, Score).DanGrading;
        }

        internal void UpdateFrom(GetPvpInfoReply reply)
        {
            GlobalRank = reply.rank;
            Score = reply.cup;
            Grade = reply.grade;
            // The server announces each gift only once, so remember a gift that hasn't been shown yet.
            hasLevelReward |= reply.dailyGiftDisplay != 0;

            SeasonId = $"{reply.seasonId}";
            Endtime = reply.endtime;
            seasoning = reply.seasonSettlementStatus == 0;
            resultEndtime = reply.seasonSettlementEndtime;
        }

        /// <summary>Applies the result of a fight.</summary>
        internal void UpdateFrom(GetPvpRewardReply reply)
        {
            GlobalRank = reply.rank;
            Score = reply.cup;
            Grade = reply.grade;
            gradeSafe = reply.gradeSafe;

            // The number of added cups is negative after a defeat.
            bool won = reply.isWin != 0;
            WinScore = won ? reply.addCup : 0;
            LoseScore = won ? 0 : reply.addCup;
        }
    }

    /// <summary>An entry in the battle log.</summary>
    public sealed class WarLogData(PvpLog log)
    {
        public PvpLog log { get; } = log;

        /// <summary>Whether the player hasn't seen the fight yet.</summary>
        public bool isNew { get; set; }
    }
}
