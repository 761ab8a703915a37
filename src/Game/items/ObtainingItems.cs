/*
 * Reveals received items one by one in a pop-up that a tap first fast-forwards and then closes.
 * Show hides all cells and plays the heading, whose end starts RevealOneByOne; this schedules one
 * Reveal per item in _revealScope. Both the last Reveal and RevealRemaining finish in EndReveal,
 * which sets _isAllRevealed, and from then on CloseUI closes the pop-up. The task supplies the
 * items and runs the opener's callback after closing.
 */
using Common;

namespace Common
{
    public partial class UI_ObtainingItems : IClosablePanel
    {
        private const int ItemsPerRow = 5, MaxRows = 4;

        private IReadOnlyList<Item> _items = [];
        /// <summary>
        /// Holds the timers of the current reveal, so that disposing it cancels those that haven't
        /// run yet.
        /// </summary>
        private Scope _revealScope = new();
        private Action _close = () => { };
        private bool _isAllRevealed;

        protected override void OnBuilt()
        {
            m_BtnAnywhere.Clicked.Set(CloseUI);
            m_BtnAnywhere_2.Clicked.Set(CloseUI);
            m_ItemList.Clicked.Add(e =>
            {
                // Tapping an item opens its tooltip. The edge of the cell around the item counts as outside.
                bool isOutsideItem = e.Target == m_ItemList || e.Target is UI_ItemCell2;
                if (isOutsideItem) CloseUI();
            });
        }

        public void Init(Action close) => _close = close;

        /// <summary>Reveals the items one after another.</summary>
        public void Show(IReadOnlyList<Item> list)
        {
            _items = list;
            _isAllRevealed = false;
            // Timers left from an earlier call would reveal cells of the new list by their old
            // indexes.
            _revealScope.Dispose();
            _revealScope = Scope.Own(new Scope());
            // Item tooltips stay out of reach until EndReveal makes the list touchable again.
            m_ItemList.Touchable = false;
            SetUpItems();
            // ResizeBox measures the first cell, so it needs at least one item.
            if (_items.Count > 0) ResizeBox();

            // The heading appears before the items.
            m_getPoint.Play(RevealOneByOne);
        }

        /// <summary>Reveals the remaining items, or closes the pop-up if all have been revealed.</summary>
        private void CloseUI()
        {
            if (_isAllRevealed)
                _close();
            else
                RevealRemaining();
        }

        /// <summary>Fills the list, but hides the items until they're revealed.</summary>
        private void SetUpItems()
        {
            m_ItemList.ItemCount = _items.Count;
            for (int i = 0; i < _items.Count; i++)
            {
                UI_ItemCell2 cell = GetCell(i);
                // The cell may still be playing its appearance from an earlier list.
                cell.m_t0.Stop();
                cell.Visible = false;
                cell.m_Btn_ItemCell.Refresh(_items[i].configId, _items[i].count, showCount: true, showName: true);
                FXManager.HideEffectAtPackage(cell.m_Effect);
            }
        }

        /// <summary>Adjusts the size of the list and the box to the number of items.</summary>
        private void ResizeBox()
        {
            float cellWidth = GetCell(0).Width + m_ItemList.ColumnGap;
            m_ItemList.Width = cellWidth * Math.Min(_items.Count, ItemsPerRow);
            m_ItemList.X = (Width - m_ItemList.Width) / 2;

            // Rounds up: 5 items give 9 / 5 = 1 row, and 6 items give 10 / 5 = 2.
            int rowCount = (_items.Count + ItemsPerRow - 1) / ItemsPerRow;
            float rowHeight = GetCell(0).Height + m_ItemList.RowGap;
            // Beyond four rows the box stops growing and the list has to scroll; 21 items make
            // five rows but get the height of four.
            float neededHeight = rowHeight * Math.Min(rowCount, MaxRows);
            // The list's height follows the height of the box.
            m_Box.Height += neededHeight - m_ItemList.Height;
            m_Box.Center();
            m_ItemList.ScrollToTop();
        }

        private void RevealOneByOne()
        {
            for (int i = 0; i < _items.Count; i++)
            {
                // Each callback needs its own copy. The loop variable is shared, and would equal
                // the number of items by the time the timers run.
                int index = i;
                // Each item starts when the previous one's animation ends, provided that all last
                // equally long: at 0.3 seconds each, the third starts after 0.6.
                double delay = i * GetCell(i).m_t0.TotalTime;
                App.Current.After(delay, () => Reveal(index), _revealScope);
            }
        }

        private void Reveal(int index)
        {
            UI_ItemCell2 cell = GetCell(index);
            cell.Visible = true;
            Transition appearance = cell.m_t0;
            appearance.Play(onComplete: () =>
            {
                // The items finish in order, so the end of the last animation ends the whole
                // reveal.
                bool isLast = index == _items.Count - 1;
                if (isLast) EndReveal();
            });
            m_ItemList.ScrollTo(index, animated: true);
            FXManager.ShowEffectAtPackage("fx_UI_huodedaoju", cell.m_Effect);
        }

        private void RevealRemaining()
        {
            // If the heading were left playing, its end would call RevealOneByOne and start the
            // reveal again.
            m_getPoint.Stop();
            for (int i = 0; i < _items.Count; i++)
            {
                UI_ItemCell2 cell = GetCell(i);
                Transition appearance = cell.m_t0;
                // Jumping to the end before stopping leaves the cell in its final look, whether
                // its animation was running or had never started.
                appearance.JumpTo(appearance.TotalTime);
                appearance.Stop();
                cell.Visible = true;
                FXManager.HideEffectAtPackage(cell.m_Effect);
            }
            m_ItemList.ScrollToBottom();
            EndReveal();
        }

        private void EndReveal()
        {
            // Cancels the reveals still pending after a tap. Show disposes the same scope again
            // later, so a second disposal must be harmless.
            _revealScope.Dispose();
            _isAllRevealed = true;
            m_ItemList.Touchable = true;
        }

        /// <summary>
        /// Valid only after SetUpItems has set the list's ItemCount, and for indexes below it.
        /// </summary>
        private UI_ItemCell2 GetCell(int index) => (UI_ItemCell2)m_ItemList.Item(index)!;
    }
}

namespace VelkGame
{
    /// <summary>The pop-up that shows which items the player has received.</summary>
    [Screen(ComDef.ObtainingItems, Order = 2, Modal = true)]
    public sealed class ObtainingItemsUITask(string name) : PanelTask<UI_ObtainingItems>(name)
    {
        protected override void StartUpdateView() => panel.Show(GetClassParam<IReadOnlyList<Item>>("list") ?? []);

        protected override void Close()
        {
            // Fetched before closing, so that the callback doesn't depend on the parameters
            // outliving the screen. It runs last, once the base class has handled the close.
            var closed = GetClassParam<Action>("closed");
            base.Close();
            closed?.Invoke();
        }
    }
}
