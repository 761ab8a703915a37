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
            _showCard = ItemTexts.GetCardOpener(item);
            ShowTexts(ItemTexts.GetName(item), item.Describe, item.OutputText == "0" ? "" : item.OutputText, "", item.Star);
        }

        public void ShowString(string sTitle, string sContent, string? number)
        {
            _showCard = null;
            ShowTexts(sTitle, sContent, "", number?.Trim() ?? "", 0);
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
        private const float ScreenMargin = 16, Distance = 20, PointerInset = 28;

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
            if (GetStructParam<bool>("word"))
                panel.ShowString(GetClassParam<string>("sTitle") ?? "", GetClassParam<string>("sContent") ?? "",
                    GetClassParam<string>("sNumber"));
            else if (ConfigDataMgr.Instance.GetItemListConfig(GetStructParam<int>("configId")) is { } item) panel.Show(item);
            else
            {
                Close();
                return;
            }
            PositionPanel(GetClassParam<Node>("target"), GetStructParam<bool>("bdownward"));
        }

        private void PositionPanel(Node? target, bool below)
        {
            panel.m_Pointer.Visible = target != null;
            if (target == null)
            {
                panel.Center();
                return;
            }
            SKRect place = target.GlobalRect;
            float room = panel.Height + Distance + ScreenMargin;
            if (below ? place.Bottom + room > App.CanvasHeight : place.Top < room) below = !below;
            float left = Math.Clamp(place.MidX - panel.Width / 2, ScreenMargin, App.CanvasWidth - panel.Width - ScreenMargin);
            panel.MoveTo(left, below ? place.Bottom + Distance : place.Top - Distance - panel.Height);

            Image pointer = panel.m_Pointer;
            float x = Math.Clamp(place.MidX - left, PointerInset, panel.Width - PointerInset) - pointer.Width / 2;
            pointer.SetPosition(x, below ? 4 - pointer.Height : panel.Height - 4);
            pointer.ScaleY = below ? 1 : -1;
        }
    }
}
