using SDL;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>A sound that's being sent to the audio device.</summary>
internal sealed unsafe class WindowPlayback(SDL_AudioDeviceID device, Task<ISoundSource> source, float pitch) : IPlayback
{
    // Long enough for slow frames, and for the low frame rate of a window in the background.
    private const double SecondsAhead = 1, SecondsAtOnce = 0.2;
    // Stopping a sound abruptly causes a click, so fade it out over a few frames.
    private const float GoesPerFrame = 0.2f;

    private SDL_AudioStream* _stream;
    private float[] _samples = [];
    private Task<int>? _reading;
    private bool _read, _stopped;
    private float _left = 1;

    public bool Playing => !_stopped && !Over;

    public float Volume
    {
        get;
        set
        {
            field = value;
            ApplyVolume();
        }
    }

    private bool Over => _read && SDL_GetAudioStreamAvailable(_stream) <= 0;

    /// <summary>Sends the next samples to the device once the file is open. Returns false when the sound has ended.</summary>
    public bool Update()
    {
        if (_stopped) _left -= GoesPerFrame;
        bool goesOn = _stream == null ? !_stopped && !source.IsFaulted : _left > 0 && !Over;
        if (!goesOn)
        {
            End();
            return false;
        }
        if (_stopped) ApplyVolume();
        if (source.IsCompleted && !_read) Feed(source.Result);
        return true;
    }

    public void Dispose() => _stopped = true;

    /// <summary>Stops the sound immediately.</summary>
    public void End()
    {
        _stopped = true;
        if (_stream != null) SDL_DestroyAudioStream(_stream);
        _stream = null;
        if (source.Exception is { } exception) EngineLog.Error("A sound can't be read", exception.InnerException!);
        else Task.WhenAll(source, _reading ?? Task.CompletedTask).ContinueWith(
            _ => source.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
    }

    private void ApplyVolume()
    {
        if (_stream != null) SDL_SetAudioStreamGain(_stream, Volume * _left);
    }

    private void Feed(ISoundSource sound)
    {
        if (_stream == null) Open(sound);
        if (_reading == null)
        {
            if (SDL_GetAudioStreamQueued(_stream) > SecondsAhead * sound.Rate * sound.Channels * sizeof(float)) return;
            // Decoding music would delay the frame, so do it on another thread. The samples of a clip only have to be copied.
            _reading = sound is SoundLoop ? Task.Run(() => sound.Read(_samples)) : Task.FromResult(sound.Read(_samples));
        }
        if (!_reading.IsCompleted) return;

        int count = _reading.Result;
        _reading = null;
        fixed (float* data = _samples) SDL_PutAudioStreamData(_stream, (nint)data, count * sizeof(float));
        _read = count < _samples.Length;
        if (_read) SDL_FlushAudioStream(_stream);
    }

    private void Open(ISoundSource sound)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = sound.Channels, freq = sound.Rate };
        _stream = SDL_CreateAudioStream(&format, null);
        SDL_SetAudioStreamFrequencyRatio(_stream, pitch);
        ApplyVolume();
        SDL_BindAudioStream(device, _stream);
        _samples = new float[(int)(sound.Rate * SecondsAtOnce) * sound.Channels];
    }
}
