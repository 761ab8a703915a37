/*
 * Checks that the settings for fights, graphics and sound change the running game and are saved.
 * Each test operates the controls and then reads the effect from PlayerContext, SoundManager or
 * the host's frame rate. Restarts are imitated within the same process: a test overwrites the live
 * value or creates a new object and then runs the loading code, so that only saved data can lead
 * to the expected result.
 */
using Set;
using VelkGame.UI;

namespace VelkGame.Tests;

/// <summary>Tests the settings for fights, graphics and sound.</summary>
[Collection("Game")]
public sealed class SettingsTests : IDisposable
{
    private readonly MainScreenGame _game = new();
    private readonly UI_Set _screen;

    public SettingsTests()
    {
        UIManager.Instance.Open(ComDef.PlayerSettingUI, push: false);
        _screen = Panel<UI_Set>(ComDef.PlayerSettingUI);
    }

    private static SoundManager Sound => SoundManager.Instance;

    private UI_BasicSetting Settings => _screen.m_Setting.m_BasicSetting;
    private int FrameRate => _game.App.App.Host.TargetFrameRate;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Selected_fight_mode_is_saved()
    {
        UI_FightModify dialog = OpenFightModes();
        dialog.m_Choose.m_Handle1.Click();
        dialog.m_Sure.Click();
        Assert.Equal(EmOperation.Click, PlayerContext.UserBase.fightOperation);
        // A new UserBase knows nothing of the dialog, so it can only have the mode from the saved
        // settings.
        Assert.Equal(EmOperation.Click, new UserBase().fightOperation);

        dialog = OpenFightModes();
        dialog.m_Choose.m_Handle2.Click();
        dialog.m_Sure.Click();
        Assert.Equal(EmOperation.Slide, PlayerContext.UserBase.fightOperation);
    }

    [Fact]
    public void Closing_the_fight_modes_without_confirming_keeps_the_current_mode()
    {
        UI_FightModify dialog = OpenFightModes();
        // Slide is the mode of a new game. The test therefore selects the other handle, so that an
        // unconfirmed change would be noticed.
        Assert.Equal(EmOperation.Slide, dialog.m_Choose.Selected);
        dialog.m_Choose.m_Handle1.Click();
        dialog.m_Btn_Close.Click();

        dialog = OpenFightModes();
        Assert.Equal(EmOperation.Slide, dialog.m_Choose.Selected);
        Assert.Equal(EmOperation.Slide, PlayerContext.UserBase.fightOperation);
    }

    [Fact]
    public void Low_graphics_quality_halves_the_frame_rate_even_after_a_restart()
    {
        Settings.m_GameEffect.m_LowEff.Click();
        Assert.Equal(30, FrameRate);

        // Overwrites the live value, so that the 30 below can only come from the saved quality.
        _game.App.App.Host.TargetFrameRate = 60;
        QualityUtil.ApplySavedQuality();
        Assert.Equal(30, FrameRate);

        Settings.m_GameEffect.m_HighEff.Click();
        Assert.Equal(60, FrameRate);
    }

    [Fact]
    public void Music_and_sound_effects_can_be_turned_off_separately()
    {
        Settings.m_Volume.m_MusicVo.m_SlideBg.Click();
        Assert.Equal(0, Sound.m_BgSoundVolume);
        Assert.Equal(1, Sound.m_ClipSoundVolume);

        Settings.m_Volume.m_SoundVo.m_SlideBg.Click();
        Assert.Equal(0, Sound.m_ClipSoundVolume);

        Settings.m_Volume.m_MusicVo.m_SlideBg.Click();
        // Switching the music on again brings back the full volume of 1, and the sound effects
        // must stay at 0.
        Assert.Equal(1, Sound.m_BgSoundVolume);
        Assert.Equal(0, Sound.m_ClipSoundVolume);
    }

    [Fact]
    public void Moving_the_volume_slider_turns_the_sound_on()
    {
        Settings.m_Volume.m_MusicVo.m_SlideBg.Click();
        Settings.m_Volume.m_SoundVo.m_SlideBg.Click();
        // The clicks above go straight to the controls, but a tap needs the slider to be laid out
        // on the visible page.
        ShowSettings();

        _game.Tap(Settings.m_Volume.m_SoundVo.m_SliderNum);
        // The tap hits the middle of the slider. Rounding allows for small deviations: 0.46 and
        // 0.54 both count as 0.5.
        Assert.Equal(0.5, Math.Round(Sound.m_ClipSoundVolume, 1));
        Assert.Equal(0, Sound.m_BgSoundVolume);
    }

    [Fact]
    public void Settings_show_saved_switches_and_volumes_after_a_restart()
    {
        // Turn off the music with its switch, and the sound effects by dragging their slider to 0.
        ShowSettings();
        Settings.m_Volume.m_MusicVo.m_SlideBg.Click();
        SkiaSharp.SKRect slider = Settings.m_Volume.m_SoundVo.m_SliderNum.GlobalRect;
        // The drag ends 10 units beyond the slider's left edge, so the value must stop at 0.
        _game.App.Drag(slider.MidX, slider.MidY, slider.Left - 10, slider.MidY).Step(0.5);
        Assert.Equal(0, Sound.m_ClipSoundVolume);

        // Sets the live volume back to 1, so that ApplySound has to restore the 0 from the saved
        // settings.
        Sound.m_BgSoundVolume = 1;
        new InfoSettingData().ApplySound();
        Assert.Equal(0, Sound.m_BgSoundVolume);

        var restarted = UI_BasicSetting.CreateInstance();
        restarted.Init();
        UI_Volume volume = restarted.m_Volume;
        // The switch mutes the music but leaves its slider at 100, whereas dragging moves the
        // slider itself to 0. Both ways must show the switch as "off".
        Assert.Equal(100, volume.m_MusicVo.m_SliderNum.Value);
        Assert.Equal("off", volume.m_MusicVo.m_SlideBg.m_c1.SelectedPage);
        Assert.Equal(0, volume.m_SoundVo.m_SliderNum.Value);
        Assert.Equal("off", volume.m_SoundVo.m_SlideBg.m_c1.SelectedPage);
    }

    private UI_FightModify OpenFightModes()
    {
        Settings.m_FightType.m_Select.Click();
        return Panel<UI_FightModify>(ComDef.FightModify);
    }

    /// <summary>
    /// Selects the page with the settings and gives it a second to be laid out. Taps and drags
    /// depend on the resulting positions.
    /// </summary>
    private void ShowSettings()
    {
        _screen.m_c1.SelectedIndex = 1;
        _game.App.Step(1);
    }
}
