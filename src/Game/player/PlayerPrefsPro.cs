using System.Reflection;

namespace VelkGame;

/// <summary>Keeps a flag, or the fields of an object, in the local settings. Fields lie under "name.field".</summary>
public static class PlayerPrefsPro
{
    private static KeyValueStore Store => App.Current.Store;

    public static void Save<T>(string name, T value) where T : notnull
    {
        if (value is bool flag) Store.SetInt(name, flag ? 1 : 0);
        foreach (FieldInfo field in Fields<T>())
        {
            string key = $"{name}.{field.Name}";
            switch (field.GetValue(value))
            {
                case int number: Store.SetInt(key, number); break;
                case float number: Store.SetFloat(key, number); break;
                case string text: Store.SetString(key, text); break;
            }
        }
        Store.Save();
    }

    /// <summary>What was saved. A whole number that is 0 or absent leaves the value that a new object has.</summary>
    public static T GetValue<T>(string name) where T : new()
    {
        if (typeof(T) == typeof(bool)) return (T)(object)(Store.GetInt(name) != 0);
        object value = new T();
        foreach (FieldInfo field in Fields<T>())
        {
            string key = $"{name}.{field.Name}";
            if (field.FieldType == typeof(int) && Store.GetInt(key) is not 0 and var number) field.SetValue(value, number);
            if (field.FieldType == typeof(float)) field.SetValue(value, Store.GetFloat(key));
            if (field.FieldType == typeof(string)) field.SetValue(value, Store.GetString(key));
        }
        return (T)value;
    }

    private static FieldInfo[] Fields<T>() =>
        typeof(T) == typeof(bool) ? [] : typeof(T).GetFields(BindingFlags.Public | BindingFlags.Instance);
}
