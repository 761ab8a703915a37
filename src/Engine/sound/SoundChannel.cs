namespace VelkGame.Engine;

/// <summary>Plays one sound at a time; a new one replaces the old. Fades take so many seconds.</summary>
public sealed class SoundChannel : IDisposable
{
    private readonly SoundPlayer _player;
    private readonly bool _music, _loops;
    private IPlayback? _playback;
    private float _level, _fadePerSecond, _ownVolume;

    internal SoundChannel(SoundPlayer player, bool music, bool loops)
    {
        _player = player;
        _music = music;
        _loops = loops;
    }

    /// <summary>The key of the sound that plays or fades in; "" when there is none.</summary>
    public string Playing { get; private set; } = "";

    public void Play(string key, float fade = 0)
    {
        Stop();
        if (key == "") return;
        Playing = key;
        _playback = _player.Start(key, 0, _loops);
        _ownVolume = _player.OwnVolume(key);
        _level = fade > 0 ? 0 : 1;
        _fadePerSecond = fade > 0 ? 1 / fade : 0;
        Update(0);
    }

    public void Stop(float fade = 0)
    {
        Playing = "";
        if (fade > 0)
        {
            _fadePerSecond = -1 / fade;
            return;
        }
        _playback?.Dispose();
        _playback = null;
    }

    public void Dispose()
    {
        Stop();
        _player.Remove(this);
    }

    internal void Update(float seconds)
    {
        _level = Math.Clamp(_level + _fadePerSecond * seconds, 0, 1);
        bool ended = _fadePerSecond < 0 && _level == 0 || _playback is { Playing: false };
        if (ended) Stop();
        else if (_playback != null) _playback.Volume = _ownVolume * _level * _player.Loudness(_music);
    }
}
