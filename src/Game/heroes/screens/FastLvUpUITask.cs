using Common;
using Develop;

namespace Develop
{
    public partial class UI_FastLvUpPanel
    {
        private readonly List<(ItemBase Item, int Count)> _selected = [];
        private IReadOnlyList<PackagePanelPropItem> _available = [];
        private Trainee _trainee = null!;
        private int _target, _price;

        /// <summary>Called after the items have been used.</summary>
        internal Action OnUsed { get; set; } = () => { };

        protected override void OnBuilt()
        {
            m_BtnAdd.SetRepeatingAction(() => SelectLevel(_target + 1));
            m_BtnMinus.SetRepeatingAction(() => SelectLevel(_target - 1));
            m_BtnUse.Clicked.Set(() =>
            {
                if (!PlayerContext.Instance.developModel.CheckCanPay(_price)) return;
                _trainee.UseItems(_selected.ToDictionary(pick => pick.Item.InstanceId, pick => pick.Count));
                OnUsed();
            });
        }

        /// <param name="available">The available items, in the order in which to use them.</param>
        internal void Show(Trainee trainee, IReadOnlyList<PackagePanelPropItem> available)
        {
            _trainee = trainee;
            _available = available;
            m_ExpItemTitle.Text = "LevelUp" + trainee.BooksName;
            m_NoExpItemTips.Text = "LevelUpNo" + trainee.BooksName;
            SelectLevel(_target);
        }

        /// <summary>Selects the next level.</summary>
        internal void SelectNextLevel() => _target = 0;

        /// <summary>Selects a level and the items to reach it. Other items are only used if there aren't enough books.</summary>
        private void SelectLevel(int level)
        {
            long all = _available.Sum(offer => offer.m_Data is { } item ? (long)item.Count * _trainee.GetItemExp(item.Config) : 0);
            int most = _trainee.Levels.AddExp(_trainee.Exp, (int)Math.Min(all, _trainee.Levels.MaxExp), _trainee.MaxLevel);
            int next = Math.Min(_trainee.Level + 1, _trainee.MaxLevel), reached = Math.Min(_trainee.Levels.LevelAt(most), _trainee.MaxLevel);
            _target = Math.Clamp(level, next, Math.Max(next, reached));
            int needed = _trainee.Levels.GetStartExp(_target) - _trainee.Exp, gained = 0;
            _selected.Clear();
            SelectItems(isBook: true);
            int books = _selected.Count;
            bool enough = gained >= needed;
            SelectItems(isBook: false);

            int exp = _trainee.Levels.AddExp(_trainee.Exp, gained, _trainee.MaxLevel);
            _price = _trainee.Levels.GetPrice(_trainee.Exp, exp);
            m_CurrNum.Text = $"{_target}";
            m_MaxLevelTips.Visible = _target >= _trainee.MaxLevel;
            m_BtnMinus.Enabled = _target > _trainee.Level + 1;
            m_BtnAdd.SetLockReason(_target < reached ? null : _target < _trainee.MaxLevel ? Texts.NoItemsToUse : Texts.LevelUpHighest);
            m_ExpInfo.Text = Localize(Texts.ExperienceN, gained);
            m_Brings.Text = _trainee.DescribeGains(Math.Min(_trainee.Levels.LevelAt(exp), _trainee.MaxLevel));
            ShowItems(m_ExpItemList, _selected[..books]);
            ShowItems(m_FragmentItemList, _selected[books..]);
            m_NoExpItemTips.Visible = books == 0;
            m_NotUseFragmentTips.Visible = enough;
            m_NoFragmentItemTips.Visible = !enough && books == _selected.Count;
            m_Price.Text = DevelopTexts.Price(_price);
            m_BtnUse.SetLockReason(
                _selected.Count > 0 ? null : _target == _trainee.Level ? Texts.LevelUpHighest : Texts.NoItemsToUse);
            m_BtnUse.Grayed = PlayerContext.UserBase.Coin < _price;

            void SelectItems(bool isBook)
            {
                foreach (PackagePanelPropItem offer in _available)
                {
                    if (gained >= needed) return;
                    if (offer.m_Data is not { } item || _trainee.Books.Contains(item.Config) != isBook) continue;
                    int worth = _trainee.GetItemExp(item.Config);
                    if (worth < 1) continue;
                    int count = Math.Min((needed - gained + worth - 1) / worth, item.Count);
                    _selected.Add((item, count));
                    gained += count * worth;
                }
            }
        }

        private void ShowItems(List list, List<(ItemBase Item, int Count)> items)
        {
            list.SetRowRenderer<UI_ItemCell>((index, node) =>
            {
                var cell = new PackagePanelPropItem(node);
                cell.InitItem(items[index].Item.Config, clickAction: null);
                cell.InitTotalCount(items[index].Count);
                cell.ShowFunction($"{_trainee.GetItemExp(items[index].Item.Config)}");
                cell.SetToggleFalse();
            });
            list.ItemCount = items.Count;
        }
    }
}

namespace VelkGame
{
    /// <summary>
    /// Quick level-up of a hero or draug: the player selects a level, and the items for it are selected automatically.
    /// </summary>
    [Screen(ComDef.FastLvUpUITask, Modal = true, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class FastLvUpUITask(string name) : PanelTask<UI_FastLvUpPanel>(name)
    {
        protected override void OnGameObjectCreate()
        {
            panel.m_Btn_Close.Clicked.Set(Close);
            panel.m_Cancel.Clicked.Set(Close);
            panel.OnUsed = Close;
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            if (!IsReturning) panel.SelectNextLevel();
            Refresh();
        }

        public override void Refresh()
        {
            DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
            Trainee? trainee = owned.GetHero(GetStructParam<int>("Hero"), out HeroDevelopData? hero) ? Trainee.Of(hero)
                : owned.GetHero(GetStructParam<int>("Draug"), out HeroDevelopData? master)
                    && master.GetDraugData(GetStructParam<int>("Index")) is { } draug ? Trainee.Of(draug)
                : null;
            if (trainee != null) panel.Show(trainee, GetClassParam<IReadOnlyList<PackagePanelPropItem>>("ItemList") ?? []);
            else Close();
        }
    }
}
