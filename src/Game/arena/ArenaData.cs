using Common;
using Server;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>The player's standing in the arena.</summary>
    public sealed class ArenaData
    {
        /// <summary>A season runs; false while it is being settled.</summary>
        public bool seasoning { get; set; } = true;

        /// <summary>When the settlement ends, in seconds of the server's clock.</summary>
        public int resultEndtime { get; set; }

        /// <summary>When the season ends; 0 until the server has told.</summary>
        public int Endtime { get; private set; }

        public string SeasonId { get; private set; } = "";

        /// <summary>The arena has news: a gift, or attacks on the player.</summary>
        public bool isRed { get; set; }

        /// <summary>The gift of the grade has come and waits to be shown.</summary>
        public bool hasLevelReward { get; set; }

        /// <summary>The player was attacked.</summary>
        public bool hasNewLog { get; set; }

        /// <summary>Whether the last defeat could cost the grade.</summary>
        public GRADESAFE gradeSafe { get; set; }

        /// <summary>The grade that the player has reached, from 1; 0 before the first.</summary>
        public int Grade { get; set; } = 1;

        public int Score { get; set; }

        /// <summary>The cups that the last fight won; 0 after a defeat.</summary>
        public int WinScore { get; set; }

        /// <summary>The cups that the last fight cost, below 0; 0 after a victory.</summary>
        public int LoseScore { get; set; }

        /// <summary>The rank in the world; 0 without one.</summary>
        public int GlobalRank { get; set; }

        /// <summary>The player has enough cups to have a rank.</summary>
        public bool IsRanked => GlobalRank > 0 && ArenaRanks.Counts(Score);

        /// <summary>What the player's own record says. Only other cups change the grade: a server may protect it.</summary>
        internal void Take(User user)
        {
            GlobalRank = VelkUtil.ProtoDefValue(GlobalRank, user.rank);
            if (user.cup < 0 || user.cup == Score) return;
            Score = user.cup;
            Grade = ArenaRanks.Grade(ConfigDataMgr.Instance, Score).DanGrading;
        }

        internal void Take(GetPvpInfoReply reply)
        {
            SeasonId = $"{reply.seasonId}";
            (GlobalRank, Score, Grade) = (reply.rank, reply.cup, reply.grade);
            Endtime = reply.endtime;
            // One that came while the player had gone elsewhere still waits.
            hasLevelReward |= reply.dailyGiftDisplay != 0;
            seasoning = reply.seasonSettlementStatus == 0;
            resultEndtime = reply.seasonSettlementEndtime;
        }

        /// <summary>Takes over how a fight ended.</summary>
        internal void Take(GetPvpRewardReply reply)
        {
            (GlobalRank, Score, Grade, gradeSafe) = (reply.rank, reply.cup, reply.grade, reply.gradeSafe);
            (WinScore, LoseScore) = reply.isWin != 0 ? (reply.addCup, 0) : (0, reply.addCup);
        }
    }

    /// <summary>A fight of the battle log.</summary>
    public sealed class WarLogData(PvpLog log)
    {
        public PvpLog log { get; } = log;

        /// <summary>The player hasn't seen it yet.</summary>
        public bool isNew { get; set; }
    }
}
