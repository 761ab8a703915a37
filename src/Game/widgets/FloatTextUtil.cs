using Common;

namespace VelkGame;

public static class FloatTextUtil
{
    /// <summary>Lets texts rise one after the other, each in the place of the one before.</summary>
    public static void ShowFloatText(UI_FloatText target, IReadOnlyList<string> infoList, float time)
    {
        for (int i = 0; i < infoList.Count; i++)
        {
            string info = infoList[i];
            App.Current.After(i * time, () => Show(target, info), target.Scope);
        }
    }

    private static void Show(UI_FloatText target, string info)
    {
        target.m_Info.Alpha = 1;
        target.m_Info.Text = info;
        target.m_t0.Play(() => target.m_Info.Alpha = 0);
    }
}
