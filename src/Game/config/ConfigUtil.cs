namespace VelkGame;

public static class ConfigUtil
{
    /// <summary>Parses two integers. Returns false if one of them is missing or invalid.</summary>
    public static bool PhraseIntInt(string s, char separator, out IntInt value)
    {
        value = new(0, 0);
        return s.Split(separator) is [var key, var amount, ..]
            && int.TryParse(key, out value.m_Key)
            && int.TryParse(amount, out value.m_Value);
    }
}
