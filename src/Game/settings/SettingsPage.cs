using Common;

namespace Set;

public partial class UI_Setting
{
    private static InfoSettingData Settings => PlayerContext.Instance.InfoSettingData;

    public void Init()
    {
        m_Net.Text = Texts.GameInformation;
        m_Right.Text = Localize(Texts.GameResources, GateKeeper.GameVersion);
        m_Number.Text = Localize(Texts.AppVersion, GateKeeper.AppVersion);
        m_PushList.SetRowRenderer<UI_PushItem>((index, row) => row.UpdateCell(Settings.PushList[index]));
        m_PushList.ItemCount = Settings.PushList.Count;
        if (m_PushList.ItemCount == 0) HideTabs();
        m_Btn_ContactUs.Clicked.Set(KernelEvent.ShowZendeskTicket);
        m_BasicSetting.Init();
    }

    // The tabs are only needed if there are push notifications.
    private void HideTabs()
    {
        m_Btn_BasicSetting.Visible = m_Btn_PushSetting.Visible = false;
        m_BasicSetting.Y = m_Btn_BasicSetting.Y;
    }
}

public partial class UI_BasicSetting
{
    private static InfoSettingData Settings => PlayerContext.Instance.InfoSettingData;
    private static bool IsLow => QualityUtil.QualityLevel == QualityLevel.Low;

    public void Init()
    {
        Connect(m_Volume.m_MusicVo.m_SliderNum, m_Volume.m_MusicVo.m_SlideBg, Settings.MusicVolume, Settings.MusicSwitch,
            volume => Settings.MusicVolume = volume, on => Settings.MusicSwitch = on);
        Connect(m_Volume.m_SoundVo.m_SliderNum, m_Volume.m_SoundVo.m_SlideBg, Settings.SoundVolume, Settings.SoundSwitch,
            volume => Settings.SoundVolume = volume, on => Settings.SoundSwitch = on);
        m_GameEffect.m_LowEff.Clicked.Set(() => OnClickGameEffect(QualityLevel.Low));
        m_GameEffect.m_HighEff.Clicked.Set(() => OnClickGameEffect(QualityLevel.High));
        RefreshQuality();
        m_FightType.m_Select.Clicked.Set(() => UIManager.Instance.Open(ComDef.FightModify, push: false));
    }

    private static void Connect(Slider slider, UI_SlideBg onOff, int volume, bool isOn, Action<int> setVolume, Action<bool> setOn)
    {
        slider.Max = 100;
        slider.Value = volume;
        Show(isOn && volume > 0);
        // Moving the slider turns the sound on. At volume 0, it only looks like it's off: the saved switch doesn't change.
        slider.Changed.Add(() =>
        {
            setVolume((int)slider.Value);
            Show(slider.Value >= 1);
            if (slider.Value >= 1) setOn(true);
        });
        onOff.Clicked.Set(() =>
        {
            bool isOn = onOff.m_c1.SelectedPage == "off";
            Show(isOn);
            setOn(isOn);
        });

        void Show(bool isOn) => onOff.m_c1.SelectedPage = isOn ? "on" : "off";
    }

    private void OnClickGameEffect(QualityLevel level)
    {
        // The player can only select low or high, so medium counts as high.
        if (IsLow == (level == QualityLevel.Low)) return;
        QualityUtil.SetQualityLevel(level);
        RefreshQuality();
        string name = Localize(level == QualityLevel.Low ? Texts.Low : Texts.High);
        TipsUtil.OpenTips(Localize(Texts.GraphicsQuality, name));
    }

    private void RefreshQuality()
    {
        m_GameEffect.m_LowEff.m_c1.SelectedPage = IsLow ? "chosen" : "free";
        m_GameEffect.m_HighEff.m_c1.SelectedPage = IsLow ? "free" : "chosen";
    }
}

public partial class UI_PushItem
{
    public void UpdateCell(PushData data)
    {
        m_Develop.Text = data.Cfg.Name;
        m_Title.Text = data.Cfg.Describe;
        m_SlideBg.m_c1.SelectedPage = data.Switch ? "on" : "off";
        m_SlideBg.Clicked.Set(() => m_SlideBg.m_c1.SelectedPage = (data.Switch = !data.Switch) ? "on" : "off");
    }
}
