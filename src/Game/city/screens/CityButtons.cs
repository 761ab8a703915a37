using MainUI;

namespace UIPrefab
{
    public partial class UI_InstantButton
    {
        /// <summary>Updates the price, and locks the button if a requirement isn't met.</summary>
        internal void SetPriceAndLock(int price, Action? lockedAction)
        {
            m_Cost.Text = CityTexts.FormatPrice(price);
            m_Lock.Visible = lockedAction != null;
            SetLockReason(lockedAction);

            if (lockedAction == null)
                FXManager.ShowEffectAtPackage(ComDef.FX_Instant, m_Glow);
            else
                FXManager.HideEffectAtPackage(m_Glow);
        }
    }

    public partial class UI_StartButton
    {
        /// <summary>Updates the duration, and locks the button if a requirement isn't met.</summary>
        internal void SetDurationAndLock(int seconds, Action? lockedAction)
        {
            m_Time.PlainText = Duration.Full(seconds);
            m_Lock.Visible = lockedAction != null;
            SetLockReason(lockedAction);
        }
    }
}

namespace VelkGame
{
    /// <summary>Texts that the screens of the city have in common.</summary>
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
