/*
 * Fills a tooltip with either an item's texts or plain strings, then places it beside a control or
 * in the center of the screen. StartUpdateView reads the opening parameters and has TryShowContent
 * fill the panel first, because the position depends on the height that the texts give it. If the
 * item is unknown, the screen closes instead.
 */
using ItemTip;
using SkiaSharp;

namespace ItemTip
{
    public partial class UI_Tip
    {
        /// <summary>
        /// ShowTexts reads this to decide whether the info button is visible, so both callers set
        /// it first.
        /// </summary>
        private Action? _showCard;

        /// <summary>
        /// The handler looks up the field at each click, so it needs no new registration when the
        /// content changes.
        /// </summary>
        protected override void OnBuilt() => m_Btn_Info.Clicked.Set(() => _showCard?.Invoke());

        /// <summary>Shows an item. If it's a hero, a soldier or a fragment, a button opens the card.</summary>
        public void Show(ItemListConfig item)
        {
            // The table writes "0" for "no source"; turning it into an empty string makes
            // ShowTexts hide that line.
            string source = item.OutputText == "0" ? "" : item.OutputText;
            _showCard = ItemTexts.GetCardOpener(item);
            ShowTexts(ItemTexts.GetName(item), item.Describe, source, number: "", item.Star);
        }

        public void ShowString(string sTitle, string sContent, string? number)
        {
            // Drops the card of an item shown earlier, which would otherwise keep the info button
            // visible over a plain text.
            _showCard = null;
            ShowTexts(sTitle, sContent, source: "", number?.Trim() ?? "", stars: 0);
        }

        private void ShowTexts(string name, string description, string source, string number, int stars)
        {
            m_Name.Text = name;
            m_Text1.Text = description;
            m_Text2.Text = source;
            m_Text3.Text = number;

            m_Text1.Visible = description != "";
            m_Text2.Visible = source != "";
            m_Text3.Visible = number != "";
            m_Star.Visible = stars > 0;
            m_Star.ShowStars(stars);
            m_Btn_Info.Visible = _showCard != null;
            // The background is as high as the visible texts.
            Height = m_TipBg.Height;
        }
    }
}

namespace VelkGame
{
    /// <summary>A tooltip next to a control. Tapping outside the tooltip closes it.</summary>
    [Screen(ComDef.ItemTipUI, Order = 3, Modal = true)]
    public sealed class ItemTipsUITask(string name) : PanelTask<UI_Tip>(name)
    {
        private const float ScreenMargin = 16, Distance = 20, PointerInset = 28, PointerOverlap = 4;

        protected override void OnGameObjectCreate()
        {
            base.OnGameObjectCreate();
            mWindow!.DimColor = SKColors.Black.WithAlpha(102);
            mWindow.Clicked.Add(e =>
            {
                // The window also receives clicks that land on the panel, so the target decides
                // whether the tap was outside.
                if (!e.Target.IsInside(panel)) Close();
            });
        }

        protected override void StartUpdateView()
        {
            bool hasContent = TryShowContent();
            if (!hasContent)
            {
                Close();
                return;
            }

            var target = GetClassParam<Node>("target");
            panel.m_Pointer.Visible = target != null;
            if (target == null)
                panel.Center();
            else
                PositionPanel(target.GlobalRect, prefersBelow: GetStructParam<bool>("bdownward"));
        }

        /// <summary>Shows a text or an item. Returns false if the item doesn't exist.</summary>
        private bool TryShowContent()
        {
            bool isText = GetStructParam<bool>("word");
            if (isText)
            {
                string title = GetClassParam<string>("sTitle") ?? "";
                string content = GetClassParam<string>("sContent") ?? "";
                panel.ShowString(title, content, GetClassParam<string>("sNumber"));
                return true;
            }

            ItemListConfig? item = ConfigDataMgr.Instance.GetItemListConfig(GetStructParam<int>("configId"));
            if (item == null) return false;

            panel.Show(item);
            return true;
        }

        /// <summary>Places the tooltip above or below a control, wherever there's room.</summary>
        private void PositionPanel(SKRect targetArea, bool prefersBelow)
        {
            // A panel 200 high needs 200 + 20 + 16 = 236 units of free space on the chosen side.
            float neededHeight = panel.Height + Distance + ScreenMargin;
            bool hasRoomBelow = targetArea.Bottom + neededHeight <= App.CanvasHeight;
            bool hasRoomAbove = targetArea.Top >= neededHeight;
            // Only the preferred side is checked. If it lacks room, the tooltip goes to the other
            // side, even if that one is short of room too.
            bool isBelow = prefersBelow ? hasRoomBelow : !hasRoomAbove;

            // Math.Clamp throws if the maximum is below the minimum, so the panel must be at least
            // two margins narrower than the canvas.
            float maxLeft = App.CanvasWidth - panel.Width - ScreenMargin;
            float left = Math.Clamp(targetArea.MidX - panel.Width / 2, ScreenMargin, maxLeft);
            float top = isBelow ? targetArea.Bottom + Distance : targetArea.Top - Distance - panel.Height;
            panel.MoveTo(left, top);
            // Clamping may shift the panel off the control's center, so the pointer gets the
            // remaining offset. With a panel 400 wide and a control centered at 100, left is 16
            // instead of -100, and the pointer aims at 84.
            PositionPointer(targetArea.MidX - left, isBelow);
        }

        /// <summary>Places the tooltip's pointer so that it points at the control.</summary>
        /// <param name="targetX">The center of the control, relative to the tooltip.</param>
        private void PositionPointer(float targetX, bool isBelow)
        {
            Image pointer = panel.m_Pointer;
            float center = Math.Clamp(targetX, PointerInset, panel.Width - PointerInset);
            // The pointer sticks out of the edge facing the control and overlaps the panel by 4
            // units, which leaves no gap between them.
            float top = isBelow ? PointerOverlap - pointer.Height : panel.Height - PointerOverlap;
            pointer.SetPosition(center - pointer.Width / 2, top);
            pointer.ScaleY = isBelow ? 1 : -1;
        }
    }
}
