namespace VelkGame;

/// <summary>Plays the game's sound effects, voices, music and ambient sounds.</summary>
public sealed class SoundManager : Singleton<SoundManager>
{
    private const string CityMusic = "mu-ui_castle", MapMusic = "mu-map";
    private const float FadeSeconds = 1;

    private readonly SoundPlayer _player = App.Current.Sound;
    private readonly Scope _channels = new();
    private readonly SoundChannel _voice, _voiceBackground, _ambience, _city, _fight;

    public SoundManager()
    {
        _voice = _channels.Own(_player.AddChannel());
        _voiceBackground = _channels.Own(_player.AddChannel());
        _ambience = _channels.Own(_player.AddChannel(loops: true));
        _city = _channels.Own(_player.AddChannel(music: true, loops: true));
        _fight = _channels.Own(_player.AddChannel(music: true, loops: true));
    }

    /// <summary>Volume of everything except music, from 0 to 1.</summary>
    public float m_ClipSoundVolume
    {
        get => _player.EffectVolume;
        set => _player.EffectVolume = value;
    }

    public float m_BgSoundVolume
    {
        get => _player.MusicVolume;
        set => _player.MusicVolume = value;
    }

    /// <summary>Plays a sound effect, unless it's turned off in the sound table.</summary>
    public void Play2DSound(string key)
    {
        // Despite its name, SoundOff is 0 if the sound is turned off.
        if (GetSoundConfig(key) is { SoundOff: not 0 } row) _player.Play(row.Resource);
    }

    /// <summary>Plays a voice.</summary>
    /// <param name="sound">Name of the voice. It can be followed by a background sound, as in "voice;background".</param>
    public void PlayVO(string sound)
    {
        string[] names = sound.Split(';');
        bool isNone = sound is "" or "0";
        if (isNone || names.Length > 2) return;

        _voice.Play(names[0]);
        if (names.Length == 2) _voiceBackground.Play(names[1]);
    }

    public void StopVOSound()
    {
        _voice.Stop();
        _voiceBackground.Stop();
    }

    public void PlayAmbienceSound(string name) => _ambience.Play(name);

    public void StopAmbienceBgSound() => _ambience.Stop();

    /// <summary>Plays the city music or the map music, depending on where the player is.</summary>
    public void PlayCityBgSound()
    {
        string music = GameSceneMgr.CurState is GameSceneState.GoMain or GameSceneState.AtMain ? CityMusic : MapMusic;
        if (_city.Playing != music) _city.Play(music, FadeSeconds);
    }

    public void StopCityBgSound() => _city.Stop(FadeSeconds);

    public void PlayFightBgSound(string key)
    {
        if (GetSoundConfig(key) is { } row) _fight.Play(row.Resource, FadeSeconds);
    }

    public void StopFightBgSound() => _fight.Stop(FadeSeconds);

    public override void Destroy()
    {
        _channels.Dispose();
        base.Destroy();
    }

    private static SoundListConfig? GetSoundConfig(string key) => ConfigDataMgr.Instance.SoundListConfigs.Value?[key];
}
