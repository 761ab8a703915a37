namespace VelkGame.Content;

/// <summary>Campaign boards. Each new obstacle appears alone on a simple board before it's combined with others.</summary>
static class CampaignBoards
{
    private const int OneIce = 111, OneCrate = 112, OneVine = 113, OneChain = 114, OnePond = 115, OneRock = 116;
    private const int Glacier = 131, Stair = 132, Ponds = 141, Reeds = 142, Shaft = 151, Carts = 152, Harbor = 161;
    private const int Narrows = 162, Ruins = 171, Bells = 172, Embers = 181, Lava = 182, Floe = 191, DeepIce = 192;
    private const int Doorstep = 201, Nursery = 202;

    /// <summary>
    /// Boards for the campaign's nodes. Each entry applies from the given dungeon until the next entry. The lesson board is only
    /// for the entry's first node, and can introduce an obstacle.
    /// </summary>
    private static readonly (int Chapter, int Dungeon, int Lesson, int[] Boards)[] Progression =
    [
        (1, 1, FightBoards.FirstFight, [FightBoards.Plain]),
        (1, 2, OneIce, [FightBoards.Ice, FightBoards.Plain]),
        (2, 1, OneCrate, [FightBoards.Crates, FightBoards.Plain]),
        (2, 3, OneVine, [FightBoards.Vines, FightBoards.Crates]),
        (3, 1, OneChain, [FightBoards.Chains, FightBoards.Ice]),
        (3, 3, FightBoards.Plain, [Glacier, Stair]),
        (4, 1, OnePond, [FightBoards.Lake, FightBoards.Vines]),
        (4, 3, FightBoards.Plain, [Ponds, Reeds]),
        (5, 1, OneRock, [FightBoards.Rocks, FightBoards.Crates]),
        (5, 3, FightBoards.Plain, [Shaft, Carts]),
        (6, 1, FightBoards.Plain, [Harbor, Narrows]),
        (7, 1, FightBoards.Plain, [Ruins, Bells]),
        (8, 1, FightBoards.Plain, [Embers, Lava]),
        (9, 1, FightBoards.Plain, [Floe, DeepIce]),
        (10, 1, FightBoards.Plain, [Doorstep, Nursery]),
    ];

    /// <summary>
    /// Writes all campaign boards. In their rows, "i" stands for ice, "c" for a crate, "v" for vines, "h" for a chain, "r" for a
    /// rock and "#" for a hole.
    /// </summary>
    public static void Write(TableSet tables)
    {
        AddBoard(OneIce, ".........", ".........", ".........", "...iii...", ".........", ".........", ".........");
        AddBoard(OneCrate, ".........", ".........", ".........", "....c....", ".........", ".........", ".........");
        AddBoard(OneVine, ".........", ".........", ".........", "....v....", ".........", ".........", ".........");
        AddBoard(OneChain, ".........", ".........", ".........", "...h.h...", ".........", ".........", ".........");
        AddBoard(OnePond, ".........", ".........", ".........", "...###...", ".........", ".........", ".........");
        AddBoard(OneRock, ".........", ".........", "....r....", ".........", ".........", ".........", ".........");
        AddBoard(Glacier, ".........", "i.......i", ".h.....h.", ".........", "...i.i...", ".h.....h.", "i.......i");
        AddBoard(Stair, "h........", ".h.......", "..h......", ".........", "......h..", ".......h.", "........h");
        AddBoard(Ponds, ".........", ".........", "..##.....", ".......v.", ".........", "......##.", ".........");
        AddBoard(Reeds, ".........", ".........", "v.......v", ".........", "...v.v...", ".........", ".........");
        AddBoard(Shaft, ".........", "..r...r..", ".........", "r.......r", ".........", ".........", ".........");
        AddBoard(Carts, ".........", ".r.....r.", ".........", "...c.c...", ".........", ".c.....c.", ".........");
        AddBoard(Harbor, ".........", ".........", "c.......c", "..i.i.i..", ".........", "i...c...i", ".........");
        AddBoard(Narrows, ".........", ".........", "#.......#", "#.......#", ".........", "...c.c...", ".........");
        AddBoard(Ruins, ".........", "..r...r..", ".........", ".h.....h.", "....h....", ".h.....h.", ".........");
        AddBoard(Bells, ".........", ".c.....c.", ".........", "..h.h.h..", ".........", "...h.h...", ".........");
        AddBoard(Embers, ".........", "..r...r..", ".........", ".........", "v.......v", ".........", "...v.v...");
        AddBoard(Lava, ".........", ".........", "...#.#...", "...#.#...", ".........", ".v.....v.", ".........");
        AddBoard(Floe, ".........", ".........", "..i###i..", "...###...", ".........", "i.......i", "i.......i");
        AddBoard(DeepIce, ".........", "..i...i..", ".i.i.i.i.", ".........", ".i.i.i.i.", "..i...i..", ".........");
        AddBoard(Doorstep, ".........", ".r.....r.", ".........", "h..c.c..h", ".........", "i..h.h..i", ".........");
        AddBoard(Nursery, ".........", "r.......r", "....c....", "..h...h..", ".........", ".v.....v.", "i.......i");

        void AddBoard(int id, params string[] rows) => FightBoards.AddBoard(tables, id, rows);
    }

    /// <summary>
    /// Returns the ID of a node's board. The first node of each dungeon is simple: its board is either plain or introduces a new
    /// obstacle.
    /// </summary>
    public static int GetBoard(CampaignNode node)
    {
        (int Chapter, int Dungeon) position = (node.Chapter.Number, node.Sort);
        var step = Progression.Last(entry => (entry.Chapter, entry.Dungeon).CompareTo(position) <= 0);
        bool isFirstNode = node.Number == 1;
        // The boards take turns from node to node.
        if (!isFirstNode) return step.Boards[node.Number % step.Boards.Length];

        bool isFirstDungeonOfStep = step.Dungeon == node.Sort;
        return isFirstDungeonOfStep ? step.Lesson : FightBoards.Plain;
    }
}
