using SDL;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>One sound on its way to the audio device.</summary>
internal sealed unsafe class WindowPlayback(SDL_AudioDeviceID device, Task<ISoundSource> source) : IPlayback
{
    // Enough to bridge a slow frame and the low frame rate of a window in the background.
    private const double SecondsAhead = 1, SecondsAtOnce = 0.2;

    private SDL_AudioStream* _stream;
    private float[] _samples = [];
    private bool _read, _ended;

    public bool Playing => !_ended && (!_read || SDL_GetAudioStreamAvailable(_stream) > 0);

    public float Volume
    {
        get;
        set
        {
            field = value;
            if (_stream != null) SDL_SetAudioStreamGain(_stream, value);
        }
    }

    /// <summary>Gives the device what it needs next, once the file is open.</summary>
    public void Feed()
    {
        if (_ended || _read || !source.IsCompleted) return;
        if (source.Exception is { } exception)
        {
            EngineLog.Error("A sound can't be read", exception.InnerException!);
            Dispose();
            return;
        }
        ISoundSource sound = source.Result;
        if (_stream == null) Open(sound);
        if (SDL_GetAudioStreamQueued(_stream) > SecondsAhead * sound.Rate * sound.Channels * sizeof(float)) return;

        int count = sound.Read(_samples);
        fixed (float* data = _samples) SDL_PutAudioStreamData(_stream, (nint)data, count * sizeof(float));
        _read = count < _samples.Length;
        if (_read) SDL_FlushAudioStream(_stream);
    }

    public void Dispose()
    {
        if (_ended) return;
        _ended = true;
        if (_stream != null) SDL_DestroyAudioStream(_stream);
        source.ContinueWith(opened => opened.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
    }

    private void Open(ISoundSource sound)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = sound.Channels, freq = sound.Rate };
        _stream = SDL_CreateAudioStream(&format, null);
        SDL_SetAudioStreamGain(_stream, Volume);
        SDL_BindAudioStream(device, _stream);
        _samples = new float[(int)(sound.Rate * SecondsAtOnce) * sound.Channels];
    }
}
