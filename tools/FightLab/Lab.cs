/*
 * Runs a batch of fights in parallel, each with its own model and seed, and returns the finished
 * models so that the caller can read the results from them. Each fight ticks until it reaches
 * ClearIng, with moves coming either from a HumanPlayer or from the model's auto-battle.
 */
namespace VelkGame.FightLab;

/// <summary>Simulates fights on all CPU cores. Fights with the same seed have the same result.</summary>
static class Lab
{
    private const double MaxFightSeconds = 3600;

    public static FightModelBase[] SimulateFights(FightEnterData data, EmOperation mode, int count, int firstSeed, bool isHuman)
    {
        FightTables tables = ConfigDataMgr.Instance.FightTables;
        var fights = new FightModelBase[count];
        // Fight i writes only to slot i, so the results are in seed order whichever fight finishes
        // first.
        Parallel.For(0, count, i => fights[i] = SimulateFight(tables, data, mode, firstSeed + i, isHuman));
        return fights;
    }

    private static FightModelBase SimulateFight(FightTables tables, FightEnterData data, EmOperation mode, int seed, bool isHuman)
    {
        FightModelBase fight = mode == EmOperation.Click ? new FightModel(tables) : new FightModel2(tables);
        fight.Enter(data, seed);

        HumanPlayer? human = isHuman ? new HumanPlayer(fight) : null;
        if (!isHuman) fight.SetAutoBattleMode(EmAutoFightWay.All);

        // ClearIng means that the fight has been decided.
        while (fight.gridType != EMGridType.ClearIng)
        {
            human?.Update();
            fight.Tick();
            if (fight.Clock.Now > MaxFightSeconds)
                throw new InvalidOperationException($"The fight with seed {seed} doesn't end.");
        }
        return fight;
    }
}
