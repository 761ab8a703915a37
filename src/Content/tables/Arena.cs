using static VelkGame.FightPropertyType;

namespace VelkGame.Content;

static class ArenaTables
{
    private const int FirstBlessing = 4005001;
    private const int Blessings = 4;

    public static void Write(TableSet t)
    {
        for (int step = 0; step < Blessings; step++)
        {
            int id = FirstBlessing + step;
            t.Add(
                new NewBuffListConfig
                {
                    ID = id, BuffID = id, Describe = $"ArenaBlessing{step + 1}", Mark = "-", Icon = "0",
                    MouCon = "0;0;0", TriCon = "0;0;0", BasePro = 1, LvProSpan = 1, LvValSpan = 1, MouBout = 9999,
                    Fuction = $"{(int)Buff_Fuction.BuffFucProp};{(int)ToAllHarmStrength}", ValType = "0",
                    BaseVal = 7000 + 1000 * step,
                    MouEff2D = "0", MouEff3D = "0", EffectLink = "Head", BuffPos = "0;0;0",
                },
                id);
        }
    }

    /// <summary>
    /// What the building gives to the player's heroes in its fights. Without it two equal teams outlast each other.
    /// </summary>
    public static int Blessing(int buildingLevel) =>
        FirstBlessing + (buildingLevel - 1) * Blessings / CityTables.TopLevel;
}
