using ItemTip;
using SkiaSharp;

namespace ItemTip
{
    public partial class UI_Tip
    {
        private Action? _showCard;

        protected override void OnBuilt() => m_Btn_Info.Clicked.Set(() => _showCard?.Invoke());

        /// <summary>Shows an item. If it's a hero, a soldier or a fragment, a button opens the card.</summary>
        public void Show(ItemListConfig item)
        {
            string source = item.OutputText == "0" ? "" : item.OutputText;
            _showCard = ItemTexts.GetCardOpener(item);
            ShowTexts(ItemTexts.GetName(item), item.Describe, source, number: "", item.Star);
        }

        public void ShowString(string sTitle, string sContent, string? number)
        {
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
            Height = m_TipBg.Height;
        }
    }
}

namespace VelkGame
{
    /// <summary>A tooltip beside a control. Tapping anywhere else closes it.</summary>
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
                if (!e.Target.IsInside(panel)) Close();
            });
        }

        protected override void StartUpdateView()
        {
            bool isPlainText = GetStructParam<bool>("word");
            ItemListConfig? item =
                isPlainText ? null : ConfigDataMgr.Instance.GetItemListConfig(GetStructParam<int>("configId"));
            if (isPlainText)
            {
                string title = GetClassParam<string>("sTitle") ?? "";
                string content = GetClassParam<string>("sContent") ?? "";
                panel.ShowString(title, content, GetClassParam<string>("sNumber"));
            }
            else if (item != null)
            {
                panel.Show(item);
            }
            else
            {
                Close();
                return;
            }
            PositionPanel(GetClassParam<Node>("target"), GetStructParam<bool>("bdownward"));
        }

        /// <summary>Places the tooltip above or below a control, or in the center if there's none.</summary>
        /// <param name="below">The preferred side. If there's no room, the tooltip appears on the other one.</param>
        private void PositionPanel(Node? target, bool below)
        {
            panel.m_Pointer.Visible = target != null;
            if (target == null)
            {
                panel.Center();
                return;
            }

            SKRect targetArea = target.GlobalRect;
            float neededHeight = panel.Height + Distance + ScreenMargin;
            bool fits = below
                ? targetArea.Bottom + neededHeight <= App.CanvasHeight
                : targetArea.Top >= neededHeight;
            if (!fits) below = !below;

            float maxLeft = App.CanvasWidth - panel.Width - ScreenMargin;
            float left = Math.Clamp(targetArea.MidX - panel.Width / 2, ScreenMargin, maxLeft);
            float top = below ? targetArea.Bottom + Distance : targetArea.Top - Distance - panel.Height;
            panel.MoveTo(left, top);

            Image pointer = panel.m_Pointer;
            float pointerCenter = Math.Clamp(targetArea.MidX - left, PointerInset, panel.Width - PointerInset);
            float pointerTop = below ? PointerOverlap - pointer.Height : panel.Height - PointerOverlap;
            pointer.SetPosition(pointerCenter - pointer.Width / 2, pointerTop);
            pointer.ScaleY = below ? 1 : -1;
        }
    }
}
