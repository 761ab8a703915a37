using UIPrefab;

namespace VelkGame;

/// <summary>Shows the skald's stage and the possible rewards. Players who listen to the whole song get one of them.</summary>
[Screen(ComDef.AdvBuildingUITask)]
public sealed class AdvBuildingUITask(string name) : CityScreen<UI_Canvas_AdvBuilding>(name)
{
    private const double SongSeconds = 5;

    protected override void OnGameObjectCreate()
    {
        panel.m_btnClose.Clicked.Set(Close);
        panel.m_btnWatchAdv.Clicked.Set(Model.OnWatchAdv);
        base.OnGameObjectCreate();
    }

    protected override void OnOpened()
    {
        base.OnOpened();
        panel.m_Anim.Visible = false;
        panel.m_btnWatchAdv.SetLockReason(null);
    }

    protected override void StartUpdateView()
    {
        Refresh();
        if (GetStructParam<bool>("Watch"))
            StartSong();
    }

    public override void Refresh()
    {
        List<int> ids = City.m_AdvBuildingData?.m_RewardList ?? [];
        ItemListConfig[] rewards = [.. ids.Select(ConfigDataMgr.Instance.GetItemConfigByID).OfType<ItemListConfig>()];
        panel.m_propItemContent.SetRowRenderer<UI_PanelPropItem>((index, cell) =>
        {
            var item = new PanelPropItem(cell);
            item.InitItem(rewards[index], clickAction: null);
            item.HideTotalCount();
            item.HideFunction();
        });
        panel.m_propItemContent.ItemCount = rewards.Length;
    }

    /// <summary>Starts the song. Players who leave before the end get no reward.</summary>
    private void StartSong()
    {
        bool isAlreadyPlaying = panel.m_Anim.Visible;
        if (isAlreadyPlaying) return;

        panel.m_Anim.Visible = true;
        panel.m_btnWatchAdv.SetLockReason(Texts.CityListening);
        panel.m_SongBar.Value = 0;
        Tween.Run(SongSeconds, progress => panel.m_SongBar.Value = progress).Ease(Ease.Linear).OwnedBy(Scope);
        // If the screen closes before the end, its scope cancels this action.
        App.Current.After(SongSeconds, () =>
        {
            Model.OnWatchAdvFinish();
            Close();
        }, Scope);
    }
}
