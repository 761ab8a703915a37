using MainUI;

namespace UIPrefab
{
    public partial class UI_InstantButton
    {
        /// <summary>Shows the price, and locks the button if a requirement isn't met.</summary>
        /// <param name="goToMissing">Takes the player to whatever is missing; null if all requirements are met.</param>
        internal void Show(int price, Action? goToMissing)
        {
            m_Cost.Text = CityTexts.FormatPrice(price);
            m_Lock.Visible = goToMissing != null;
            SetLockReason(goToMissing);
            if (goToMissing == null) FXManager.ShowEffectAtPackage(ComDef.FX_Instant, m_Glow);
            else FXManager.HideEffectAtPackage(m_Glow);
        }
    }

    public partial class UI_StartButton
    {
        /// <summary>Shows the duration, and locks the button if a requirement isn't met.</summary>
        /// <param name="goToMissing">Takes the player to whatever is missing; null if all requirements are met.</param>
        internal void Show(int seconds, Action? goToMissing)
        {
            m_Time.PlainText = Duration.Full(seconds);
            m_Lock.Visible = goToMissing != null;
            SetLockReason(goToMissing);
        }
    }
}

namespace VelkGame
{
    /// <summary>Texts that the screens of the city have in common.</summary>
    internal static class CityTexts
    {
        private const string UnaffordableColor = "E74036";

        /// <summary>Formats a price in diamonds. It's red if the player can't afford it.</summary>
        public static string FormatPrice(int diamonds) =>
            diamonds == 0 ? Texts.Free
            : PlayerContext.UserBase.Diamond < diamonds ? ColorUtil.AddColorF(CityUtil.GetFixedResourcesNum(diamonds), UnaffordableColor)
            : CityUtil.GetFixedResourcesNum(diamonds);

        /// <summary>Returns the owned and the needed amount, such as "500/2000". Long numbers are abbreviated.</summary>
        public static string FormatStock(int owned, int required) => $"{owned}/{required}" is { Length: <= 15 } digits
            ? digits : $"{owned / 1000}K/{(required + 999) / 1000}K";

        public static string FormatLevel(int level) => $"Lv.{level}";
    }
}
