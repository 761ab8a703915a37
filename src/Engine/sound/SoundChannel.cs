namespace VelkGame.Engine;

/// <summary>
/// Plays one sound at a time. A new sound replaces the previous one, either immediately or with a crossfade.
/// </summary>
public sealed class SoundChannel : IDisposable
{
    private sealed class Voice(IPlayback? playback, float soundVolume)
    {
        public IPlayback? Playback => playback;
        public float SoundVolume => soundVolume;

        /// <summary>Volume factor for fading in and out, from 0 to 1.</summary>
        public float FadeLevel = 1;

        /// <summary>Change of <see cref="FadeLevel"/> per second; negative while fading out.</summary>
        public float FadePerSecond;

        public bool Ended => (FadePerSecond < 0 && FadeLevel == 0) || playback is { Playing: false };
    }

    private readonly SoundPlayer _player;
    private readonly bool _music, _loops;
    // The last voice plays the current sound. All earlier ones are fading out.
    private readonly List<Voice> _voices = [];

    internal SoundChannel(SoundPlayer player, bool music, bool loops)
    {
        _player = player;
        _music = music;
        _loops = loops;
    }

    /// <summary>Key of the current sound; empty if there's none.</summary>
    public string Playing { get; private set; } = "";

    /// <param name="fade">Duration of the crossfade from the previous sound, in seconds; 0 to switch immediately.</param>
    public void Play(string key, float fade = 0)
    {
        Stop(fade);
        if (key == "") return;

        Playing = key;
        // The sound starts silently. Update sets its actual volume.
        IPlayback? playback = _player.StartSound(key, volume: 0, _loops);
        var voice = new Voice(playback, _player.GetSoundVolume(key));
        if (fade > 0)
        {
            voice.FadeLevel = 0;
            voice.FadePerSecond = 1 / fade;
        }
        _voices.Add(voice);
        Update(seconds: 0);
    }

    public void Stop(float fade = 0)
    {
        Playing = "";
        foreach (Voice voice in _voices)
        {
            if (fade > 0) voice.FadePerSecond = -1 / fade;
            else voice.Playback?.Dispose();
        }
        // Voices that fade out are removed once they're silent.
        if (fade <= 0) _voices.Clear();
    }

    public void Dispose()
    {
        Stop();
        _player.RemoveChannel(this);
    }

    /// <summary>Continues to fade sounds in and out, and removes those that are over.</summary>
    internal void Update(float seconds)
    {
        for (int i = _voices.Count - 1; i >= 0; i--)
        {
            Voice voice = _voices[i];
            voice.FadeLevel = Math.Clamp(voice.FadeLevel + voice.FadePerSecond * seconds, 0, 1);
            if (voice.Ended)
            {
                voice.Playback?.Dispose();
                // A voice that's fading out has already been replaced or stopped, so it doesn't affect the current sound.
                bool isFadingOut = voice.FadePerSecond < 0;
                if (!isFadingOut) Playing = "";
                _voices.RemoveAt(i);
            }
            else if (voice.Playback != null)
            {
                voice.Playback.Volume = voice.SoundVolume * voice.FadeLevel * _player.GetVolumeSetting(_music);
            }
        }
    }
}
