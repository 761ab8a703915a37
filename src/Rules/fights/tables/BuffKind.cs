namespace VelkGame;

/// <summary>A parsed row of the buff table.</summary>
public sealed class BuffKind
{
    public BuffKind(NewBuffListConfig config)
    {
        Config = config;
        string[] function = config.Fuction.Split('|');
        FunctionParts = function.Length > 1 ? function : config.Fuction.Split(';');
        Code = (Buff_Fuction)CellParser.ParseInt(FunctionParts[0]);

        float[] condition = ParseFloats(config.MouCon);
        MountCondition = ((Buff_MouCon)(int)condition[0], condition[1], condition[2]);
        float[] trigger = ParseFloats(config.TriCon);
        Trigger = ((Buff_TriCon)(int)trigger[0], trigger[1], trigger[2]);

        string[] value = config.ValType.Split(';');
        ValueType = (Buff_ValType)CellParser.ParseInt(value[0]);
        ValueProperty = value.Length > 1 ? (FightPropertyType)CellParser.ParseInt(value[1]) : (FightPropertyType)(-1);
    }

    public NewBuffListConfig Config { get; }
    public Buff_Fuction Code { get; }

    /// <summary>
    /// The parts of the table cell that says what the buff does. In "0|1", 0 stands for changing a property and 1 for the attack.
    /// </summary>
    public string[] FunctionParts { get; }

    /// <summary>The part after the function code, such as "1" in "0|1"; empty if there's none.</summary>
    public string Parameter => FunctionParts.Length > 1 ? FunctionParts[1] : "";

    public (Buff_MouCon Kind, float Value, float Threshold) MountCondition { get; }
    public (Buff_TriCon Kind, float Condition, float Value) Trigger { get; }
    public Buff_ValType ValueType { get; }
    public FightPropertyType ValueProperty { get; }

    public bool CanDispel => Config.IsDispel == 1;

    /// <summary>Returns the buff's strength at a skill level.</summary>
    public float GetValue(int level)
    {
        if (Config.LvValSpan == 0) return Config.BaseVal;
        return Config.BaseVal + Config.LvUpVal * (level / Config.LvValSpan);
    }

    /// <summary>Returns the probability that the buff is applied at a skill level. 1 means always.</summary>
    public float GetProbability(int level)
    {
        if (Config.LvProSpan == 0) return Config.BasePro;
        return Config.BasePro + Config.LvUpPro * (level / Config.LvProSpan);
    }

    private static float[] ParseFloats(string cell)
    {
        float[] values = Array.ConvertAll(cell.Split(';'), CellParser.ParseFloat);
        Array.Resize(ref values, 3);
        return values;
    }
}
