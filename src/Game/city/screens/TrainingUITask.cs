using UIPrefab;

namespace VelkGame;

/// <summary>
/// The training screen for heroes and soldiers. Shows the units that a camp can train, the current training, and how many units
/// can be collected.
/// </summary>
[Screen(ComDef.TrainingUITask, ResourceBar = ResourceLabShowType.City)]
public sealed class TrainingUITask(string name) : CityScreen<UI_Canvas_Training>(name)
{
    /// <summary>
    /// Maximum number of consecutive locked units in the list. If there are more, the list also shows the camp's last unit, as a
    /// preview.
    /// </summary>
    private const int ShownLockedUnits = 2;

    private readonly List<TrainData?> _rows = [];
    private TrainingCampData? _camp;
    private TrainData? _dialogUnit;

    private EMBuildingType CampType => _camp!.m_BuildingType;

    /// <summary>Index of the row to scroll to: the unit that's being trained, or else the best unlocked one.</summary>
    private int FocusedRow
    {
        get
        {
            int current = _rows.FindIndex(unit => unit != null && unit == _camp!.m_CurrTrainingData);
            if (current >= 0) return current;
            return _rows.FindLastIndex(unit => unit != null && unit.m_UnlockLevel <= _camp!.m_Level);
        }
    }

    /// <summary>Enables or disables scrolling, for the tutorial.</summary>
    public void EnableViewScroll(bool isOn) => panel.m_TrainingItemContent.TouchScrolls = isOn;

    protected override void OnGameObjectCreate()
    {
        panel.m_btnTrainingBack.Clicked.Set(Close);
        panel.m_btnTrainConfirmClose.Clicked.Set(CloseDialogs);
        panel.m_btnLackResourcesClose.Clicked.Set(CloseDialogs);
        SetUpRequestButton(panel.m_btnCollect, () => Model.OnClickCollectTrain(CampType));
        SetUpRequestButton(panel.m_btnTrainConfirm, () =>
        {
            Model.OnClickStartTrain(CampType, _dialogUnit!.m_Config.TrainingItem);
            CloseDialogs();
        });

        // A row without a unit is a dividing line.
        panel.m_TrainingItemContent.ItemProvider = index => _rows[index] == null ? UI_TrainingLine.URL : "";
        panel.m_TrainingItemContent.ItemRenderer = (index, row) =>
        {
            if (_rows[index] is { } unit)
                SetUpRow((UI_TrainingItem)row, unit);
        };
        base.OnGameObjectCreate();
    }

    protected override void StartUpdateView()
    {
        EMBuildingType type = GetStructParam("Open", _camp?.m_BuildingType ?? default);
        _camp = City.GetBuildingByType(type) as TrainingCampData;
        CloseDialogs();
        Refresh();
        panel.m_TrainingItemContent.ScrollToTop();
        panel.m_TrainingItemContent.ScrollTo(FocusedRow, animated: true);
    }

    public override void Refresh()
    {
        if (_camp == null)
        {
            Close();
            return;
        }

        panel.m_txtTrainTitle.Text = _camp.m_BuildingName;
        panel.m_CollectBG.Visible = _camp.m_FinishedTrainCount > 0;
        panel.m_txtCollectCount.Text = $"[color=#7CCD7CFF]{_camp.m_FinishedTrainCount}[/color]/{_camp.m_TotalTrainCount}";
        ShowUnits(_camp);

        if (_dialogUnit == null) return;
        if (panel.m_panelTrainConfirm.Visible)
            ShowConfirmation(_dialogUnit);
        else
            ShowMissingCosts(_dialogUnit);
    }

    /// <summary>
    /// Finds a control for the tutorial. "IdxItem" stands for the row to which the list scrolls. "IdxItemByName" stands for a
    /// part of any row: "2;Train" is the "Train" button in the row with index 2.
    /// </summary>
    protected override Node? GetUIByFuncEx(string funcStrEx, string paramStr)
    {
        if (funcStrEx == "IdxItem") return panel.m_TrainingItemContent.Item(FocusedRow);

        bool isPartOfRow = funcStrEx == "IdxItemByName";
        if (isPartOfRow && paramStr.Split(';') is [var index, var part] && int.TryParse(index, out int row))
            return panel.m_TrainingItemContent.Item(row)?.FindDeep(part);
        return null;
    }

    private void ShowUnits(TrainingCampData camp)
    {
        List<TrainData> unlocked = [.. camp.m_TrainDataDic.Values.Where(unit => unit.m_UnlockLevel <= camp.m_Level)];
        List<TrainData> locked = [.. camp.m_TrainDataDic.Values.Where(unit => unit.m_UnlockLevel > camp.m_Level)];

        _rows.Clear();
        _rows.AddRange(unlocked);
        _rows.AddRange(locked.Take(ShownLockedUnits));
        // The best unit follows as a preview, below a dividing line. An empty row stands for that line.
        if (locked.Count > ShownLockedUnits)
            _rows.AddRange([null, locked[^1]]);
        panel.m_TrainingItemContent.ItemCount = _rows.Count;
    }

    private void SetUpRow(UI_TrainingItem row, TrainData unit)
    {
        row.Show(unit, _camp!);
        row.m_Train.Clicked.Set(() => ShowConfirmation(unit));
        row.m_Finish.Clicked.Set(() => Model.OnClickCollectTrain(CampType));
        row.m_SpeedUp.Clicked.Set(() => Model.OnClickSpeedUpTrainByDiamond(CampType));
        row.m_SpeedUp.IgnoresHastyClicks = true;
        row.m_ItemSpeedUp.Clicked.Set(() => Model.OnClickSpeedupByItem(_camp!, _camp!.Work!.Kind));
        SetUpCountButtons(row, unit);
    }

    /// <summary>
    /// Sets up the buttons that add and remove units. Holding a button repeats its action as long as possible, but never opens a
    /// message.
    /// </summary>
    private void SetUpCountButtons(UI_TrainingItem row, TrainData unit)
    {
        int id = unit.m_Config.TrainingItem;
        row.m_Minus.Clicked.Set(() => Model.OnClickMinusTrain(CampType, id));
        row.m_Minus.Held.Set(() =>
        {
            if (_camp!.m_RestTrainCount > 1)
                Model.OnClickMinusTrain(CampType, id);
        });

        row.m_Add.Clicked.Set(() =>
        {
            if (unit.CanTrainNum == 0)
                ShowMissingCosts(unit);
            // Send the request in any case. If the server refuses it, the player sees the reason.
            Model.OnClickAddTrain(CampType, id);
        });
        row.m_Add.Held.Set(() =>
        {
            if (unit.CanTrainNum > 0)
                Model.OnClickAddTrain(CampType, id);
        });
    }

    /// <summary>Asks the player to confirm the training, and shows the cost of a single unit.</summary>
    private void ShowConfirmation(TrainData unit)
    {
        _dialogUnit = unit;
        panel.m_panelTrainConfirm.Visible = true;
        panel.m_txtTrainName.Text = unit.m_Name;
        panel.m_txtDesc.Text = unit.m_Desc;
        panel.m_imgIcon.Icon = unit.m_Config.Icon;
        panel.m_imgIconOutline.Icon = "train_frame" + unit.m_Config.Element;
        panel.m_txtTime.Text = $"{Localize(Texts.Time)}: [color=#EDD897FF]{Duration.Full(unit.m_Time)}[/color]";

        bool canAfford = unit.AllNeedEnough;
        panel.m_btnTrainConfirm.Title = _camp!.TrainButtonText;
        panel.m_btnTrainConfirm.SetLockReason(canAfford ? null : () => OpenMissingItem(unit));
        panel.m_ConfirmLock.Visible = !canAfford;
        ShowItemCosts(unit, panel.m_TrainConfirmItemGroup, panel.m_TrainConfirmNoMaterial);
        ShowCurrencyCosts(unit, panel.m_TrainConfirmResourcesGroup, amount => CityUtil.GetFixedResourcesNum(amount));
    }

    /// <summary>Shows what the player lacks to train another unit.</summary>
    private void ShowMissingCosts(TrainData unit)
    {
        _dialogUnit = unit;
        panel.m_panelLackResources.Visible = true;
        panel.m_btnLackResourcesConfirm.Clicked.Set(() => OpenMissingItem(unit));
        ShowItemCosts(unit, panel.m_LackResourcesItemGroup, panel.m_LackResourcesNoMaterial);
        ShowCurrencyCosts(unit, panel.m_LackResourcesResourcesGroup, amount => $"{amount}");
    }

    /// <summary>Shows where to get the first thing that the player lacks to train another unit.</summary>
    private void OpenMissingItem(TrainData unit)
    {
        CloseDialogs();
        foreach (IntIntInt cost in unit.m_TrainNeeds.Values)
        {
            (int itemId, int owned, int required) = (cost.m_Key1, cost.m_Key2, cost.m_Value);
            if (owned >= required) continue;

            Model.OpenGetItem(ConfigDataMgr.Instance.GetItemConfigByID(itemId)!);
            return;
        }
    }

    private void CloseDialogs()
    {
        _dialogUnit = null;
        panel.m_panelTrainConfirm.Visible = false;
        panel.m_panelLackResources.Visible = false;
    }

    /// <summary>Shows the items that a unit costs, or a message if there are none.</summary>
    private static void ShowItemCosts(TrainData unit, List list, Node noItems)
    {
        List<(ItemListConfig Item, int Owned, int Required)> costs = GetCosts(unit, isCurrency: false);
        noItems.Visible = costs.Count == 0;
        list.SetRowRenderer<UI_PanelPropItem>((index, cell) =>
        {
            (ItemListConfig item, int owned, int required) = costs[index];
            var view = new PanelPropItem(cell);
            view.InitItem(item, clickAction: null);
            view.SetNeedHas(owned, required);
            view.HideFunction();
        });
        list.ItemCount = costs.Count;
    }

    /// <summary>Shows the food, ore and other currencies that a unit costs.</summary>
    private static void ShowCurrencyCosts(TrainData unit, List list, Func<int, string> format)
    {
        List<(ItemListConfig Item, int Owned, int Required)> costs = GetCosts(unit, isCurrency: true);
        list.SetRowRenderer<UI_TrainResNeedItem>((index, row) =>
        {
            (ItemListConfig currency, int owned, int required) = costs[index];
            string color = owned < required ? "#FF3030FF" : "#7CCD7CFF";
            row.m_Icon.Icon = currency.Icon;
            row.m_Text.Text = $"[color={color}]{format(owned)}[/color]/{format(required)}";
        });
        list.ItemCount = costs.Count;
    }

    /// <summary>Returns either the currencies or the items that a unit costs.</summary>
    private static List<(ItemListConfig Item, int Owned, int Required)> GetCosts(TrainData unit, bool isCurrency)
    {
        List<(ItemListConfig Item, int Owned, int Required)> costs = [];
        foreach (IntIntInt cost in unit.m_TrainNeeds.Values)
        {
            (int itemId, int owned, int required) = (cost.m_Key1, cost.m_Key2, cost.m_Value);
            ItemListConfig? item = ConfigDataMgr.Instance.GetItemConfigByID(itemId);
            if (item == null) continue;

            bool isItemCurrency = item.Type == (int)ItemBase.ItemType.Coin;
            if (isItemCurrency == isCurrency)
                costs.Add((item, owned, required));
        }
        return costs;
    }
}
