namespace VelkGame;

public partial class ConfigDataMgr
{
    /// <summary>
    /// Durations, speeds and energy values of fights, from the table of coefficients. The simulation of fights has its own copy.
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

    public void InitBattleParameter()
    {
        BattleParameter p = battlePar;
        Take("comboTime", ref p.comboTime);
        Take("brightnessTime", ref p.brightnessTime);
        Take("brightnessWaitTime", ref p.brightnessWaitTime);
        Take("fuseShowTime", ref p.fuseShowTime);
        Take("createSoldierTime", ref p.createSoldierTime);
        Take("scaleSoldierTime", ref p.scaleSoldierTime);
        Take("soldierMoveSpeed", ref p.soldierMoveSpeed);
        Take("eneryMoveTimes", ref p.eneryMoveTimes);
        Take("createItemTime", ref p.createItemTime);
        Take("BgRollSpeed", ref p.bgRollSpeed);
        Take("Map_PropulsionTime", ref p.map_PropulsionTime);
        Take("EnergyCeiling", ref p.maxEnergyHero);
        Take("EnergyCeiling", ref p.maxEnergyMonster);
        Take("ElementEnergy", ref p.hitEnergy);
        p.missEnergy = 2 * p.hitEnergy;
        Take("Bomb_BombTime", ref p.Bomb_BombTime);
        Take("Bomb_RocketTime", ref p.Bomb_RocketTime);
        Take("Rocket_RocketTime", ref p.Rocket_RocketTime);
        Take("ElementsBall_ElementsBallTime", ref p.ElementsBall_ElementsBallTime);
        Take("ElementsBall_BombTime", ref p.ElementsBall_BombTime);
        Take("ElementsBall_RocketTime", ref p.ElementsBall_RocketTime);
        Take("WaitForCreateNewItemsTime", ref p.WaitForCreateNewItemsTime);

        void Take(string coefficient, ref float value) => value = GetCoefficientFunctionConfig4ID(coefficient)?.Value ?? value;
    }
}
