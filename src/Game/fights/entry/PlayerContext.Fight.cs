/*
 * Creates the fight session on first access; the typed models are null for the other class.
 */
namespace VelkGame;

public sealed partial class PlayerContext
{
    public FightSession fightSession => field ??= new();

    public FightModelBase fightModel => fightSession.Model;
    public FightModel? fightModel1 => fightModel as FightModel;
    public FightModel2? fightModel2 => fightModel as FightModel2;
}
