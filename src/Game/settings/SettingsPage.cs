/*
 * Runs the settings page: version texts, volume, graphics quality and push notification switches.
 * UI_Setting.Init fills the page and then calls UI_BasicSetting.Init, which connects the controls
 * to the saved settings. The controls write each change straight back, through callbacks for
 * volume, QualityUtil for graphics and the PushData object for notifications, so there's no
 * separate save step. Volumes are read only in Init, so a change made elsewhere doesn't move the
 * sliders until Init runs again.
 */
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
        if (Settings.PushList.Count == 0) HideTabs();
        m_Btn_ContactUs.Clicked.Set(KernelEvent.ShowZendeskTicket);
        m_BasicSetting.Init();
    }

    // The tabs are only needed if there are push notifications.
    private void HideTabs()
    {
        m_Btn_BasicSetting.Visible = m_Btn_PushSetting.Visible = false;
        // Moves the basic settings to the hidden tab button's position, so that no gap is left.
        m_BasicSetting.Y = m_Btn_BasicSetting.Y;
    }
}

public partial class UI_BasicSetting
{
    private static InfoSettingData Settings => PlayerContext.Instance.InfoSettingData;
    /// <summary>
    /// Reads the saved level on each access, so it changes as soon as SetQualityLevel has run.
    /// </summary>
    private static bool IsLow => QualityUtil.QualityLevel == QualityLevel.Low;

    public void Init()
    {
        ConnectVolumeControls(
            slider: m_Volume.m_MusicVo.m_SliderNum,
            button: m_Volume.m_MusicVo.m_SlideBg,
            volume: Settings.MusicVolume,
            isOn: Settings.MusicSwitch,
            saveVolume: volume => Settings.MusicVolume = volume,
            saveSwitch: isOn => Settings.MusicSwitch = isOn);
        ConnectVolumeControls(
            slider: m_Volume.m_SoundVo.m_SliderNum,
            button: m_Volume.m_SoundVo.m_SlideBg,
            volume: Settings.SoundVolume,
            isOn: Settings.SoundSwitch,
            saveVolume: volume => Settings.SoundVolume = volume,
            saveSwitch: isOn => Settings.SoundSwitch = isOn);

        m_GameEffect.m_LowEff.Clicked.Set(() => OnClickGameEffect(QualityLevel.Low));
        m_GameEffect.m_HighEff.Clicked.Set(() => OnClickGameEffect(QualityLevel.High));
        RefreshQuality();
        m_FightType.m_Select.Clicked.Set(() => UIManager.Instance.Open(ComDef.FightModify, push: false));
    }

    /// <summary>Connects the controls for a volume: a slider, and a button next to it that turns the sound on and off.</summary>
    private static void ConnectVolumeControls(
        Slider slider, UI_SlideBg button, int volume, bool isOn, Action<int> saveVolume, Action<bool> saveSwitch)
    {
        slider.Max = 100;
        slider.Value = volume;
        // The button shows "on" only if the switch is on and the volume is above 0. With the
        // switch on and volume 0, it starts as "off".
        ShowSwitch(isOn && volume > 0);

        slider.Changed.Add(() =>
        {
            saveVolume((int)slider.Value);
            // Uses the same limit as the cast above, which drops fractions: 0.9 is saved as 0 and
            // shows "off", while 1.2 is saved as 1 and shows "on".
            bool isAudible = slider.Value >= 1;
            ShowSwitch(isAudible);
            // Moving the slider turns the sound on. At volume 0, the button shows "off", but the saved switch doesn't change.
            if (isAudible) saveSwitch(true);
        });
        button.Clicked.Set(() =>
        {
            // The displayed page decides, not the saved switch. After the slider has been moved to
            // 0 the page is "off", so a click turns the switch on, and the volume stays 0.
            bool turnsOn = button.m_c1.SelectedPage == "off";
            ShowSwitch(turnsOn);
            saveSwitch(turnsOn);
        });

        void ShowSwitch(bool on) => button.m_c1.SelectedPage = on ? "on" : "off";
    }

    private void OnClickGameEffect(QualityLevel level)
    {
        // The player can only select low or high, so medium counts as high.
        bool isLow = level == QualityLevel.Low;
        // Does nothing if the choice is already shown. With medium saved, clicking high returns
        // here and medium stays saved.
        if (IsLow == isLow) return;

        QualityUtil.SetQualityLevel(level);
        // Has to follow the save, because it reads the stored level to mark the chosen button.
        RefreshQuality();
        string name = Localize(isLow ? Texts.Low : Texts.High);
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
        ShowSwitch();
        m_SlideBg.Clicked.Set(() =>
        {
            data.Switch = !data.Switch;
            ShowSwitch();
        });

        void ShowSwitch() => m_SlideBg.m_c1.SelectedPage = data.Switch ? "on" : "off";
    }
}
