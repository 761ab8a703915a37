using MainUI;

namespace UIPrefab
{
    public partial class UI_InstantButton
    {
        /// <summary>Shows the price, in red if the player can't afford it.</summary>
        internal void ShowPrice(int diamonds) => m_Cost.Text = CityTexts.FormatPrice(diamonds);

        /// <summary>Locks or unlocks the button.</summary>
        /// <param name="showReason">
        /// Called when the player taps the locked button, to show them what's missing. Null unlocks the button.
        /// </param>
        internal void SetLockedAction(Action? showReason)
        {
            bool isLocked = showReason != null;
            m_Lock.Visible = isLocked;
            SetLockReason(showReason);

            if (isLocked)
                FXManager.HideEffectAtPackage(m_Glow);
            else
                FXManager.ShowEffectAtPackage(ComDef.FX_Instant, m_Glow);
        }
    }

    public partial class UI_StartButton
    {
        /// <summary>Shows how long the job will take.</summary>
        internal void ShowDuration(int seconds) => m_Time.PlainText = Duration.Full(seconds);

        /// <summary>Locks or unlocks the button.</summary>
        /// <param name="showReason">
        /// Called when the player taps the locked button, to show them what's missing. Null unlocks the button.
        /// </param>
        internal void SetLockedAction(Action? showReason)
        {
            m_Lock.Visible = showReason != null;
            SetLockReason(showReason);
        }
    }
}

namespace VelkGame
{
    /// <summary>Formats texts that several city screens show.</summary>
    internal static class CityTexts
    {
        private const string UnaffordableColor = "E74036";

        private const int MaxStockLength = 15;

        /// <summary>Formats a price in diamonds. It's red if the player can't afford it.</summary>
        public static string FormatPrice(int diamonds)
        {
            if (diamonds == 0) return Texts.Free;

            string price = CityUtil.GetFixedResourcesNum(diamonds);
            bool canAfford = PlayerContext.UserBase.Diamond >= diamonds;
            return canAfford ? price : ColorUtil.AddColorF(price, UnaffordableColor);
        }

        /// <summary>Returns the owned and the needed amount, such as "500/2000". Long numbers are abbreviated.</summary>
        public static string FormatStock(int owned, int required)
        {
            string stock = $"{owned}/{required}";
            return stock.Length <= MaxStockLength ? stock : $"{owned / 1000}K/{(required + 999) / 1000}K";
        }

        public static string FormatLevel(int level) => $"Lv.{level}";
    }
}
