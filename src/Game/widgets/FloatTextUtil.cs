using Common;

namespace VelkGame;

public static class FloatTextUtil
{
    /// <summary>
    /// Shows several floating texts in the same place, one after another. Stops if the target's data changes, because the target
    /// then belongs to something else, such as the next hero.
    /// </summary>
    /// <param name="time">Interval between two texts, in seconds.</param>
    public static void ShowFloatText(UI_FloatText target, IReadOnlyList<string> infoList, float time)
    {
        object? subject = target.Data;
        for (int i = 0; i < infoList.Count; i++)
        {
            string info = infoList[i];
            App.Current.After(i * time, () =>
            {
                if (target.Data == subject) ShowText(target, info);
            }, target.Scope);
        }
    }

    private static void ShowText(UI_FloatText target, string info)
    {
        target.m_Info.Alpha = 1;
        target.m_Info.Text = info;
        target.m_t0.Play(() => target.m_Info.Alpha = 0);
    }
}
