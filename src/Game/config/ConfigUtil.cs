namespace VelkGame;

public static class ConfigUtil
{
    /// <summary>Reads two whole numbers; what can't be read stays 0 and gives false.</summary>
    public static bool PhraseIntInt(string s, char separator, out IntInt value)
    {
        value = new(0, 0);
        return s.Split(separator) is [var key, var amount, ..]
            && int.TryParse(key, out value.m_Key)
            && int.TryParse(amount, out value.m_Value);
    }
}
