/*
 * Builds a fight from the game's configuration alone and runs it again and again, or once if the
 * caller passes a callback. Enter sets up localization and the UI, looks up the node and creates
 * one FightSetup, which all repetitions share. Each fight reports to HandleResult, which either
 * hands over to the caller or schedules RestartFight, and that leads back to StartFight.
 */
using VelkGame.Engine;
using VelkGame.UI;

namespace VelkGame.Desktop;

/// <summary>Starts the fight at any node, without loading a player. The heroes have at least the recommended power.</summary>
internal static class TrialFight
{
    /// <summary>
    /// Time between the result of a fight and its restart; not used if Enter gets a callback.
    /// </summary>
    private const double PauseSeconds = 2;

    /// <summary>
    /// Role IDs of the team. The index in this array becomes the fighter's position, and each ID
    /// needs a row in the role configuration.
    /// </summary>
    private static readonly int[] heroes = [2001, 2007, 2013, 2019, 2005];

    /// <param name="lifeFactor">The life of all heroes and enemies is multiplied by this factor.</param>
    /// <param name="onEnd">Called when the fight has been won or lost. If it's null, the fight starts again.</param>
    public static void Enter(int dungeon, int node, float lifeFactor = 1, Action? onEnd = null)
    {
        LocalizationManager.Instance.Init();
        UIManager.CreteUIMgr().Initlize();

        // Program catches this exception, prints its message and exits with 1.
        NewSceneNodeListConfig place = ConfigDataMgr.Instance.NewSceneNodeListConfigs.Value?[dungeon]?.GetValueOrDefault(node)
            ?? throw new ArgumentException($"There is no node {node} in dungeon {dungeon}.");
        FightSetup setup = CreateSetup(place, lifeFactor);
        StartFight();

        void StartFight() => FightUtil.EnterFight(setup with { Report = HandleResult });

        void HandleResult(FightOutcome outcome)
        {
            FightUtil.FightCopyOver(outcome.Won);
            if (onEnd != null) onEnd();
            else App.Current.After(PauseSeconds, RestartFight);
        }

        void RestartFight()
        {
            // The finished fight has to be left before the next one is entered.
            FightUtil.FightContr.ExitFight(bStayFight: true);
            StartFight();
        }
    }

    private static FightSetup CreateSetup(NewSceneNodeListConfig place, float lifeFactor)
    {
        FighterData[] team = CreateTeam(place.SuggestFighting);
        // The arena has no monsters, so the team fights against a copy of itself.
        bool isArena = place.MonsterGroupID == 0;
        IReadOnlyList<FighterData> enemies =
            isArena ? team : FightEntry.CreateMonsters(ConfigDataMgr.Instance, place.MonsterGroupID);
        return new FightSetup(EMFightSource.WorldMap)
        {
            DungeonId = place.DungeonID,
            NodeId = place.Node,
            Node = place,
            Heroes = [.. team.Select(ScaleLife)],
            Enemies = [.. enemies.Select(ScaleLife)],
        };

        FighterData ScaleLife(FighterData fighter)
        {
            // Only HitPoints change, while the Life property keeps its value: Life 1000 with
            // factor 3 gives hit points of (3000, 3000) beside a Life of 1000.
            if (lifeFactor == 1) return fighter;

            float life = fighter.Properties[(int)FightPropertyType.Life] * lifeFactor;
            return fighter with { HitPoints = (life, life) };
        }
    }

    private static FighterData[] CreateTeam(int power)
    {
        HeroDevelopData[] team = [.. heroes.Select(CreateHero)];
        int basePower = team.Sum(hero => hero.m_Power);
        // The cast avoids integer division. A recommended power of 6000 against a base of 4000
        // gives 1.5; 3000 would give 0.75, but Max keeps the team at its own strength.
        float factor = Math.Max(1, (float)power / basePower);

        var fighters = new FighterData[team.Length];
        for (int position = 0; position < team.Length; position++)
        {
            FighterData fighter = ConfigDataMgr.Instance.Fighters.CreateFromHero(team[position], position);
            fighters[position] = ScaleAttributes(fighter, factor);
        }
        return fighters;
    }

    private static HeroDevelopData CreateHero(int id, int index)
    {
        // Select passes the index, so the heroes are numbered from 1 to 5.
        RoleListConfig role = ConfigDataMgr.Instance.GetRoleListConfig4ID(id)!;
        return new HeroDevelopData(index + 1, role, HeroOwner.Player);
    }

    private static FighterData ScaleAttributes(FighterData fighter, float factor)
    {
        // Works on a copy, so the array of the given fighter stays unchanged. The loop covers
        // every enum value from Attack to Life, so reordering FightPropertyType changes what is
        // scaled.
        float[] properties = [.. fighter.Properties];
        for (FightPropertyType type = FightPropertyType.Attack; type <= FightPropertyType.Life; type++)
            properties[(int)type] *= factor;
        return fighter with { Properties = properties };
    }
}
