using System.Reflection;

namespace VelkGame;

/// <summary>Saves flags and objects in the local settings. Fields of objects have keys such as "name.field".</summary>
public static class PlayerPrefsPro
{
    private static KeyValueStore Store => App.Current.Store;

    public static void Save<T>(string name, T value) where T : notnull
    {
        // A bool is saved under the name itself. It has no fields for the loop below.
        if (value is bool flag) Store.SetInt(name, flag ? 1 : 0);

        foreach (FieldInfo field in GetFields<T>())
        {
            string key = $"{name}.{field.Name}";
            switch (field.GetValue(value))
            {
                case int number:
                    Store.SetInt(key, number);
                    break;
                case float number:
                    Store.SetFloat(key, number);
                    break;
                case string text:
                    Store.SetString(key, text);
                    break;
            }
        }
        Store.Save();
    }

    /// <summary>
    /// Returns a saved flag or object. If an integer field is 0 or hasn't been saved, it keeps the default value of a new object.
    /// </summary>
    public static T GetValue<T>(string name) where T : new()
    {
        if (typeof(T) == typeof(bool)) return (T)(object)(Store.GetInt(name) != 0);

        object value = new T();
        foreach (FieldInfo field in GetFields<T>())
        {
            string key = $"{name}.{field.Name}";
            if (field.FieldType == typeof(int))
            {
                int number = Store.GetInt(key);
                if (number != 0) field.SetValue(value, number);
            }
            else if (field.FieldType == typeof(float))
            {
                field.SetValue(value, Store.GetFloat(key));
            }
            else if (field.FieldType == typeof(string))
            {
                field.SetValue(value, Store.GetString(key));
            }
        }
        return (T)value;
    }

    /// <summary>Returns the fields that are saved one by one. A bool has none, because it's saved as a whole.</summary>
    private static FieldInfo[] GetFields<T>() =>
        typeof(T) == typeof(bool) ? [] : typeof(T).GetFields(BindingFlags.Public | BindingFlags.Instance);
}
