/*
 * Checks how DevelopPropertyItem turns its inputs into a value, a power and a display text, and
 * which attributes the game's config tables improve. The calculation tests build an item with
 * CreateAttribute, feed it through the AddTo methods and then read _value, m_Power or
 * GetFixedValue. The last test reads the config tables instead and compares their attribute
 * numbers with ranges of FightPropertyType.
 */
namespace VelkGame.Tests;

public sealed class AttributeTests
{
    [Theory]
    [InlineData(100, 0, 0, 0, 0, 100)]
    [InlineData(100, 0.5f, 20, 0.1f, 7, 194)]  // 7 + (20 + 100 × 1.5) × 1.1
    [InlineData(100, -1, 20, 0.5f, 7, 37)] // a rate of -1 cancels the base value
    [InlineData(0, 0, 0, 0, 2.9f, 2)]
    [InlineData(0, 0, 0, 0, -2.9f, -2)] // rounded toward zero
    public void Attribute_value_is_calculated_from_five_sums(float a, float b, float c, float d, float e, long value)
    {
        // The start value is zero, so the result comes from the five sums alone. In the third row,
        // a contributes 100 × (1 - 1) = 0, which leaves 20 × 1.5 + 7 = 37.
        DevelopPropertyItem item = CreateAttribute(start: 0);
        item.AddToA(a);
        item.AddToB(b);
        item.AddToC(c);
        item.AddToD(d);
        item.AddToE(e);
        Assert.Equal(value, item._value);
    }

    [Fact]
    public void Attribute_growth_is_added_level_by_level_instead_of_multiplied()
    {
        DevelopPropertyItem item = CreateAttribute(start: 0);
        for (int level = 0; level < 100; level++) item.AddToE(0.1f);
        Assert.Equal(10, item._value);

        item = CreateAttribute(start: 0);
        // Ten additions of 0.7f end slightly below 7, and dropping the fraction leaves 6.
        for (int level = 0; level < 10; level++) item.AddToE(0.7f);
        Assert.Equal(6, item._value); // 10 × 0.7 would be 7
    }

    [Theory]
    [InlineData(1.5f, 1, 0, -1)] // -0.5 is rounded down
    [InlineData(100, 0.1f, 25, 2)]
    [InlineData(10000, -0.05f, -500, 25)]
    public void Power_depends_on_how_much_an_attribute_differs_from_its_default(float start, float weight, float gain, int power)
    {
        // Power is the truncated value minus the start, times the weight, rounded down. A start of
        // 1.5 gives a value of 1, so (1 - 1.5) × 1 = -0.5 becomes -1, while (125 - 100) × 0.1 =
        // 2.5 becomes 2.
        DevelopPropertyItem item = CreateAttribute(start, weight);
        item.AddToE(gain);
        Assert.Equal(power, item.m_Power);
    }

    [Theory]
    [InlineData(EMPropertyValueType.Default, 0, 1500, "1500")]
    [InlineData(EMPropertyValueType.Default, 0, -12, "12")]
    [InlineData(EMPropertyValueType.DivideFloat, 0, 1500, "0.15")]
    [InlineData(EMPropertyValueType.Divide, 0, 1500, "15%")]
    [InlineData(EMPropertyValueType.Divide, 0, 1525, "15.25%")]
    [InlineData(EMPropertyValueType.DivideF2, 0, 1500, "15.00")]
    [InlineData(EMPropertyValueType.MinusDivide, 10000, 2550, "26%")] // 25.5% is rounded to the nearest even number
    [InlineData(EMPropertyValueType.MinusDivide, 10000, 2450, "24%")]
    public void Attribute_values_are_formatted_according_to_their_type(
        EMPropertyValueType type, float start, float gain, string text)
    {
        // MinusDivide takes 10000 away before dividing: 10000 + 2550 = 12550 leaves 2550, which is
        // 25.5%.
        DevelopPropertyItem item = CreateAttribute(start, type: type);
        item.AddToE(gain);
        Assert.Equal(text, item.GetFixedValue());
    }

    /// <summary>
    /// Fights don't use some attributes at all. Critical hits and blocks only change the number that's shown above the target.
    /// </summary>
    [Fact]
    public void Technologies_draugs_and_equipment_only_improve_attributes_that_decide_fights()
    {
        var config = new ConfigDataMgr();
        // The cell contains whom the technology improves, the attribute, the kind of bonus and the bonus.
        IEnumerable<int> fromTechnologies = Enumerable.Range(101, 15)
            .Select(id => int.Parse(config.GetAcademyLevelupConfigByIdLv(id, 1)!.Attribute.Split(';')[1]));
        IEnumerable<int> fromItems = config.RoleDraugListConfigs.Value!.Values.Select(draug => draug.BaseAttribute)
            .Concat(config.EquipListConfigs.Value!.Values.Select(piece => piece.Attribute))
            .SelectMany(CityUtil.GetIntIntFloat)
            .Select(bonus => bonus.m_Key1);
        // The ranges include both ends and follow the numeric order of FightPropertyType, so
        // renumbering its members changes what is forbidden here.
        Assert.DoesNotContain(fromTechnologies.Concat(fromItems), attribute => (FightPropertyType)attribute
            is (>= FightPropertyType.Crit and <= FightPropertyType.BlockStrength)
            or (>= FightPropertyType.ControlStrength and <= FightPropertyType.AntiEffectHitStrength)
            or FightPropertyType.HealingStrength);
    }

    private static DevelopPropertyItem CreateAttribute(
        float start, float weight = 0, EMPropertyValueType type = EMPropertyValueType.Default) =>
        new(new PanelAttributeShowConfig { Default = start, Fighting = weight, ValueMode = (int)type });
}
