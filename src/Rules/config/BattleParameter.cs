/*
 * Holds the tuning values for fights in one object, battlePar, which InitBattleParameter fills in
 * place from the coefficient table. A coefficient without a row leaves its field as it was, so the
 * initial values here serve as defaults. Code that already holds the object sees the loaded values
 * without fetching it again.
 */
namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>
    /// Durations, speeds and energy values for fights, from the coefficient table. The fight simulation has its own copy.
    /// </summary>
    public class BattleParameter
    {
        public float comboTime = 0.5f;
        public float brightnessTime = 0.09f;
        public float brightnessWaitTime = 0.09f;
        public float fuseShowTime = 0.3f;
        public float createSoldierTime = 0.3f;
        public float scaleSoldierTime = 0.2f;
        public float soldierMoveSpeed = 800;
        public float eneryMoveTimes = 0.5f;
        public float createItemTime = 0.2f;
        public float bgRollSpeed = 900;
        public float bgRollTime = 1;
        public float map_PropulsionTime = 1;
        /// <summary>
        /// This field and those below it have no default of their own, so they are 0 until the
        /// table supplies a value.
        /// </summary>
        public float maxEnergyHero;
        public float maxEnergyMonster;
        public float hitEnergy;
        public float missEnergy;
        public float Bomb_BombTime;
        public float Bomb_RocketTime;
        public float Rocket_RocketTime;
        public float ElementsBall_ElementsBallTime;
        public float ElementsBall_BombTime;
        public float ElementsBall_RocketTime;
        public float WaitForCreateNewItemsTime;
    }

    /// <summary>
    /// Needs the coefficient table to be available. Calling it again overwrites the fields in the
    /// same object, but a coefficient that has since disappeared keeps the value loaded earlier.
    /// </summary>
    public void InitBattleParameter()
    {
        BattleParameter p = battlePar;
        Load("comboTime", ref p.comboTime);
        Load("brightnessTime", ref p.brightnessTime);
        Load("brightnessWaitTime", ref p.brightnessWaitTime);
        Load("fuseShowTime", ref p.fuseShowTime);
        Load("createSoldierTime", ref p.createSoldierTime);
        Load("scaleSoldierTime", ref p.scaleSoldierTime);
        Load("soldierMoveSpeed", ref p.soldierMoveSpeed);
        Load("eneryMoveTimes", ref p.eneryMoveTimes);
        Load("createItemTime", ref p.createItemTime);
        // The key is the table's spelling, which differs from the field's name here and in the
        // next line, so renaming a field mustn't change its key.
        Load("BgRollSpeed", ref p.bgRollSpeed);
        Load("Map_PropulsionTime", ref p.map_PropulsionTime);
        // Heroes and monsters have the same limit.
        Load("EnergyCeiling", ref p.maxEnergyHero);
        Load("EnergyCeiling", ref p.maxEnergyMonster);
        Load("ElementEnergy", ref p.hitEnergy);
        // Derived and not loaded, so it has to come after ElementEnergy: a hitEnergy of 5 gives
        // 10.
        p.missEnergy = 2 * p.hitEnergy;
        Load("Bomb_BombTime", ref p.Bomb_BombTime);
        Load("Bomb_RocketTime", ref p.Bomb_RocketTime);
        Load("Rocket_RocketTime", ref p.Rocket_RocketTime);
        Load("ElementsBall_ElementsBallTime", ref p.ElementsBall_ElementsBallTime);
        Load("ElementsBall_BombTime", ref p.ElementsBall_BombTime);
        Load("ElementsBall_RocketTime", ref p.ElementsBall_RocketTime);
        Load("WaitForCreateNewItemsTime", ref p.WaitForCreateNewItemsTime);

        // Takes the field by reference, so that one line per coefficient can both read the default
        // and store the result.
        void Load(string coefficient, ref float value) => value = GetCoefficientFunctionConfig4ID(coefficient)?.Value ?? value;
    }
}
