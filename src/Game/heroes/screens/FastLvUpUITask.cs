using Common;
using Develop;

namespace Develop
{
    public partial class UI_FastLvUpPanel
    {
        private readonly List<(ItemBase Item, int Count)> _picked = [];
        private IReadOnlyList<PackagePanelPropItem> _offered = [];
        private Pupil _pupil = null!;
        private int _target, _price;

        /// <summary>Called after the items have been used.</summary>
        internal Action Used { get; set; } = () => { };

        protected override void OnBuilt()
        {
            m_BtnAdd.SetRepeatingAction(() => Aim(_target + 1));
            m_BtnMinus.SetRepeatingAction(() => Aim(_target - 1));
            m_BtnUse.Clicked.Set(() =>
            {
                if (!PlayerContext.Instance.developModel.CheckCanPay(_price)) return;
                _pupil.Feed(_picked.ToDictionary(pick => pick.Item.InstanceId, pick => pick.Count));
                Used();
            });
        }

        /// <param name="offered">The available items, in the order in which to use them.</param>
        internal void Show(Pupil pupil, IReadOnlyList<PackagePanelPropItem> offered)
        {
            _pupil = pupil;
            _offered = offered;
            m_ExpItemTitle.Text = "LevelUp" + pupil.BooksName;
            m_NoExpItemTips.Text = "LevelUpNo" + pupil.BooksName;
            Aim(_target);
        }

        /// <summary>Selects the next level.</summary>
        internal void Begin() => _target = 0;

        /// <summary>Selects a level and the items to reach it. Other items are only used if there aren't enough books.</summary>
        private void Aim(int level)
        {
            long all = _offered.Sum(offer => offer.m_Data is { } item ? (long)item.Count * _pupil.Worth(item.Config) : 0);
            int most = _pupil.Levels.AddExp(_pupil.Exp, (int)Math.Min(all, _pupil.Levels.MaxExp), _pupil.Top);
            int next = Math.Min(_pupil.Level + 1, _pupil.Top), reached = Math.Min(_pupil.Levels.LevelAt(most), _pupil.Top);
            _target = Math.Clamp(level, next, Math.Max(next, reached));
            int needed = _pupil.Levels.GetStartExp(_target) - _pupil.Exp, gained = 0;
            _picked.Clear();
            Pick(isBook: true);
            int books = _picked.Count;
            bool enough = gained >= needed;
            Pick(isBook: false);

            int exp = _pupil.Levels.AddExp(_pupil.Exp, gained, _pupil.Top);
            _price = _pupil.Levels.GetPrice(_pupil.Exp, exp);
            m_CurrNum.Text = $"{_target}";
            m_MaxLevelTips.Visible = _target >= _pupil.Top;
            m_BtnMinus.Enabled = _target > _pupil.Level + 1;
            m_BtnAdd.SetLockReason(_target < reached ? null : _target < _pupil.Top ? Texts.NoItemsToUse : Texts.LevelUpHighest);
            m_ExpInfo.Text = Localize(Texts.ExperienceN, gained);
            m_Brings.Text = _pupil.Brings(Math.Min(_pupil.Levels.LevelAt(exp), _pupil.Top));
            Fill(m_ExpItemList, _picked[..books]);
            Fill(m_FragmentItemList, _picked[books..]);
            m_NoExpItemTips.Visible = books == 0;
            m_NotUseFragmentTips.Visible = enough;
            m_NoFragmentItemTips.Visible = !enough && books == _picked.Count;
            m_Price.Text = DevelopTexts.Price(_price);
            m_BtnUse.SetLockReason(
                _picked.Count > 0 ? null : _target == _pupil.Level ? Texts.LevelUpHighest : Texts.NoItemsToUse);
            m_BtnUse.Grayed = PlayerContext.UserBase.Coin < _price;

            void Pick(bool isBook)
            {
                foreach (PackagePanelPropItem offer in _offered)
                {
                    if (gained >= needed) return;
                    if (offer.m_Data is not { } item || _pupil.Books.Contains(item.Config) != isBook) continue;
                    int worth = _pupil.Worth(item.Config);
                    if (worth < 1) continue;
                    int count = Math.Min((needed - gained + worth - 1) / worth, item.Count);
                    _picked.Add((item, count));
                    gained += count * worth;
                }
            }
        }

        private void Fill(List list, List<(ItemBase Item, int Count)> picks)
        {
            list.SetRowRenderer<UI_ItemCell>((index, node) =>
            {
                var cell = new PackagePanelPropItem(node);
                cell.InitItem(picks[index].Item.Config, clickAction: null);
                cell.InitTotalCount(picks[index].Count);
                cell.ShowFunction($"{_pupil.Worth(picks[index].Item.Config)}");
                cell.SetToggleFalse();
            });
            list.ItemCount = picks.Count;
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
            panel.Used = Close;
            base.OnGameObjectCreate();
        }

        protected override void StartUpdateView()
        {
            if (!IsReturning) panel.Begin();
            Refresh();
        }

        public override void Refresh()
        {
            DevelopDataMgr owned = PlayerContext.Instance.m_DevelopData;
            Pupil? pupil = owned.GetHero(GetStructParam<int>("Hero"), out HeroDevelopData? hero) ? Pupil.Of(hero)
                : owned.GetHero(GetStructParam<int>("Draug"), out HeroDevelopData? master)
                    && master.GetDraugData(GetStructParam<int>("Index")) is { } draug ? Pupil.Of(draug)
                : null;
            if (pupil != null) panel.Show(pupil, GetClassParam<IReadOnlyList<PackagePanelPropItem>>("ItemList") ?? []);
            else Close();
        }
    }
}
