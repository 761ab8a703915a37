using Common;

namespace VelkGame;

public sealed partial class PlayerContext
{
    /// <summary>The player's standing in the arena.</summary>
    public ArenaData arenaData { get; } = new();

    /// <summary>Where a player stands in the arena.</summary>
    public sealed class ArenaData
    {
        /// <summary>A season runs; false while it is being settled.</summary>
        public bool seasoning { get; set; } = true;

        /// <summary>Whether the last defeat could cost the grade.</summary>
        public GRADESAFE gradeSafe { get; set; }

        /// <summary>The grade that the player has reached, from 1.</summary>
        public int Grade { get; set; }

        public int Score { get; set; }

        /// <summary>The cups that the last fight won; 0 after a defeat.</summary>
        public int WinScore { get; set; }

        /// <summary>The cups that the last fight cost, below 0; 0 after a victory.</summary>
        public int LoseScore { get; set; }

        /// <summary>The rank in the world; 0 without one.</summary>
        public int GlobalRank { get; set; }
    }
}
