namespace UIPrefab
{
    public partial class UI_InstantButton
    {
        /// <summary>Shows the price, and whether the player may pay it.</summary>
        internal void Show(int price, bool isOpen)
        {
            m_Cost.Text = CityTexts.Price(price);
            m_Lock.Visible = !isOpen;
            Enabled = isOpen;
            if (isOpen) FXManager.ShowEffectAtPackage(ComDef.FX_Instant, m_Glow);
            else FXManager.HideEffectAtPackage(m_Glow);
        }
    }

    public partial class UI_StartButton
    {
        /// <summary>Shows how long it takes, and whether it can begin.</summary>
        internal void Show(int seconds, bool isOpen)
        {
            m_Time.PlainText = CityUtil.GetFixedTimeAddUnits(seconds);
            m_Lock.Visible = !isOpen;
            Enabled = isOpen;
        }
    }
}

namespace VelkGame
{
    /// <summary>Texts that the screens of the buildings share.</summary>
    internal static class CityTexts
    {
        private const string TooDear = "E74036";

        /// <summary>A price in diamonds; red while the player can't pay it.</summary>
        public static string Price(int diamonds) =>
            diamonds == 0 ? "PrefabText612"
            : PlayerContext.UserBase.Diamond < diamonds ? ColorUtil.AddColorF(CityUtil.GetFixedResourcesNum(diamonds), TooDear)
            : CityUtil.GetFixedResourcesNum(diamonds);

        public static string Level(int level) => $"Lv.{level}";
    }
}
