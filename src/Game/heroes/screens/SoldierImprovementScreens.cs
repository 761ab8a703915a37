using System.Globalization;
using Common;
using Develop;

namespace Develop
{
    public partial class UI_SoldierLevelUpPanel : ISoldierPanel
    {
        private SoldierDevelopData _soldier = null!;
        private SoldierSelector _selector = null!;
        private LevelPreview? _preview;

        private static DevelopModel Model => PlayerContext.Instance.developModel;

        protected override void OnBuilt()
        {
            // The selection can't be changed once it leads to the maximum level.
            _selector = new(m_ItemList, m_NoItemTips, _ => !_preview!.IsMaxLevel, Preview);
            m_BtnFastUse.Clicked.Set(() => Model.OnClickSoldierExpFastUse(_soldier.m_Uid));
            m_BtnLevelUp.Clicked.Set(() =>
            {
                if (Model.CheckCanPay(_preview!.Price)) Model.AddSoldierExp(_soldier.m_Uid, _selector.Uids);
            });
        }

        public void ResetSelection()
        {
            _preview = null;
            _selector.Clear();
        }

        public void Show(SoldierDevelopData soldier)
        {
            _soldier = soldier;
            if (_preview?.CurrentExp != soldier.m_Exp)
                _preview = new(
                    new(m_ExpSlider, m_Experience, m_graph, m_LevelInfo, m_Price),
                    ConfigDataMgr.Instance.GetSoldierLevels(soldier.m_Rating), soldier.m_TopLevel, soldier.m_Exp);
            _selector.Show(PlayerContext.Instance.m_DevelopData.GetSoldiersToConsume(soldier.m_Uid));
        }

        private void Preview()
        {
            _preview!.Show(_selector.Selected.Sum(other => other.FurnishExp));
            m_BtnLevelUp.SetLockReason(
                _preview.Gain > 0 ? null : _selector.HasSoldiers ? Texts.ChooseFirst : Texts.SoldierNoTeachers);
            m_Brings.Text =
                DevelopTexts.DescribeLevelGains(_soldier.m_SoldierListConfig.UpAttribute, _preview.Level - _soldier.m_Level);
        }
    }

    public partial class UI_SoldierFastLvUpPanel : IClosablePanel, ISoldierPanel
    {
        private readonly List<SoldierDevelopData> _selected = [];
        private SoldierDevelopData _soldier = null!;
        private List<SoldierDevelopData> _available = [];
        private int _target, _price;

        private int SelectedExp => _selected.Sum(other => other.FurnishExp);

        public void Init(Action close)
        {
            m_Btn_Close.Clicked.Set(close);
            m_Cancel.Clicked.Set(close);
            m_BtnMinus.SetRepeatingAction(() => SelectLevel(_target - 1));
            m_BtnAdd.SetRepeatingAction(() => SelectLevel(_target + 1));
            m_BtnUse.Clicked.Set(() =>
            {
                DevelopModel model = PlayerContext.Instance.developModel;
                if (!model.CheckCanPay(_price)) return;
                model.AddSoldierExp(_soldier.m_Uid, [.. _selected.Select(other => other.m_Uid)]);
                close();
            });
            m_ItemList.SetRowRenderer<UI_SoldierCardSmall>((index, row) => row.Refresh(_selected[index]));
        }

        /// <summary>Selects the next level.</summary>
        public void ResetSelection() => _target = 0;

        public void Show(SoldierDevelopData soldier)
        {
            _soldier = soldier;
            _available = PlayerContext.Instance.m_DevelopData.GetSoldiersToConsume(soldier.m_Uid);
            m_NoItemTips.Visible = _available.Count == 0;
            SelectLevel(_target);
        }

        /// <summary>Selects a level, and as many soldiers as it takes.</summary>
        private void SelectLevel(int level)
        {
            ExpCurve levels = ConfigDataMgr.Instance.GetSoldierLevels(_soldier.m_Rating);
            int next = Math.Min(_soldier.m_Level + 1, levels.MaxLevel);
            int reached = levels.LevelAt(levels.AddExp(_soldier.m_Exp, _available.Sum(other => other.FurnishExp)));
            _target = Math.Clamp(level, next, Math.Max(next, reached));
            int needed = levels.GetStartExp(_target) - _soldier.m_Exp;
            _selected.Clear();
            _selected.AddRange(_available.TakeWhile(_ => _selected.Count == 0 || SelectedExp < needed));

            int exp = levels.AddExp(_soldier.m_Exp, SelectedExp);
            _price = levels.GetPrice(_soldier.m_Exp, exp);
            m_CurrLevel.Text = $"{_target}";
            m_MaxLevel.Visible = _target >= levels.MaxLevel;
            m_BtnAdd.SetLockReason(
                _target < reached ? null : _target < levels.MaxLevel ? Texts.NoMoreSoldiersToUse : Texts.LevelUpHighest);
            m_ExpInfo.Text = Localize(Texts.ExperienceN, SelectedExp);
            m_Brings.Text =
                DevelopTexts.DescribeLevelGains(_soldier.m_SoldierListConfig.UpAttribute, levels.LevelAt(exp) - _soldier.m_Level);
            m_ItemList.ItemCount = _selected.Count;
            m_Price.Text = DevelopTexts.Price(_price);
            m_BtnUse.SetLockReason(_selected.Count > 0 ? null : Texts.SoldierNoTeachers);
            m_BtnUse.Grayed = PlayerContext.UserBase.Coin < _price;
        }
    }

    public partial class UI_SoldierStarUpChoosePanel : ISoldierPanel
    {
        private SoldierDevelopData _soldier = null!;
        private SoldierSelector _selector = null!;

        private int Needed => _soldier.StarUpSameSoldierNeeds;

        protected override void OnBuilt()
        {
            _selector = new(
                m_ItemList, m_NoItemTips, soldier => _selector.Selected.Contains(soldier) || _selector.Selected.Count < Needed,
                ShowCount);
            m_BtnStarUp.Clicked.Set(() =>
            {
                DevelopModel model = PlayerContext.Instance.developModel;
                if (CityUtil.GetIntInt(_soldier.StarUpConsume)
                    .TrueForAll(cost => model.CheckCanPay(cost.m_Value, (CURRENCY_TYPE)cost.m_Key)))
                    model.SoldierUpStar(_soldier.m_Uid, _selector.Uids);
            });
        }

        public void ResetSelection() => _selector.Clear();

        public void Show(SoldierDevelopData soldier)
        {
            _soldier = soldier;
            DevelopTexts.ShowStarCost(soldier, m_CostIcon, m_Price);
            _selector.Show(soldier.SameSoldierList);
        }

        private void ShowCount()
        {
            string chosen = Localize(Texts.ChosenOf, _selector.Selected.Count, Needed);
            m_StarUpNeed.Text = chosen;
            m_BtnStarUp.SetLockReason(
                _selector.Selected.Count == Needed ? null : _selector.HasSoldiers ? chosen : Texts.SoldierNoSameKind);
        }
    }
}

namespace VelkGame
{
    public interface ISoldierPanel
    {
        void ResetSelection();
        void Show(SoldierDevelopData soldier);
    }

    /// <summary>A screen that improves a soldier. It closes if the player no longer has the soldier.</summary>
    /// <param name="soldierParam">Name of the screen's parameter for the soldier's ID.</param>
    public abstract class ImproveSoldierTask<TPanel>(string name, string soldierParam) : PanelTask<TPanel>(name)
        where TPanel : Component, ILayout<TPanel>, ISoldierPanel
    {
        protected override void StartUpdateView()
        {
            if (!IsReturning) panel.ResetSelection();
            Refresh();
        }

        public override void Refresh()
        {
            if (PlayerContext.Instance.m_DevelopData.GetSoldier(GetStructParam<int>(soldierParam), out SoldierDevelopData? soldier))
                panel.Show(soldier);
            else Close();
        }
    }

    /// <summary>Levels up a soldier by using up others. The player selects them.</summary>
    [Screen(ComDef.SoldierLvUpUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SoldierLvUpUITask(string name) : ImproveSoldierTask<UI_SoldierLevelUpPanel>(name, "LvUp")
    {
        protected override Node CloseButton => panel.m_Btn_Close;

        protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr) => funcStrEx switch
        {
            "SoldierLvUpItem" when int.TryParse(paramStr, CultureInfo.InvariantCulture, out int index) =>
                panel.m_ItemList.Item(index),
            "BtnLevelUp" => panel.m_BtnLevelUp,
            _ => null,
        };
    }

    /// <summary>
    /// Quick level-up of a soldier: the player selects a level, and the soldiers to use up are selected automatically.
    /// </summary>
    [Screen(ComDef.SoldierFastLvUpUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SoldierFastLvUpUITask(string name) : ImproveSoldierTask<UI_SoldierFastLvUpPanel>(name, "LvUp");

    /// <summary>Adds a star to a soldier by using up others of the same kind.</summary>
    [Screen(ComDef.SoldierStarUpUITask, ResourceBar = ResourceLabShowType.Hero)]
    public sealed class SoldierStarUpUITask(string name) : ImproveSoldierTask<UI_SoldierStarUpChoosePanel>(name, "StarUp")
    {
        protected override Node CloseButton => panel.m_Btn_Close;
    }
}
