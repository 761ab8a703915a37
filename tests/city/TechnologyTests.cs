/*
 * Checks how technologies and VIP privileges turn into city bonuses, without starting a game. Both
 * tests build a CityBonuses from the configuration and a function that gives each technology's
 * level, then read it through the shared list of getters. The position in that list identifies a
 * bonus, so its order must follow the technology ids.
 */
using static VelkGame.EMBuildingType;

namespace VelkGame.Tests;

public sealed class TechnologyTests
{
    private static readonly Func<CityBonuses, float>[] Bonuses =
    [
        city => city.GetOutputBonus(Farmland),
        city => city.GetOutputBonus(Mine),
        city => city.BuildingTimeReduction,
        city => city.GetCapacityBonus(Farmland),
        city => city.GetCapacityBonus(Mine),
        city => city.ResearchTimeReduction,
        city => city.StorageBonus,
        city => city.GetTrainingTimeReduction(SoldierTrainingCamp),
        city => city.GetTrainingTimeReduction(HeroTrainingCamp),
        city => city.GetCapacityBonus(Citizenhouse),
        city => city.GetTrainingCostReduction(SoldierTrainingCamp),
        city => city.GetTrainingCostReduction(HeroTrainingCamp),
        city => city.BuildingCostReduction,
        city => city.ResearchCostReduction,
        city => city.ProtectedStorageBonus,
    ];

    /// <summary>
    /// <see cref="Bonuses"/> has the same order as the technologies, so each one must only improve the bonus at its own index.
    /// </summary>
    [Fact]
    public void Each_technology_improves_only_what_its_description_says()
    {
        var config = new ConfigDataMgr();
        for (int i = 0; i < Bonuses.Length; i++)
        {
            // Ids run from 201 in the order of the list: index 0 is 201, farmland output, and
            // index 14 is 215, protected storage.
            int technology = 201 + i;
            // Level 1 for this technology and 0 for the rest, so any bonus above zero can be
            // traced to it.
            var city = new CityBonuses(config, id => id == technology ? 1 : 0, vip: null);
            IEnumerable<int> improved = Enumerable.Range(0, Bonuses.Length).Where(index => Bonuses[index](city) > 0);
            Assert.Equal([i], improved);
        }
    }

    [Fact]
    public void VIP_level_adds_bonuses_to_the_city()
    {
        var vip = new VipPrivilegeConfig
        {
            CroplandOutputAdd = 1000,
            MineOutputAdd = 2000,
            TechStudySpeedAdd = 3000,
            SoldierDrillSpeedAdd = 4000,
            HeroDrillSpeedAdd = 5000,
            CityBuildingFreeTime = 600,
        };
        var city = new CityBonuses(new ConfigDataMgr(), _ => 0, vip);
        // VIP values are in ten-thousandths, so 1000 becomes 0.1. All technologies are at level 0
        // here, and the zeros show that no other bonus is touched. The free time is taken over
        // unchanged.
        Assert.Equal([.1f, .2f, 0, 0, 0, .3f, 0, .4f, .5f, 0, 0, 0, 0, 0, 0], Bonuses.Select(getBonus => getBonus(city)));
        Assert.Equal(600, city.FreeTime);
    }
}
