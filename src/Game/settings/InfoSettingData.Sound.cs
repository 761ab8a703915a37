namespace VelkGame;

// The switches and volumes for music and sound effects, saved on this computer.
public sealed partial class InfoSettingData
{
    private static KeyValueStore Store => App.Current.Store;

    public bool MusicSwitch
    {
        get => IsOn(PlayerPrefsKey.MusicSwitch);
        set => SaveAndApply(PlayerPrefsKey.MusicSwitch, value);
    }

    public bool SoundSwitch
    {
        get => IsOn(PlayerPrefsKey.SoundSwitch);
        set => SaveAndApply(PlayerPrefsKey.SoundSwitch, value);
    }

    /// <summary>Volume from 0 to 100.</summary>
    public int MusicVolume
    {
        get => Store.GetInt(PlayerPrefsKey.MusicVolume, 100);
        set => SaveAndApply(PlayerPrefsKey.MusicVolume, value);
    }

    /// <summary>Volume from 0 to 100.</summary>
    public int SoundVolume
    {
        get => Store.GetInt(PlayerPrefsKey.SoundVolume, 100);
        set => SaveAndApply(PlayerPrefsKey.SoundVolume, value);
    }

    /// <summary>Applies the saved settings for music and sound effects. Also called at the start of the game.</summary>
    public void ApplySound()
    {
        SoundManager.Instance.m_BgSoundVolume = MusicSwitch ? MusicVolume / 100f : 0;
        SoundManager.Instance.m_ClipSoundVolume = SoundSwitch ? SoundVolume / 100f : 0;
    }

    private static bool IsOn(string key) => Store.GetString(key, "true") == "true";

    private void SaveAndApply(string key, bool value)
    {
        Store.SetString(key, value ? "true" : "false");
        ApplySound();
    }

    private void SaveAndApply(string key, int value)
    {
        Store.SetInt(key, value);
        ApplySound();
    }
}
