/*
 * Bundles two to four values into small mutable objects, filled once by the constructor and open
 * to change afterwards. The parameters are only copied into the public fields, so a later write to
 * a field is the sole state that changes. Whoever holds the same instance sees that write, so a
 * holder that needs its own values has to build a new object.
 */
using System.Globalization;

namespace VelkGame;

// Values from table cells, and small pairs that screens pass to each other. Since these are classes, they're compared by
// reference.

public class IntInt(int key, int value)
{
    public int m_Key = key;
    public int m_Value = value;
}

public class IntFloat(int key, float value)
{
    public int m_Key = key;
    public float m_Value = value;
}

public class IntIntInt(int key1, int key2, int value)
{
    public int m_Key1 = key1;
    public int m_Key2 = key2;
    public int m_Value = value;
}

public class IntIntFloat(int key1, int key2, float value)
{
    public int m_Key1 = key1;
    public int m_Key2 = key2;
    public float m_Value = value;

    /// <summary>
    /// The invariant culture keeps a point as the decimal separator, which a comma would blur with
    /// the list commas: (1, 2, 0.5) gives "1, 2, 0.5". G7 rounds to seven significant digits, so
    /// 1234567.9 prints as 1234568.
    /// </summary>
    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{m_Key1}, {m_Key2}, {m_Value:G7}");
}

public class IntIntIntInt(int key1, int key2, int key3, int value)
{
    public int m_Key1 = key1;
    public int m_Key2 = key2;
    public int m_Key3 = key3;
    public int m_Value = value;

    public override string ToString() => $"{m_Key1}, {m_Key2}, {m_Key3}, {m_Value}";
}

public class IntIntIntFloat(int key1, int key2, int key3, float value)
{
    public int m_Key1 = key1;
    public int m_Key2 = key2;
    public int m_Key3 = key3;
    public float m_Value = value;
}

public class StringString(string key, string value)
{
    public string m_Key = key;
    public string m_Value = value;
}

public class StringIntInt(string name, int key, int value)
{
    public string m_Name = name;
    public int m_Key = key;
    public int m_Value = value;
}
