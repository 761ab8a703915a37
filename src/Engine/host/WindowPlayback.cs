using SDL;
using static SDL.SDL3;

namespace VelkGame.Engine;

/// <summary>A sound that's being sent to the audio device.</summary>
/// <param name="opening">Opens the sound's file on another thread.</param>
internal sealed unsafe class WindowPlayback(SDL_AudioDeviceID device, Task<ISoundSource> opening, float pitch) : IPlayback
{
    // The buffer has to be large enough for slow frames, and for the low frame rate of a window in the background.
    private const double BufferSeconds = 1, ChunkSeconds = 0.2;
    // Stopping a sound abruptly causes a click, so fade it out over a few frames.
    private const float FadePerFrame = 0.2f;

    private SDL_AudioStream* _stream;
    private float[] _samples = [];
    private Task<int>? _pendingRead;
    private bool _isFullyRead, _isStopped;
    private float _fade = 1;

    public bool Playing => !_isStopped && !IsOver;

    public float Volume
    {
        get;
        set
        {
            field = value;
            ApplyVolume();
        }
    }

    private bool IsOver => _isFullyRead && SDL_GetAudioStreamAvailable(_stream) <= 0;

    private bool CanContinue
    {
        get
        {
            if (_stream == null) return !_isStopped && !opening.IsFaulted;
            return _fade > 0 && !IsOver;
        }
    }

    /// <summary>Sends the next samples to the device once the file is open. Returns false when the sound is over.</summary>
    public bool Update()
    {
        // A stopped sound fades out over the next few frames.
        if (_isStopped) _fade -= FadePerFrame;
        if (!CanContinue)
        {
            End();
            return false;
        }

        if (_isStopped) ApplyVolume();
        if (opening.IsCompleted && !_isFullyRead) SendSamples(opening.Result);
        return true;
    }

    /// <summary>Stops the sound with a short fade-out.</summary>
    public void Dispose() => _isStopped = true;

    /// <summary>Stops the sound without a fade-out.</summary>
    public void End()
    {
        _isStopped = true;
        if (_stream != null) SDL_DestroyAudioStream(_stream);
        _stream = null;

        CloseSource();
    }

    /// <summary>Closes the sound's file as soon as no other thread is opening or reading it.</summary>
    private void CloseSource()
    {
        if (opening.Exception is { } exception)
        {
            EngineLog.Error("A sound can't be read", exception.InnerException!);
            return;
        }
        Task reading = _pendingRead ?? Task.CompletedTask;
        Task.WhenAll(opening, reading)
            .ContinueWith(_ => opening.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
    }

    private void ApplyVolume()
    {
        if (_stream != null) SDL_SetAudioStreamGain(_stream, Volume * _fade);
    }

    /// <summary>
    /// Reads samples and sends them to the device. Music is read on another thread, which can take several frames.
    /// </summary>
    private void SendSamples(ISoundSource sound)
    {
        if (_stream == null) OpenStream(sound);
        if (_pendingRead == null && !IsBufferFull(sound)) _pendingRead = StartReading(sound);
        if (_pendingRead is not { IsCompleted: true }) return;

        int count = _pendingRead.Result;
        _pendingRead = null;
        fixed (float* data = _samples) SDL_PutAudioStreamData(_stream, (nint)data, count * sizeof(float));
        // If the samples don't fill the array, they're the last ones.
        _isFullyRead = count < _samples.Length;
        if (_isFullyRead) SDL_FlushAudioStream(_stream);
    }

    private bool IsBufferFull(ISoundSource sound)
    {
        double bufferBytes = BufferSeconds * sound.Rate * sound.Channels * sizeof(float);
        return SDL_GetAudioStreamQueued(_stream) > bufferBytes;
    }

    private Task<int> StartReading(ISoundSource sound)
    {
        // Decoding music would delay the frame, so do it on another thread. The samples of a clip only have to be copied.
        bool mustDecode = sound is SoundLoop;
        return mustDecode ? Task.Run(() => sound.Read(_samples)) : Task.FromResult(sound.Read(_samples));
    }

    private void OpenStream(ISoundSource sound)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = sound.Channels, freq = sound.Rate };
        _stream = SDL_CreateAudioStream(&format, null);
        SDL_SetAudioStreamFrequencyRatio(_stream, pitch);
        ApplyVolume();
        SDL_BindAudioStream(device, _stream);
        _samples = new float[(int)(sound.Rate * ChunkSeconds) * sound.Channels];
    }
}
